#include "ui/effects/triggered_effects.h"

#include "ui/scene_object_extension.h"

#include <charconv>

namespace game {

COMPONENT(IntRangeUiTrigger)
COMPONENT(BlinkingObject)
COMPONENT(AnimationSequencePlayer)
COMPONENT(StatusViewChanger)

bool IntRangeUiTrigger::CheckTrigger(const std::vector<Arg>& args) const {
    if (args.empty()) return false;
    std::string text = ToText(args[0]);
    int value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() && _minRange <= value && value <= _maxRange;
}

void BaseTriggerableAction::TryToStartAction(const std::vector<Arg>& args) {
    auto trigger = node->Get<IActionTrigger>();
    bool holds = trigger && trigger->CheckTrigger(args);
    if (holds && !std::exchange(_isPlaying, true)) Begin();
    else if (!holds) TryToStopAction();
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
    Show(false);
}
void StatusViewChanger::Show(bool enabled) {
    ChangeActive(_enabledView, enabled);
    ChangeActive(_disabledView, !enabled);
}

}  // namespace game
