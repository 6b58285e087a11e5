#pragma once
#include "ui/update_every_base.h"

// The parts of the cockpit's model that follow the controls of the player's airplane. Angles in degrees.
namespace game {

// A lever that leans forwards by what it sets.
class CockpitLever : public Component {
protected:
    virtual float Setting() const = 0;
    void OnUpdate() override;
    float startFrom = 0, multiplier = 1;
private:
    float m_currentRP = 0;                                               // where it stands
    FIELDS(startFrom, multiplier)
};
class Cockpit_Brake : public CockpitLever { float Setting() const override; };
class Cockpit_Flaps : public CockpitLever { float Setting() const override; };
class Cockpit_Power : public CockpitLever {
    float Setting() const override;
    int m_engineIndex = 0;
    FIELDS(m_engineIndex)
};

class Cockpit_LandingGear : public UpdateEveryBase {
    void UpdateEvery() override;
    float m_UpAngle = -40, m_DownAngle = 15;
    FIELDS(m_UpAngle, m_DownAngle)
};

class Cockpit_Joystick : public Component {                              // at the pilot's side
    void OnUpdate() override;
    float m_handleMultiplier = 1;
    FIELDS(m_handleMultiplier)
};
class Cockpit_Cloche : public Component {                                // the yoke before him
    void OnUpdate() override;
    Vec3 m_horizontalMultiplier{0}, m_verticalMultipler{0};              // degrees about each axis
    FIELDS(m_horizontalMultiplier, m_verticalMultipler)
};

// The room as a whole: it turns with the airplane, and drops run down its windows when it rains. It stands at the world's origin, where
// small things do not flicker.
class CockpitModelReference : public UpdateEveryBase {
    void OnLateUpdate() override;
    void UpdateEvery() override;
    void CockpitActivation();
    Ref<Node> m_animatedModel, m_GlassRain;
    FIELDS(m_animatedModel, m_GlassRain)
    METHODS(CockpitActivation)
};

// Sweeps out and back for as long as it rains.
class Wiper : public UpdateEveryBase {
    void OnEnable() override;
    void OnUpdate() override;
    void UpdateEvery() override;
    void Sweep();
    float m_orientation = -1, m_angle = 0;                               // the second in radians: pi is one sweep
    FIELDS(m_orientation)
};

}  // namespace game
