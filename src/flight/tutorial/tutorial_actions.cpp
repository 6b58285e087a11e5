#include "flight/tutorial/tutorial_actions.h"

#include "engine/ui_kit.h"
#include "flight/controls/input_manager.h"

namespace game {

bool ClickAnywhereTutorialAction::DoAction() {
    // 0 is the mouse
    return std::ranges::any_of(Input::Touches(), [](auto& touch) { return touch.finger != 0 || touch.phase == Input::Phase::Began; });
}

ClickButtonTutorialAction::ClickButtonTutorialAction(const Ref<Button>& button) {
    if (button) button->clicked.Add(this, [this] { _isClicked = true; });
}

bool AircraftNeutralPositionTutorialAction::DoAction() {
    auto hands = InputManager::ActiveInputManager;
    return hands && std::abs(hands->Pitch) < THRASH_HOLD && std::abs(hands->Yaw) < THRASH_HOLD;
}
bool AircraftTiltDetectionTutorialAction::DoAction() {
    const float axis = _axisValue();
    if ((axis >= 0) == (_rotationGoal >= 0)) _currentRotation += axis;
    return _rotationGoal >= 0 ? _currentRotation >= _rotationGoal : _currentRotation <= _rotationGoal;
}
bool AircraftRollDetectionTutorialAction::DoAction() {
    _currentRotation += _axisValue();
    if (std::abs(_currentRotation) <= _absRotationGoal) return false;
    _onChangeDirection(_currentRotation >= 0);
    return true;
}

}  // namespace game
