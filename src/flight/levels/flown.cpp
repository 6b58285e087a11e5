#include "flight/flown.h"

#include "aircraft/state_manager.h"
#include "flight/levels/level.h"
#include "flight/traffic/rw_other_airplane.h"
#include "world/rw_main.h"

namespace game {

Ref<BaseLevel> FlownLevel() { return Level::ActiveLevel; }
bool BaseLevel::UnderWay() { return Level::ActiveLevel && Level::ActiveLevel->Started; }

Ref<Aircraft> FlownAircraft() { return Level::ActiveLevel ? Level::ActiveLevel->ActiveAircraft : Ref<Aircraft>(); }

std::vector<Ref<RW_OtherAirplane>>& OtherAirplanes() {
    static std::vector<Ref<RW_OtherAirplane>> nobody;
    if (Level::ActiveLevel) return Level::ActiveLevel->OtherAirplanes;
    nobody.clear();
    return nobody;
}

std::vector<Ref<FlyingAirplane>> OthersInAir() {
    std::vector<Ref<FlyingAirplane>> others;
    for (auto& other : OtherAirplanes()) if (other && other->IsActive && other->Flies()) others.push_back(other);
    return others;
}

std::vector<Vec3> PlacesOfOthers() {
    std::vector<Vec3> places;
    for (auto& other : OtherAirplanes()) if (other) places.push_back(other->node->Position());
    return places;
}

WindNow Wind() {
    auto level = Level::ActiveLevel;
    return level ? WindNow{level->WindForce, level->WindWorldDirection} : WindNow();
}

RW_FlightActivity& Activity() { return *RW_Main::Activity; }
RW_Flight& Flight() { return *RW_Main::Flight; }

Vec3 Here() { return StateManager::ActiveStateManager ? StateManager::ActiveStateManager->AircraftPosition : Vec3(0); }

}  // namespace game
