#include "app/in_app_notifications_manager.h"

namespace game {

InAppNotificationsManager::InAppNotificationsManager(float checkPeriodSecs)
    : m_checkRoutine(InfiniteExecutionJob::Start(checkPeriodSecs, {this, &InAppNotificationsManager::CheckNotifications})) {}
InAppNotificationsManager::~InAppNotificationsManager() { m_checkRoutine->Kill(); }

void InAppNotificationsManager::ScheduleNotification(int id, float secsDelta, Callback<> action) {
    if (secsDelta == 0) return Fire({id, Time::real, std::move(action)});
    CancelNotification(id);
    m_activeNotifications.push_back({id, Time::real + secsDelta, std::move(action)});
}
void InAppNotificationsManager::CancelNotification(int id) {
    auto found = std::ranges::find(m_activeNotifications, id, &InAppNotification::id);
    if (found == m_activeNotifications.end()) return;
    m_activeNotifications.erase(found);
    m_needResync = true;
}
void InAppNotificationsManager::CancelAllNotifications() {
    m_activeNotifications.clear();
    m_needResync = true;
}

InAppNotificationsManager::InAppNotification InAppNotificationsManager::Take(size_t index) {
    auto taken = std::move(m_activeNotifications[index]);
    m_activeNotifications.erase(m_activeNotifications.begin() + index);
    return taken;
}
void InAppNotificationsManager::TriggerScheduledNotification(int id) {
    auto found = std::ranges::find(m_activeNotifications, id, &InAppNotification::id);
    if (found != m_activeNotifications.end()) Fire(Take(found - m_activeNotifications.begin()));
}
void InAppNotificationsManager::CheckNotifications() {
    m_needResync = false;
    // An action may take others out. After a cancellation what is left waits for the next check.
    auto& all = m_activeNotifications;
    for (size_t left = all.size(); left && !m_needResync; left = std::min(left - 1, all.size()))
        if (all[left - 1].triggerSecs <= Time::real) Fire(Take(left - 1));
}
// Whatever goes wrong in an action, the others still get their turn.
void InAppNotificationsManager::Fire(const InAppNotification& notification) {
    Guard("InAppNotification", notification.action);
    NotificationReceived.Safely("NotificationReceived", notification);
}

}  // namespace game
