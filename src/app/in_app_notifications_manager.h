#pragma once
#include "foundation/jobs/common_jobs.h"

namespace game {

// Calls back after a time of playing, also while the game is paused. It looks at its list once a period, so a call can come that late.
//     m_refresh.ScheduleNotification(slot.id, secondsLeft, {this, &FlightsPage::UpdateSlots});
class InAppNotificationsManager : public Object {
public:
    struct InAppNotification {
        int id = 0;
        double triggerSecs = 0;                                          // real time since the start
        Callback<> action;
    };

    explicit InAppNotificationsManager(float checkPeriodSecs);
    ~InAppNotificationsManager() override;

    void ScheduleNotification(int id, float secsDelta, Callback<> action = {});      // takes the place of one with this id; 0: at once
    void CancelNotification(int id);
    void CancelAllNotifications();
    void TriggerNewNotification(int id) { Fire({id, Time::real, {}}); }
    void TriggerScheduledNotification(int id);                           // now instead of at its time
    void CheckNotifications();
    Event<const InAppNotification&> NotificationReceived;

private:
    void Fire(const InAppNotification& notification);
    InAppNotification Take(size_t index);

    std::vector<InAppNotification> m_activeNotifications;                // in the order of their scheduling
    bool m_needResync = false;                                           // something was cancelled while the list was gone through
    Job m_checkRoutine;
};

}  // namespace game
