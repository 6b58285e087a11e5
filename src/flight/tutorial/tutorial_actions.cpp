/*
 * Decides, frame by frame, whether the player has done what a step waits for. Touches, clicks and
 * the neutral position are read as they are now, while tilts are summed up in the action, so each
 * step needs a fresh one.
 */
#include "flight/tutorial/tutorial_actions.h"

#include "engine/ui_kit.h"
#include "flight/controls/input_manager.h"

namespace game {

bool ClickAnywhereTutorialAction::DoAction() {
    // 0 is the mouse
    return std::ranges::any_of(Input::Touches(), [](auto& touch) { return touch.finger != 0 || touch.phase == Input::Phase::Began; });
}

ClickButtonTutorialAction::ClickButtonTutorialAction(const Ref<Button>& button) {
    if (button) button->clicked.Add(this, [this] { m_isClicked = true; });
}

bool AircraftNeutralPositionTutorialAction::DoAction() {
    // Without an input manager the answer is no, and the step waits on.
    auto hands = InputManager::ActiveInputManager;
    return hands && std::abs(hands->Pitch) < THRASH_HOLD && std::abs(hands->Yaw) < THRASH_HOLD;
}
bool AircraftTiltDetectionTutorialAction::DoAction() {
    const float axis = m_axisValue();
    // Zero counts as positive, which adds nothing anyway.
    if ((axis >= 0) == (m_rotationGoal >= 0)) m_currentRotation += axis;
    return m_rotationGoal >= 0 ? m_currentRotation >= m_rotationGoal : m_currentRotation <= m_rotationGoal;
}
bool AircraftRollDetectionTutorialAction::DoAction() {
    // Opposite rolls cancel out: 8 one way and 5 back leave 3. The sum has to pass the goal, not
    // just reach it.
    m_currentRotation += m_axisValue();
    if (std::abs(m_currentRotation) <= m_absRotationGoal) return false;
    m_onChangeDirection(m_currentRotation >= 0);
    return true;
}

}  // namespace game
