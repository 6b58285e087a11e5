/*
 * Shows the queued notifications of all joined features, one toast at a time. A queued event, the
 * component's enabling, the end of a toast and a check every tenth of a second all lead to
 * TryShowNotifications, which does nothing while m_model is set or something covers the toasts.
 * Toasts are kept by type in m_instances and used again. UINotificationContent switches the whole
 * thing on in the menu and off elsewhere.
 */
#include "features/inbox/in_game_notification_manager.h"

#include "app/loading/loading_content.h"
#include "app/master.h"
#include "career/player_wallet.h"
#include "ui/application_context.h"

namespace game {

COMPONENT(InGameNotificationManager)
COMPONENT(UINotificationContent, UIContent)

void InGameNotificationManager::OnCreate() {
    // Sources are taken as they are now, so a feature must have joined before this runs for its
    // event to be heard.
    for (auto& [type, source] : Notifications::Sources()) {
        for (int i = 0; i < m_prewarmCount; ++i) {
            auto& view = Instantiate<BaseNotificationView>(source.view, node);
            view.node->SetActive(false);
            m_instances[type].push_back(&view);
        }
        source.queued().Add(this, &InGameNotificationManager::TryShowNotifications);
    }
}

void InGameNotificationManager::TryShowNotifications() {
    if (m_model || !Running() || IsCovered()) return;
    // A toast that had to make way goes before anything new; the loop then ends at its first step.
    // Otherwise the map's order decides, so a lower NotificationType is asked first.
    m_model = std::exchange(m_waiting, nullptr);
    for (auto& [type, source] : Notifications::Sources())
        if (m_model || (source.isActive() && (m_model = source.next()))) break;
    if (!m_model) return;
    m_view = TakeView(m_model->GetNotificationType());
    m_view->ShowNotification(*m_model, {this, &InGameNotificationManager::ShowNextAfterIt});
}
Ref<BaseNotificationView> InGameNotificationManager::TakeView(NotificationType type) {
    auto& idle = m_instances[type];
    // With no idle toast of this type another is made, and it joins the idle ones when TakeAway
    // puts it back.
    if (idle.empty()) return &Instantiate<BaseNotificationView>(Notifications::Sources().at(type).view, node);
    auto view = idle.back();
    idle.pop_back();
    return view;
}
void InGameNotificationManager::ShowNextAfterIt() {
    // Must come first: while m_model is set, TryShowNotifications returns at once.
    Finish();
    TryShowNotifications();
    if (auto player = PlayerWallet::Current()) player->RefreshCurrencies(false);
}
void InGameNotificationManager::Finish() {
    auto model = TakeAway();
    // MakeWay doesn't come through here, so an interrupted toast reveals its amounts when it has
    // been shown again and ends.
    if (auto player = PlayerWallet::Current(); player && model) player->RevealAllOnCurrencyBar(model.get());
}
std::shared_ptr<BaseNotificationModel> InGameNotificationManager::TakeAway() {
    // Emptying m_model first lets this be called with nothing on screen; it then answers null and
    // touches no view.
    auto model = std::exchange(m_model, nullptr);
    if (!model) return nullptr;
    m_view->node->SetActive(false);
    m_instances[model->GetNotificationType()].push_back(std::exchange(m_view, {}));
    return model;
}

bool InGameNotificationManager::IsCovered() {
    auto contents = ApplicationContext::current()->ui()->GetVisibleContents();
    return std::ranges::any_of(contents, [](auto& each) {
        if (!each) return false;
        const bool isPopup = each->category() == UIContent::Category::POPUP;
        // A popup on its way out no longer counts, but a loading page does for as long as it is
        // among the visible contents.
        return (isPopup && each->currentTargetState() == UIContent::TargetState::VISIBLE) ||
               dynamic_cast<LoadingContent*>(each.Get());                // which lies over them until it has gone
    });
}
void InGameNotificationManager::MakeWay() {
    if (!IsCovered()) return TryShowNotifications();
    // m_waiting is empty here, since TryShowNotifications took it before it set m_model, so no
    // other notification is overwritten.
    if (m_model) m_waiting = TakeAway();
}

// ---- The content that holds them ----------------------------------------------------------------------------------------

bool UINotificationContent::IsNotificationsEnabled() {
    return std::ranges::any_of(Notifications::Sources(), [](auto& source) { return source.second.isActive(); });
}
void UINotificationContent::ToggleNotifications(bool isActive) { m_inGameNotificationManager->node->SetActive(isActive); }

void UINotificationContent::ContentDidLoad() {
    Scenes::loaded.Add(this, [this](auto&) { Refresh(); });
    ApplicationContext::OnTutorialUpdate.Add(this, &UINotificationContent::Refresh);     // features open with its end
}
void UINotificationContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    Refresh();
}
void UINotificationContent::Refresh() {
    // Moved to the end again each time, since pages added meanwhile would come after it.
    node->SetLast();
    ToggleNotifications(Master::IsInMenu() && IsNotificationsEnabled());
}

}  // namespace game
