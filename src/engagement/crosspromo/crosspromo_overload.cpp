#include "engagement/crosspromo/crosspromo_overload.h"

#include "engagement/crosspromo/crosspromo_controller.h"

namespace game {

COMPONENT(CrosspromoOverload, UIContent)

void CrosspromoOverload::ContentDidLoad() {
    m_continueButton->Init({this, &CrosspromoOverload::OnContinue});
    for (auto& button : m_closeButtons) button->Init({this, &CrosspromoOverload::OnClose});
}
void CrosspromoOverload::Setup(std::shared_ptr<Sprite> picture, Callback<> onContinue) {
    m_picture->SetSprite(std::move(picture));
    m_callback = std::move(onContinue);
}
void CrosspromoOverload::ContentDidAppear() { CrosspromoController::Track("PromotionalWindowShown"); }

void CrosspromoOverload::OnContinue() {
    CrosspromoController::Track("PlayClicked");
    OnHideCompletedOneShot.Once(std::exchange(m_callback, {}));
    HideAndUnload();
}
void CrosspromoOverload::OnClose() {
    CrosspromoController::Track("PromotionalWindowClosed");
    HideAndUnload();
}

}  // namespace game
