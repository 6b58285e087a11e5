#include "ui/effects/triggered_effects.h"

#include <charconv>

namespace game {

COMPONENT(IntRangeUiTrigger)
COMPONENT(BlinkingObject)
COMPONENT(AnimationSequencePlayer)
COMPONENT(StatusViewChanger)
COMPONENT(TwoStateStatusView)

bool IntRangeUiTrigger::CheckTrigger(const std::vector<Arg>& args) const {
    if (args.empty()) return false;
    const std::string text = ToText(args[0]);
    const char* last = text.data() + text.size();
    int value = 0;
    auto [end, error] = std::from_chars(text.data(), last, value);
    return error == std::errc() && end == last && _minRange <= value && value <= _maxRange;
}

void BaseTriggerableAction::TryToStartAction(const std::vector<Arg>& args) {
    if (!node->Get<IActionTrigger>()->CheckTrigger(args)) TryToStopAction();
    else if (!std::exchange(_isPlaying, true)) Begin();
}

void BlinkingObject::Begin() {
    _originalAlpha = _graphic->Color().a;
    _tween.Kill();
    _tween = Tweens::Fade(_graphic, _alphaTarget, _blinkDuration).SetEase(_blinkEase).SetLoops(_blinkLoops, true);
}
void BlinkingObject::End() {
    _tween.Kill();
    _graphic->SetAlpha(_originalAlpha);
}

void StatusViewChanger::Init() {
    BaseTriggerableAction::Init();
    _statusView->InitView(StatusState::Disabled);
}
void StatusViewChanger::Begin() { _statusView->ChangeStatus(StatusState::Enabled); }
void StatusViewChanger::End() { _statusView->ChangeStatus(StatusState::Disabled); }

}  // namespace game
