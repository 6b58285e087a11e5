/*
 * Starts and ends effects by a test of the value passed in. The base class asks the trigger on its
 * node and remembers whether it is running, so Begin and End of the effects come in turn, however
 * often the value is reported.
 */
#include "ui/effects/triggered_effects.h"
#include "engine/ui_kit.h"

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
    // The whole text must be the number: "12" can pass, "12s" and an empty text cannot.
    return error == std::errc() && end == last && m_minRange <= value && value <= m_maxRange;
}

void BaseTriggerableAction::TryToStartAction(const std::vector<Arg>& args) {
    if (!node->Get<IActionTrigger>()->CheckTrigger(args)) TryToStopAction();
    else if (!std::exchange(m_isPlaying, true)) Begin();
}

void BlinkingObject::Begin() {
    // Read before the tween changes it, for End to restore.
    m_originalAlpha = m_graphic->Color().a;
    m_tween.Kill();
    m_tween = Tweens::Fade(m_graphic, m_alphaTarget, m_blinkDuration).SetEase(m_blinkEase).SetLoops(m_blinkLoops, Tween::ThereAndBack);
}
void BlinkingObject::End() {
    m_tween.Kill();
    m_graphic->SetAlpha(m_originalAlpha);
}

void StatusViewChanger::Init() {
    BaseTriggerableAction::Init();
    m_statusView->InitView(StatusState::Disabled);
}
void StatusViewChanger::Begin() { m_statusView->ChangeStatus(StatusState::Enabled); }
void StatusViewChanger::End() { m_statusView->ChangeStatus(StatusState::Disabled); }

}  // namespace game
