#pragma once
#include "flight/steps/level_step.h"

namespace game {

// Gear, flaps, brakes and reversers.

// Until the gear is out. It stops pointing at the lever once the gear moves.
class LevelStep_GearDown : public LevelStep {
public:
    explicit LevelStep_GearDown(
        Message message, std::string control = "0_Gear_And_AirBrakeBR", std::string verb = "gear", bool solicitMessages = true);
    bool isAccomplished() override;
private:
    bool m_tutorialStopped = false;
};
class LevelStep_GearUp : public LevelStep {
public:
    explicit LevelStep_GearUp(
        Message message, std::string control = "0_Gear_And_AirBrakeBR", std::string verb = "gear", bool solicitMessages = true);
    bool isAccomplished() override;
private:
    bool m_tutorialStopped = false;
};
class LevelStep_WaitGearDown : public LevelStep {
public:
    bool isAccomplished() override;
};
// Until a stuck gear is free; or until it is being shaken at all.
class LevelStep_GearRepair : public LevelStep {
public:
    LevelStep_GearRepair(Message message, bool tryingIsEnought, std::string control = {}, std::string verb = {}, Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), m_tryingIsEnought(tryingIsEnought) {}
    bool isAccomplished() override;
private:
    bool m_tryingIsEnought;
};

// ---- Flaps, in degrees ------------------------------------------------------------------------------------------------------------------
class LevelStep_FlapsDown : public LevelStep {
public:
    // Those for the take-off are no longer needed in the air.
    LevelStep_FlapsDown(
        Message message, float minimum, bool onlyForTakeOff, std::string control = {}, std::string verb = {}, Pool pool = {}) :
        LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)),
        m_minimumFlapAperture(minimum),
        m_onlyForTakeOff(onlyForTakeOff) {}
    bool isAccomplished() override;
private:
    float m_minimumFlapAperture;
    bool m_onlyForTakeOff;
};
// Until their lever stands there.
class LevelStep_FlapsSlider : public LevelStep {
public:
    LevelStep_FlapsSlider(Message message, float setting, std::string control, std::string verb)
        : LevelStep(std::move(message), std::move(control), std::move(verb)), m_minimumFlapAperture(setting) {}
    bool isAccomplished() override;
private:
    float m_minimumFlapAperture;
};
class LevelStep_FlapsUp : public LevelStep {
public:
    using LevelStep::LevelStep;
    bool isAccomplished() override;
};

// ---- After the landing ------------------------------------------------------------------------------------------------------------------
// The levers that slow the airplane down stand on each panel but the map's. A step that is for them points at those of the panel that
// shows.
class BrakeHints {
public:
    void Show(bool brake = true, bool reversers = true);
    void Hide();
private:
    Ref<SingleControlManager> m_brakeControl, m_inversoriControl;
};

// Until the reversers are out so far, 0 to 1, or the airplane stands.
class LevelStep_Inversor : public LevelStep {
public:
    LevelStep_Inversor(Message message, float target, Pool pool = {}) :
        LevelStep(std::move(message), "0_Throttle", "down", std::move(pool)), m_inversoriTarget(target) {}
    bool isAccomplished() override;
private:
    float m_inversoriTarget;
};
// Until it stands at that airport.
class LevelStep_InversoriTutorial : public LevelStep {
public:
    LevelStep_InversoriTutorial(Message message, std::string airport) : LevelStep(std::move(message)), m_target(std::move(airport)) {}
    void Init() override { m_hints.Show(); }
    void StopTutorial() override { m_hints.Hide(); }
    bool isAccomplished() override;
private:
    std::string m_target;
    BrakeHints m_hints;
};
// Until it is slower than that, with reversers used for half a second at least. m/s.
class LevelStep_UseInversor : public LevelStep {
public:
    LevelStep_UseInversor(Message message, float speed) : LevelStep(std::move(message)), m_targetSpeed(speed) {}
    void Init() override;
    void StopTutorial() override { m_hints.Hide(); }
    bool isAccomplished() override;
private:
    float m_targetSpeed, m_inversorUsedTime = 0;
    BrakeHints m_hints;
};
class LevelStep_UseGearBrake : public LevelStep {
public:
    using LevelStep::LevelStep;
    bool isAccomplished() override;
};
// Slows down in the air with all it has, and climbs by 3,000 feet within 13 seconds.
class LevelStep_FastBreak : public LevelStep {
public:
    using LevelStep::LevelStep;
    void Init() override;
    bool isAccomplished() override;
private:
    float m_startAlt = 0;
    double m_startBreak = 0;
};

}  // namespace game
