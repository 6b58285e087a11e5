#pragma once
#include "engine/engine.h"

namespace game {

class RW_ILS;

// Ends a flight that leaves its runway while it rolls, or strays from it after the approach.
class TakeoffAndLandingCheck : public Component {
public:
    INNER_ENUM(State, TAKEOFF, LANDING)
    static constexpr const char* TakeoffGameover = "msg_takeoffcheck_gameover";
    static constexpr const char* LandingGameover = "msg_landingcheck_gameover";

    State state = State::TAKEOFF;
    Ref<RW_ILS> ils;
    Vec3 gameoverDistance{0};                                            // metres from the threshold: across, up, along

    void StartCheck(State state, const Ref<RW_ILS>& ils, Vec3 gameoverDistance);
    void StopCheck() { SetEnabled(false); }

protected:
    void OnCreate() override { SetEnabled(false); }
    void OnUpdate() override;
};

}  // namespace game
