#pragma once
#include "engine/engine.h"

namespace game {

// The world's map around one place, as the cockpit shows it. A flight needs no more of it: the whole one, with the lamps of its nights,
// takes 60 MB.
class MapAround {
public:
    static constexpr int Side = 512;                   // pixels: some 3300 km at the equator

    // Where the picture lies: its lower left corner and its size, in parts of the world's map.
    Vec4 area{0};
    std::shared_ptr<Texture> picture;                  // shores in red, lamps in green

    // Nothing until it was read. A block of squares is named by its south-western one.
    static std::shared_ptr<const MapAround> Ready(int quadroX, int quadroY);
    static Task<> Read(int quadroX, int quadroY);

private:
    bool Shows(Vec2 middle) const;
};

}  // namespace game
