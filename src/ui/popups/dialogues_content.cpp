#include "ui/popups/dialogues_content.h"

#include "ui/animators/ui_scene_animator_scheduler.h"
#include "model/localized.h"
#include "ui/ui_sounds.h"

namespace game {

COMPONENT(DialoguesContent, UIContent)

using Background = Dialogue::BackgroundType;

void DialoguesContent::InitWith(const Dialogue& dialogue) {
    m_dialogue = dialogue;
    m_dialogue.endCallback.Keep();
    const Side& speaker = Speaker();
    m_left.container->SetActive(&speaker == &m_left);
    m_right.container->SetActive(&speaker == &m_right);
    if (size_t id = size_t(dialogue.character); id < m_charactersSprite.size()) speaker.characterImage->SetSprite(m_charactersSprite[id]);
    if (dialogue.orderInLayerOffset) {
        auto& canvas = speaker.container->GetOrAdd<Canvas>();
        canvas.overrideSorting = true;
        canvas.sortingOrder = m_orderInLayer + dialogue.orderInLayerOffset;
    }

    auto veil = m_skipButton->node->Get<Graphic>();                      // transparent it still takes taps, disabled it does not
    if (dialogue.background != Background::DARK_SKIP) veil->SetAlpha(0);
    veil->SetEnabled(dialogue.background != Background::CLEAR_NOSKIP);
    bool highlight = dialogue.background == Background::CLEAR_SKIP_HIGHTLIGHT;
    if (m_hightLight) m_hightLight->SetActive(highlight);
    if (hintButtonClick) hintButtonClick->SetEnabled(highlight);

    m_animatorScheduler->SetAnimatorsGroups(UISceneAnimatorScheduler::Groups(dialogue.lines.size(), {{speaker.dialogueAnimation}}));
    m_animatorScheduler->SetOnAnimatorsGroupStartCallback({this, &DialoguesContent::ShowLine});
}
void DialoguesContent::ContentDidLoad() { m_skipButton->clicked.Add(this, &DialoguesContent::SkipLine); }
void DialoguesContent::SkipLine() { m_animatorScheduler->SkipCurrentAnimationGroup(); }

void DialoguesContent::ContentWillAppear() {
    node->SetLast();
    if (m_dialogue.lines.empty() || std::exchange(m_dialoguesStarted, true)) return;
    Speaker().characterAnimation->StartAnimation();
    m_animatorScheduler->OnAnimatorSchedulerEndedOneShotEvent.Once(this, &DialoguesContent::End);
    m_animatorScheduler->StartAnimations();
    UISounds::Slide();
}
void DialoguesContent::ShowLine(const UISceneAnimatorGroup&, int index) {
    auto& speaker = Speaker();
    speaker.dialogueText->SetText(Spoken(m_dialogue.lines[index]));
    float width = float(m_dialogue.dialogWidth);
    if (width < 0) width = std::min(speaker.dialogueText->PreferredWidth(), m_maxDialogSizeRect->Size().x);
    speaker.textLayout->Set(0, {-1, width, -1});
}
void DialoguesContent::End() {
    m_dialoguesStarted = false;
    m_animatorScheduler->StopAllAnimations();
    Hide();
}
bool DialoguesContent::ContentBackNavigation() {
    End();
    return true;
}

}  // namespace game
