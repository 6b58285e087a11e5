/*
 * Shows the tips of a lesson, runs the steps that stand in a scene and moves the small pictures.
 * An id is looked up in the lesson's data, the box takes its text and picture, and a fade brings
 * it in or out. A scene step shows its own tip on entering and hides it on leaving, around the
 * callbacks it was given. The pictures run on endless tweens made once at creation.
 */
#include "flight/tutorial/tutorial_scene.h"

#include "app/texts/localization.h"
#include "engine/ui_kit.h"

namespace game {

DATA_ASSET(TutorialSequence)
COMPONENT(FadeInOutTipAnimation)
COMPONENT(TutorialSceneTip)
COMPONENT(TutorialStepScene)
COMPONENT(ButtonClickTutorialStep, TutorialStepScene)
COMPONENT(LeftRightAnimation)
COMPONENT(TiltAnimation)

const TutorialInformationData* TutorialSequence::GetDataFromId(const std::string& id) const {
    // Of several tips with one id the first is taken. The pointer leads into the asset's own list
    // and is good only as long as that list stays unchanged.
    auto found = std::ranges::find(m_tutorialDatas, id, &TutorialInformationData::Id);
    return found == m_tutorialDatas.end() ? nullptr : &*found;
}

// ---- The tip ----------------------------------------------------------------------------------------------------------------------------
Tween FadeInOutTipAnimation::Fade(float alpha) {
    // The old fade has to go first. Otherwise two would pull at the same alpha, and a Hide still
    // under way would switch off a tip that has just been shown again.
    m_fade.Kill();
    // With m_workAlsoOnPause it doesn't run on game time, so a tip can still appear while the
    // calibration holds the time scale at 0.
    return m_fade = Tweens::Fade(m_canvasGroup, alpha, m_fadeDuration).SetGameTime(!m_workAlsoOnPause);
}
void FadeInOutTipAnimation::Display() {
    node->SetActive(true);
    Fade(1);
}
// The node stays active until the fade is over; switched off at once, it would vanish without one.
void FadeInOutTipAnimation::Hide() { Fade(0).OnComplete(this, [this] { node->SetActive(false); }); }

void TutorialSceneTip::Display() { if (m_tipAnimation) m_tipAnimation->Display(); }
void TutorialSceneTip::Hide() { if (m_tipAnimation) m_tipAnimation->Hide(); }
void TutorialSceneTip::DisplayInformation(const TutorialInformationData& data) {
    Display();
    SetTipInformation(data);
}
void TutorialSceneTip::SetTipInformation(const TutorialInformationData& data) {
    if (m_tip)
        m_tip->SetText(
            data.TranslationId.empty() ? data.EnglishFallback : Localization::GetOrDefault(data.TranslationId, data.EnglishFallback));
    SetVisualTip(data.VisualTip);
}
void TutorialSceneTip::SetVisualTip(const std::string& picture) {
    // The picture of the last tip goes in any case, also when the new tip has none.
    if (m_currentVisualTip) m_currentVisualTip->DestroyNow();
    const bool shows = !picture.empty();
    if (m_separator) m_separator->SetActive(shows);
    if (m_visualTipHolder) m_visualTipHolder->SetActive(shows);
    // By default the text gets 460 beside a picture and 640 without one.
    const float width = shows ? m_cuttedTextBoxWidth : m_initialTextBoxWidth;
    if (m_tip) if (auto box = m_tip->node->Get<LayoutElement>()) box->Set(0, {width, width, 0});
    if (shows && m_visualTipHolder) m_currentVisualTip = &Instantiate(picture, m_visualTipHolder.Get());
}

// ---- Steps of a scene -------------------------------------------------------------------------------------------------------------------
void TutorialStepScene::Init(std::shared_ptr<ITutorialAction> action, std::function<void()> onEnter, std::function<void()> onExit) {
    TutorialAction = std::move(action);
    OnEnter = std::move(onEnter);
    OnExit = std::move(onExit);
}
void TutorialStepScene::Enter() {
    if (m_tipToDisplay) m_tipToDisplay->Display();
    Call(OnEnter);
}
void TutorialStepScene::Exit() {
    SetTutorialStepCompleted();
    if (m_tipToDisplay) m_tipToDisplay->Hide();
    Call(OnExit);
}
void ButtonClickTutorialStep::Enter() {
    TutorialStepScene::Enter();
    // This step needs no action: the click sets IsFinished, and the stepper sees it on its next
    // tick. Without a button it counts as done at once, or the lesson would stand still here.
    if (m_button) return m_button->clicked.Add(this, [this] { IsFinished = true; });
    LogError("Button doesn't exist");
    IsFinished = true;
}

// ---- Pictures ---------------------------------------------------------------------------------------------------------------------------
// It turns back as it came: from the beginning again it would jump.
void LeftRightAnimation::OnCreate() {
    auto turn = [this](float degrees) { if (m_image) m_image->SetLocalEuler({0, 0, degrees}); };
    m_turn = Tweens::Value(m_image, m_firstRotationAngle, m_secondRotationAngle, m_stepDuration, turn)
        .SetEase(Ease::Linear).SetLoops(-1, Tween::ThereAndBack);
}
void TiltAnimation::OnCreate() {
    auto show = [](const Ref<Graphic>& picture, float alpha) { if (picture) picture->SetAlpha(alpha); };
    // The two alphas always add up to 1: a quarter of the way they are 0.75 and 0.25.
    m_change = Tweens::Value(this, 0, 1, m_stepDuration, [this, show](float t) { show(m_image, 1 - t), show(m_imageTransparent, t); })
        .SetEase(Ease::Linear).SetLoops(-1, Tween::ThereAndBack);
}

}  // namespace game
