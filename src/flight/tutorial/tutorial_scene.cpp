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
    auto found = std::ranges::find(tutorialDatas, id, &TutorialInformationData::Id);
    return found == tutorialDatas.end() ? nullptr : &*found;
}

// ---- The tip ----------------------------------------------------------------------------------------------------------------------------
Tween FadeInOutTipAnimation::Fade(float alpha) {
    m_fade.Kill();
    return m_fade = Tweens::Fade(canvasGroup, alpha, fadeDuration).SetGameTime(!workAlsoOnPause);
}
void FadeInOutTipAnimation::Display() {
    node->SetActive(true);
    Fade(1);
}
void FadeInOutTipAnimation::Hide() { Fade(0).OnComplete(this, [this] { node->SetActive(false); }); }

void TutorialSceneTip::Display() { if (tipAnimation) tipAnimation->Display(); }
void TutorialSceneTip::Hide() { if (tipAnimation) tipAnimation->Hide(); }
void TutorialSceneTip::DisplayInformation(const TutorialInformationData& data) {
    Display();
    SetTipInformation(data);
}
void TutorialSceneTip::SetTipInformation(const TutorialInformationData& data) {
    if (tip)
        tip->SetText(
            data.TranslationId.empty() ? data.EnglishFallback : Localization::GetOrDefault(data.TranslationId, data.EnglishFallback));
    SetVisualTip(data.VisualTip);
}
void TutorialSceneTip::SetVisualTip(const std::string& picture) {
    if (_currentVisualTip) _currentVisualTip->DestroyNow();
    const bool shows = !picture.empty();
    if (separator) separator->SetActive(shows);
    if (visualTipHolder) visualTipHolder->SetActive(shows);
    const float width = shows ? cuttedTextBoxWidth : initialTextBoxWidth;
    if (tip) if (auto box = tip->node->Get<LayoutElement>()) box->Set(0, {width, width, 0});
    if (shows && visualTipHolder) _currentVisualTip = &Instantiate(picture, visualTipHolder.Get());
}

// ---- Steps of a scene -------------------------------------------------------------------------------------------------------------------
void TutorialStepScene::Init(std::shared_ptr<ITutorialAction> action, std::function<void()> onEnter, std::function<void()> onExit) {
    TutorialAction = std::move(action), OnEnter = std::move(onEnter), OnExit = std::move(onExit);
}
void TutorialStepScene::Enter() {
    if (tipToDisplay) tipToDisplay->Display();
    Call(OnEnter);
}
void TutorialStepScene::Exit() {
    SetTutorialStepCompleted();
    if (tipToDisplay) tipToDisplay->Hide();
    Call(OnExit);
}
void ButtonClickTutorialStep::Enter() {
    TutorialStepScene::Enter();
    if (button) return button->clicked.Add(this, [this] { IsFinished = true; });
    LogError("Button doesn't exist");
    IsFinished = true;
}

// ---- Pictures ---------------------------------------------------------------------------------------------------------------------------
// It turns back as it came: from the beginning again it would jump.
void LeftRightAnimation::OnCreate() {
    auto turn = [this](float degrees) { if (image) image->SetLocalEuler({0, 0, degrees}); };
    m_turn = Tweens::Value(image, firstRotationAngle, secondRotationAngle, stepDuration, turn)
        .SetEase(Ease::Linear).SetLoops(-1, Tween::ThereAndBack);
}
void TiltAnimation::OnCreate() {
    auto show = [](const Ref<Graphic>& picture, float alpha) { if (picture) picture->SetAlpha(alpha); };
    m_change = Tweens::Value(this, 0, 1, stepDuration, [this, show](float t) { show(image, 1 - t), show(imageTransparent, t); })
        .SetEase(Ease::Linear).SetLoops(-1, Tween::ThereAndBack);
}

}  // namespace game
