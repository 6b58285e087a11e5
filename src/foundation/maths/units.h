#pragma once

namespace game {

// The game counts in metres and seconds; pilots in knots, feet and nautical miles: `speed > 45 * Knot`, `Format("{0:0} ft", height /
// Foot)`.
inline constexpr float Knot = 0.514444f;                                 // m/s
inline constexpr float Foot = 0.3048f, NauticalMile = 1852;              // metres

// Single precision decides which of two places is nearer, so it stays the same on every machine.
constexpr float ToRadians = 0.017453292f, ToDegrees = 57.29578f;

}  // namespace game
