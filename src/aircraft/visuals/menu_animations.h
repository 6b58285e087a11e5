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
    std::vector<std::string> m_gears{"gear_f", "gear_c", "gear_r", "gear_l"};
    bool m_gearsOn = true, m_flapsOn = true;                             // what comes next: legs in; flaps out
    Ref<Node> m_rudder, m_elevatorA, m_elevatorB, m_ailA, m_ailB;
    std::vector<Ref<Node>> m_freni, m_engines;                           // air brakes; fans
    float m_rudderTarget = 0, m_elevatorTarget = 0, m_ailTarget = 0, m_freniTarget = 0; // degrees
    double m_nexttime = 0, m_nextTimeGuide = 0;
    FIELDS(m_gears, m_rudder, m_elevatorA, m_elevatorB, m_ailA, m_ailB, m_freni, m_engines)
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
    void OnUpdate() override { if (m_leaderAileron) node->SetLocalRotation(m_leaderAileron->LocalRotation()); }
private:
    Ref<Node> m_leaderAileron;
    FIELDS(m_leaderAileron)
};

}  // namespace game
