#pragma once
#include "flight/steps/level_step.h"

namespace game {

// What stands between the tasks of a script: it waits, does something, or changes what the pilot sees.

// A speed by its name: the type has a take-off speed, a safe one for the climb, and one up to which it can still stop.
ENUM(SpeedType, Custom, Vr, Vr2, Vr1)

class LevelStep_Wait : public LevelStep {
public:
    explicit LevelStep_Wait(float seconds) : m_waitTime(seconds) {}
    bool isAccomplished() override { return Time::now - initTime > m_waitTime; }
private:
    float m_waitTime;
};

// Does something, and is done.
class LevelStep_Do : public LevelStep {
public:
    using StepAction = std::function<void()>;
    explicit LevelStep_Do(StepAction action) : m_action(std::move(action)) {}
    void Init() override { m_action(); }
    bool isAccomplished() override { return true; }
private:
    StepAction m_action;
};

// Until something is true.
class LevelStep_Until : public LevelStep {
public:
    explicit LevelStep_Until(std::function<bool()> condition) : m_condition(std::move(condition)) {}
    bool isAccomplished() override { return m_condition(); }
private:
    std::function<bool()> m_condition;
};

// Until something else ends the script.
class LevelStep_NeverEnd : public LevelStep {
public:
    bool isAccomplished() override { return false; }
};

// The last words of a mission.
class LevelStep_Success : public LevelStep {
public:
    using LevelStep::LevelStep;
    void Init() override;
};

// Until the airplane flies through that gate in the air.
class LevelStep_Gate : public LevelStep, public Object {
public:
    Ref<Node> TargetGO;
    void Init() override;
    void Stop() override;
    void Pass() { m_accomplished = true; }
    bool isAccomplished() override { return m_accomplished; }
private:
    void OnPassed(Node& gate);
    bool m_accomplished = false;
};

// Turns the outside view: -1 to 1 across, up, and closer or wider.
class LevelStep_LookAt : public LevelStep {
public:
    INNER_ENUM(Lookable, Reset, Motor, Up)
    explicit LevelStep_LookAt(Lookable lookAt);
    LevelStep_LookAt(float x, float y, float zoom) : m_x(x), m_y(y), m_z(zoom) {}
    void Init() override;
    bool isAccomplished() override { return true; }
private:
    float m_x = 0, m_y = 0, m_z = 0;
    bool m_reset = false;
};

// Opens the cargo bay and shows what falls. The flight waits for that.
class LevelStep_DropCargo : public LevelStep {
public:
    void Init() override;
    bool isAccomplished() override { return true; }
};

// The speed that the instruments show beside the present one.
class LevelStep_ChangeSpeedLabel : public LevelStep {
public:
    LevelStep_ChangeSpeedLabel(SpeedType type, float customValue) : m_type(type), m_customValue(customValue) {}      // m/s
    void Init() override;
    std::string GetLabel() const;
    float GetValue() const;
private:
    SpeedType m_type;
    float m_customValue;
};

// After orders of the tower: until the way goes on to a point that still lies ahead. Half a minute at most.
class LevelStep_WaitNextFlightPointSafeDistance : public LevelStep {
public:
    void Init() override;
    bool isAccomplished() override;
private:
    int m_flightPointIndexToReach = 0;
    float m_timeLimit = 30;                                              // seconds that are left
};

}  // namespace game
