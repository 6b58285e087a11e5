#pragma once
#include "aircraft/aircraft.h"
#include "app/master.h"

namespace game {

class FlyingAirplane;
class RW_Flight;
class RW_FlightActivity;
class RW_OtherAirplane;

// What everybody asks about the running flight: who flies, who else, and in which wind.
Ref<Aircraft> FlownAircraft();                                           // null while nobody flies
std::vector<Ref<RW_OtherAirplane>>& OtherAirplanes();                    // none, then
std::vector<Ref<FlyingAirplane>> OthersInAir();                          // as far as they are shown
std::vector<Vec3> PlacesOfOthers();
Vec3 Here();                                                             // where the player flies; 0 while nobody does

struct WindNow {
    float force = 0, direction = 0;                                      // m/s; degrees from true north, where it blows to
};
WindNow Wind();

// What was planned. Only during a flight.
RW_FlightActivity& Activity();
RW_Flight& Flight();

}  // namespace game
