#pragma once
#include "engine/engine.h"

namespace game {

// Brings a parked model in the menu to life: its fans turn, its controls move as if somebody tried them, now and then gear and flaps, too.
class AircraftAnimationMenu : public Component {
public:
    void goAnimation(const std::string& anim, bool verso);               // one clip of the model, forwards or backwards
protected:
    void OnStart() override;
    void OnUpdate() override;
private:
    void MoveControls();
    std::vector<std::string> gears{"gear_f", "gear_c", "gear_r", "gear_l"};
    bool gearsOn = true, flapsOn = true;                                 // what comes next: legs in; flaps out
    Ref<Node> rudder, elevatorA, elevatorB, ailA, ailB;
    std::vector<Ref<Node>> freni, engines;                               // air brakes; fans
    float rudderTarget = 0, elevatorTarget = 0, ailTarget = 0, freniTarget = 0;      // degrees
    double nexttime = 0, nextTimeGuide = 0;
    FIELDS(gears, rudder, elevatorA, elevatorB, ailA, ailB, freni, engines)
};

// A model that comes into the menu's picture, and leaves it for good.
class AircraftMenuAnimationScript : public Component {
public:
    void Income();
    void Leave();
protected:
    void OnCreate() override;
private:
    Routine DestroyRoutine(float delayInSeconds);
    Ref<ClipPlayer> m_animation;
    FIELDS(m_animation)
    METHODS(Income, Leave)
};

// Turns like another control surface.
class AileronClone : public Component {
protected:
    void OnStart() override { OnUpdate(); }
    void OnUpdate() override { if (leaderAileron) node->SetLocalRotation(leaderAileron->LocalRotation()); }
private:
    Ref<Node> leaderAileron;
    FIELDS(leaderAileron)
};

}  // namespace game
