#pragma once
#include "features/inbox/notification.h"
#include "foundation/manager_base.h"
#include "ui/ui_content.h"

#include <functional>

namespace game {

// What a feature brings along so that its good news are shown. Its manager is a NotificationsHolderSingleton, which queues models:
//     ENGINE_AT_START(Notifications::Join<MissionManager>(NotificationType::Mission, "UI/News/QuestToast",
// &MissionManager::OnMissionRewardsClaimed))
// The event, of the manager or static, says that something was queued. Nobody is told anything while IsActive() is false.
struct Notifications {
    struct Source {
        std::string view;                             // the template of its toast
        std::function<Event<>&()> queued;
        std::function<bool()> isActive;
        std::function<std::shared_ptr<BaseNotificationModel>()> next;    // the oldest; null when there is none
    };
    static std::map<NotificationType, Source>& Sources() { static auto* all = new std::map<NotificationType, Source>; return *all; }

    template<class Manager, class Queued> static bool Join(NotificationType type, std::string view, Queued event) {
        Sources()[type] = {
            .view = std::move(view),
            .queued = [event]() -> Event<>& {
                if constexpr (std::is_member_pointer_v<Queued>) return Manager::Instance().*event;
                else return *event;
            },
            .isActive = [] { return Manager::Instance().IsActive(); },
            .next = [] { return Manager::Instance().GetNextNotification(); },
        };
        return true;
    }
};

// Shows one toast after the other, always the most important kind first, and keeps them for the next time. They wait while there is a popup,
// for they would lie on its headline, and while the loading page hides them.
class InGameNotificationManager : public Component {
public:
    void TryShowNotifications();                      // nothing while one is on screen

protected:
    void OnCreate() override;
    void OnEnable() override { TryShowNotifications(); }
    void OnStart() override { Every(0.1f, 0.1f, &InGameNotificationManager::MakeWay, Clock::Real); }
    void OnDisable() override { Finish(); }           // who was reading it has left; the next ones wait

private:
    static bool IsCovered();
    void MakeWay();                                   // for a popup or the loading page, or come back after it
    void Finish();
    std::shared_ptr<BaseNotificationModel> TakeAway();                   // what was on screen
    void ShowNextAfterIt();
    Ref<BaseNotificationView> TakeView(NotificationType type);
    int m_prewarmCount = 1;                           // toasts of each kind that are made before they are needed
    FIELDS(m_prewarmCount)
    std::map<NotificationType, std::vector<Ref<BaseNotificationView>>> m_instances;      // idle ones
    std::shared_ptr<BaseNotificationModel> m_waiting; // began, and comes once more after a popup
    std::shared_ptr<BaseNotificationModel> m_model;   // what is on screen,
    Ref<BaseNotificationView> m_view;                 // and its toast
};

// Where they appear: over all pages of the menu, never over a flight.
class UINotificationContent : public UIContent {
public:
    void ToggleNotifications(bool isActive);
    static bool IsNotificationsEnabled();             // any feature that tells something is active: events do so without quests, too

protected:
    void ContentDidLoad() override;
    void ContentWillAppear() override;

private:
    void Refresh();
    Ref<InGameNotificationManager> m_inGameNotificationManager;
    FIELDS(m_inGameNotificationManager)
};

}  // namespace game
