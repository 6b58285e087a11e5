#pragma once
#include "engine/engine.h"

namespace game {

class RW_Flight;

// Another airplane in the scene.
class RW_OtherAirplane : public Component {
public:
    bool IsActive = true, IsInteresting = false, Removed = false;        // Removed: to be destroyed once the world has loaded
    std::shared_ptr<RW_Flight> flight;
    float Distance = 0, currentSpeed = 0;                                // metres from the player; m/s
    Ref<Node> AirplaneModel, AirplaneShadow;
    void SetColliders(bool on) {}
    FIELDS(AirplaneModel, AirplaneShadow)
};

// Brings the flights of the day into the scene, as they pass by.
class RW_FlightManagerInGame : public Component {
public:
    static inline Ref<RW_FlightManagerInGame> instance;
    void RemoveOtherAirplaneInArea(Vec3 position, float range) {}        // metres
    void Reset() {}
protected:
    void OnCreate() override { instance = this; }
};

}  // namespace game
