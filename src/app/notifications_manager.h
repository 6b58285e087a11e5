#pragma once
#include "app/in_app_notifications_manager.h"
#include "services/local_notifications.h"

namespace game {

class NotificationsManager;

// Several events that share one notification of the device, such as slots that recharge: it stands for the earliest of them.
class LocalNotificationsHelper : public Object {
public:
    explicit LocalNotificationsHelper(NotificationsManager& manager);
    ~LocalNotificationsHelper() override;
    void Schedule(int seconds, const std::string& title, const std::string& message, int id, int groupID);
    void ClearUpdatingNotificationsWithGroupID(int groupID);
    void ClearUpdatingNotification(int notificationID, int groupID, int seconds);            // as it was scheduled

private:
    struct LocalNotification {
        int secondsFromNow = 0;                                          // as it was scheduled
        double secondsTimestamp = 0;                                     // real time since the start
        std::string title, message;
        int groupID = 0;
    };
    using Events = std::vector<LocalNotification>;
    void Send(int id, const Events& events);
    template<class F> void Clear(int id, Events& events, F which);
    void Update();

    Ref<NotificationsManager> m_notificationsManager;
    std::map<int, Events> m_sortedNotifications;                         // by id, the earliest event first
    Job m_update;
};

// Reminds the player of what is ready: by a notification of the device while the game is closed, by a call while it runs.
// Title and message are keys of texts, so that what waits follows the player into another language.
//     appContext()->notificationsManager()->ScheduleLocalNotification(secondsLeft, "push_pilot_title", "push_pilot_message", id);
class NotificationsManager : public Component {
public:
    void Initialize();                                                   // a later call only forgets what waits in the game
    bool Initialized = false;
    Event<> InitializationSuccess;

    // Appears after so many seconds, unless the game still runs then. The same id takes the place of an earlier one.
    void ScheduleLocalNotification(int seconds, const std::string& title, const std::string& message, int id);
    void ScheduleInAppAndLocalNotification(
        int seconds, const std::string& title, const std::string& message, int id, Callback<> actionForInApp);
    void CancelLocalNotification(int id);
    void CancelAllLocalNotifications();
    void CancelInAppNotificationAndLocalNotification(int id);

    void ScheduleInAppNotification(int id, float secondsDelta, Callback<> action = {}) {
        InApp().ScheduleNotification(id, secondsDelta, std::move(action));
    }
    void TriggerScheduledInAppNotification(int id) { InApp().TriggerScheduledNotification(id); }
    void TriggerNewInAppNotification(int id) { InApp().TriggerNewNotification(id); }
    void CancelInAppNotification(int id) { InApp().CancelNotification(id); }
    void CancelAllInAppNotifications() { InApp().CancelAllNotifications(); }
    InAppNotificationsManager& inAppNotificationsManager() { return InApp(); }

    // For events that share an id: see LocalNotificationsHelper.
    void ScheduleLocalUpdatingForEarliest(int seconds, const std::string& title, const std::string& message, int id, int groupID) {
        Earliest().Schedule(seconds, title, message, id, groupID);
    }
    void ClearUpdatingNotificationsByGroupID(int groupID) { Earliest().ClearUpdatingNotificationsWithGroupID(groupID); }
    void ClearUpdatingNotification(int notificationID, int groupID, int scheduledAtSeconds) {
        Earliest().ClearUpdatingNotification(notificationID, groupID, scheduledAtSeconds);
    }

protected:
    void OnCreate() override;

private:
    InAppNotificationsManager& InApp();                                  // both are made when first asked for, which may be before OnCreate
    LocalNotificationsHelper& Earliest();
    void Send(int id);
    void SendAnew();                                                     // in the language of now
    std::map<int, LocalNotifications::Notification> m_sent;              // in this run, with keys
    std::unique_ptr<InAppNotificationsManager> m_inApp;
    std::unique_ptr<LocalNotificationsHelper> m_localNotificationsHelper;
};

}  // namespace game
