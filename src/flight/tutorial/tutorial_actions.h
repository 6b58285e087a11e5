#pragma once
#include "engine/engine.h"

namespace engine { class Button; }

namespace game {

class Aircraft;

// What a lesson waits for. Asked once a frame; true: it has happened.
struct ITutorialAction {
    virtual ~ITutorialAction() = default;
    virtual bool DoAction() = 0;
};

// Seconds of play.
class WaitForSecondsTutorialAction : public ITutorialAction {
public:
    explicit WaitForSecondsTutorialAction(float seconds) : m_duration(seconds) {}
    bool DoAction() override { return (m_duration -= Time::dt) < 0; }
private:
    float m_duration;
};
class ClickAnywhereTutorialAction : public ITutorialAction {
public:
    bool DoAction() override;
};
class ClickButtonTutorialAction : public ITutorialAction, public Object {
public:
    explicit ClickButtonTutorialAction(const Ref<Button>& button);
    bool DoAction() override { return m_isClicked; }
private:
    bool m_isClicked = false;
};

// ---- Tilting. A goal is the sum of an axis, -1 to 1, over frames: how long and how far the device is held that way. ---------------------
// Held as it was at the beginning, within 5 degrees.
class AircraftNeutralPositionTutorialAction : public ITutorialAction {
public:
    static constexpr float THRASH_HOLD = 5;
    bool DoAction() override;
};
// Towards one side. The other way takes nothing back.
class AircraftTiltDetectionTutorialAction : public ITutorialAction {
public:
    AircraftTiltDetectionTutorialAction(std::function<float()> axis, float goal) : m_axisValue(std::move(axis)), m_rotationGoal(goal) {}
    bool DoAction() override;
private:
    std::function<float()> m_axisValue;
    float m_rotationGoal, m_currentRotation = 0;
};
// To either side; it tells to which: true is the positive one.
class AircraftRollDetectionTutorialAction : public ITutorialAction {
public:
    AircraftRollDetectionTutorialAction(std::function<float()> axis, float goal, std::function<void(bool)> onChangeDirection)
        : m_axisValue(std::move(axis)), m_absRotationGoal(std::abs(goal)), m_onChangeDirection(std::move(onChangeDirection)) {}
    bool DoAction() override;
private:
    std::function<float()> m_axisValue;
    float m_absRotationGoal, m_currentRotation = 0;
    std::function<void(bool)> m_onChangeDirection;
};

}  // namespace game
