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
    float currentRP = 0;                                                 // where it stands
    FIELDS(startFrom, multiplier)
};
class Cockpit_Brake : public CockpitLever { float Setting() const override; };
class Cockpit_Flaps : public CockpitLever { float Setting() const override; };
class Cockpit_Power : public CockpitLever {
    float Setting() const override;
    int engineIndex = 0;
    FIELDS(engineIndex)
};

class Cockpit_LandingGear : public UpdateEveryBase {
    void UpdateEvery() override;
    float UpAngle = -40, DownAngle = 15;
    FIELDS(UpAngle, DownAngle)
};

class Cockpit_Joystick : public Component {                              // at the pilot's side
    void OnUpdate() override;
    float handleMultiplier = 1;
    FIELDS(handleMultiplier)
};
class Cockpit_Cloche : public Component {                                // the yoke before him
    void OnUpdate() override;
    Vec3 horizontalMultiplier{0}, verticalMultipler{0};                  // degrees about each axis
    FIELDS(horizontalMultiplier, verticalMultipler)
};

// The room as a whole: it turns with the airplane, and drops run down its windows when it rains. It stands at the world's origin, where
// small things do not flicker.
class CockpitModelReference : public UpdateEveryBase {
    void OnLateUpdate() override;
    void UpdateEvery() override;
    void CockpitActivation();
    Ref<Node> animatedModel, GlassRain;
    FIELDS(animatedModel, GlassRain)
    METHODS(CockpitActivation)
};

// Sweeps out and back for as long as it rains.
class Wiper : public UpdateEveryBase {
    void OnEnable() override;
    void OnUpdate() override;
    void UpdateEvery() override;
    void Sweep();
    float orientation = -1, angle = 0;                                   // the second in radians: pi is one sweep
    FIELDS(orientation)
};

}  // namespace game
