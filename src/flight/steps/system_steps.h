#pragma once
#include "aircraft/systems/fuel_manager.h"
#include "flight/steps/level_step.h"

namespace game {

// Panels, thrust, fuel and alarms: each waits until the pilot has set something, or something has happened.

// Until that panel shows, 0 to 5. After it the choosers may stay away, so that the pilot remains there.
class LevelStep_QrChangePanel : public LevelStep {
public:
    LevelStep_QrChangePanel(Message message, int panel, bool lockPanelAfterChange = false);
    void Init() override;                                                // its chooser is there, whatever he has learnt so far
    bool isAccomplished() override;
private:
    int m_panelTarget;
    bool m_lockPanelAfterChange;
};

// Thrust, 0 to 1.
class LevelStep_QrThrottleUp : public LevelStep {
public:
    LevelStep_QrThrottleUp(Message message, float value, std::string control, std::string verb, Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), m_potenzaTarget(value) {}
    bool isAccomplished() override;
private:
    float m_potenzaTarget;
};
class LevelStep_QrThrottleDown : public LevelStep {
public:
    LevelStep_QrThrottleDown(Message message, float value, Pool pool = {})
        : LevelStep(std::move(message), "0_Throttle", "down", std::move(pool)), m_potenzaTarget(value) {}
    bool isAccomplished() override;
private:
    float m_potenzaTarget;
};

class LevelStep_ApuOn : public LevelStep {
public:
    explicit LevelStep_ApuOn(Message message, std::string control = "4_APU", std::string verb = "click0", Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)) {}
    bool isAccomplished() override;
};
class LevelStep_AntiIce_Ok : public LevelStep {
public:
    using LevelStep::LevelStep;
    bool isAccomplished() override;
};
// What steadies the airplane works, and is on.
class LevelStep_ASM_Ok : public LevelStep {
public:
    using LevelStep::LevelStep;
    bool isAccomplished() override;
};

// ---- Fuel. Levels are 0 to 1 of a tank. -------------------------------------------------------------------------------------------------
// Until both tanks hold about the same.
class LevelStep_ASY : public LevelStep {
public:
    using LevelStep::LevelStep;
    bool isAccomplished() override;
};
// Until so much is left, after dumping the rest.
class LevelStep_Defuel : public LevelStep {
public:
    using Tank = FuelManager::TankPosition;
    LevelStep_Defuel(Message message, Tank tank, float level);
    bool isAccomplished() override;
private:
    Tank m_tankPosition;
    float m_targetLevel;
    static constexpr float tollerance = 0.02f;
    bool m_tutorialStopped = false;                                      // until the valve is shut again
};
// Until pumping from one tank into the other has brought this one there.
class LevelStep_MoveFuel : public LevelStep {
public:
    using Tank = FuelManager::TankPosition;
    LevelStep_MoveFuel(Message message, Tank tank, float level)
        : LevelStep(std::move(message), "4_MoveFuel", tank == Tank::Left ? "down" : "up"), m_tankPosition(tank), m_targetLevel(level) {}
    void Init() override;
    bool isAccomplished() override;
private:
    float Level() const;
    Tank m_tankPosition;
    float m_targetLevel;
    bool m_increaseToReach = false;
};
// Empties a tank.
class LevelStep_RemoveFuel : public LevelStep {
public:
    explicit LevelStep_RemoveFuel(FuelManager::TankPosition tank) : m_tank(tank) {}
    void Init() override;
private:
    FuelManager::TankPosition m_tank;
};

// ---- What goes wrong --------------------------------------------------------------------------------------------------------------------
// From here on the airplane rolls the other way while it is in these states.
class LevelStep_ReverseAilerons : public LevelStep {
public:
    LevelStep_ReverseAilerons(Message message, std::vector<eAereoState> states) :
        LevelStep(std::move(message)), m_allowedAirplaneStates(std::move(states)) {}
    void Init() override;
private:
    std::vector<eAereoState> m_allowedAirplaneStates;
};
// Until that alarm comes, or any; or until the airplane stands after its landing, and nothing has come.
class LevelStep_WaitFail : public LevelStep {
public:
    explicit LevelStep_WaitFail(Message message, std::string alarm = {}) : LevelStep(std::move(message)), m_alarm(std::move(alarm)) {}
    bool isAccomplished() override;
private:
    std::string m_alarm;                                                 // of GUI_Alarm_Manager
};
class LevelStep_WaitAirbrakeFail : public LevelStep {
public:
    using LevelStep::LevelStep;
    bool isAccomplished() override;
};
class LevelStep_WaitForStall : public LevelStep {
public:
    explicit LevelStep_WaitForStall(Message message, Pool pool = {}) : LevelStep(std::move(message), {}, {}, std::move(pool)) {}
    bool isAccomplished() override;
};
// Until the stall is over.
class LevelStep_Stall : public LevelStep {
public:
    using LevelStep::LevelStep;
    static std::shared_ptr<LevelStep_Stall> getWithDefaultMessages();
    bool isAccomplished() override;
};

}  // namespace game
