#include "ui/test_page_content.h"

#include "model/localized.h"
#include "ui/popups/ui_generic_popup.h"
#include "ui/popups/ui_popup_content.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(TestPageContent, UIContent)

void TestPageContent::ContentDidLoad() { m_button->clicked.Add(this, &TestPageContent::PushOther); }
void TestPageContent::PushOther() { uiManager()->PushNewPageFromTemplate(m_otherPage); }
void TestPageContent::GoHome() { uiManager()->PushNewPageFromTemplate(m_homePage); }
bool TestPageContent::ContentBackNavigation() {
    GoHome();
    return true;
}
void TestPageContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    m_text->SetText(Localized("fading"));
}
void TestPageContent::ContentWillDisappear() {
    UIContent::ContentWillDisappear();
    UnlockQueue();                                                       // else no popup would come up any more
}
void TestPageContent::ContentDidAppear() { m_text->SetText(Format("{0} {1}", Localized("page"), m_number)); }

// ---- What the second page's buttons open --------------------------------------------------------------------------------
void TestPageContent::Popup(int answers) {
    PopupMessage m{.title = "Рейс задерживается", .message = "Над Осло сильный снегопад. Что будем делать?", .positive = "Подождать"};
    if (answers == 2) m = {.title = "Flugzeugwartungsvertrag verlängern?",
                           .message = "Die Generalüberholung der Triebwerke dauert 6 Stunden. Der Flugbetrieb läuft weiter.",
                           .positive = "Verlängern", .negative = "Später"};
    if (answers == 0) m = {.title = "航班取消", .message = "暴风雪关闭了跑道，请稍后再试。", .positive = "明白", .layout = PopupMessage::Layout::ERROR};
    auto popup = uiManager()->ShowPopupContentStrings(m);
    if (answers != 2 || !popup) return;
    SpriteAtlas pictures;
    for (const std::string name : {"SkillToken", "TicketFlight"})
        pictures.sprites.emplace(name, Resources::Load<Sprite>("Pictures/Things/" + name));
    popup->SetPositiveIcon(pictures, "SkillToken");
    popup->SetNegativeIcon(pictures, "TicketFlight");
}
void TestPageContent::Toast(std::string icon) {
    uiManager()->ShowToastMessage(icon, icon == "alert" ? "Fuel is low" : icon == "close-circle" ? "No connection" : "Boarding now");
}
void TestPageContent::Overlay(int layout) {
    uiManager()->ShowOverlayMessage({.message = "Your airplane has landed in Oslo.", .layout = OverlayMessage::Layout(layout)});
}
void TestPageContent::Tip(std::string nodeName) {
    auto target = node->FindBelow(nodeName);
    uiManager()->ShowToolTip(*target->Rectangle(), {.text = "Turn the knob to choose a heading."});
}
void TestPageContent::Dialogue(int side) {
    uiManager()->ShowDialogues({.lines = {"Welcome aboard! I will show you around the airport.", "Have a good flight!"},
                                .side = game::Dialogue::CharacterSide(side)});
}
void TestPageContent::Wait() {
    uiManager()->ShowFullScreenActivityIndicator();
    After(2, &TestPageContent::EndWait, Clock::Real);
}
void TestPageContent::EndWait() { uiManager()->HideFullScreenActivityIndicator(); }
void TestPageContent::Generic() {
    auto context = std::make_shared<GenericPopupContext>();
    context->Title.SetValue("Speed up the overhaul?");
    context->TopText.SetValue("The engines will be ready in 6 hours.");
    context->DividerText.SetValue("or now");
    const std::pair<const char*, const char*> answers[] = {
        {"Wait", "blue"}, {"Use a coupon", "green"}, {"Speed up <sprite name=diamond> 5", "yellow"}, {"Cancel the contract", "red"}};
    for (auto& [title, style] : answers) {
        auto& button = context->PopupButtons.emplace_back(std::make_shared<ButtonFullModel>());
        button->ButtonTitle.SetValue(title);
        button->ButtonStyle.SetValue(style);
    }
    context->PopupButtons[1]->ButtonIconText.SetValue("-1");
    context->PopupButtons[1]->IsAvailable.SetValue(false);
    context->PopupButtons[1]->BelowText.SetValue("You have none");
    uiManager()->ShowGenericPopup(context);
}

// ---- The queue of popups ------------------------------------------------------------------------------------------------
void TestPageContent::LockQueue() {
    uiManager()->SetAllQueueBuffersStatus(UIManager::BufferQueueStatus::LOCKED);
    uiManager()->ShowToastMessage("lock", "Popups wait now");
}
void TestPageContent::UnlockQueue() { uiManager()->SetAllQueueBuffersStatus(UIManager::BufferQueueStatus::UNLOCKED); }
void TestPageContent::Critical() {                    // those that wait are gone after it
    uiManager()->ShowCriticalPopupContentKey(
        {.title = "Error", .message = "Network Connection Error", .positive = "Retry", .layout = PopupMessage::Layout::ERROR});
}
void TestPageContent::SmallWait() {
    uiManager()->ShowActivityIndicator();
    After(2, &TestPageContent::EndSmallWait, Clock::Real);
}
void TestPageContent::EndSmallWait() { uiManager()->HideActivityIndicator(); }
void TestPageContent::Reload() { uiManager()->ReloadContent(*this, false); }

}  // namespace game
