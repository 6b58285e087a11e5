#include "app/notifications_manager.h"

#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "model/localized.h"
#include "model/server.h"
#include "services/local_notifications.h"
#include "ui/application_context.h"

namespace game {

COMPONENT(NotificationsManager)

static const LocalNotifications::Channel channel{"64656661756c74", "Main", "All notifications"};

void NotificationsManager::Initialize() {
    if (std::exchange(Initialized, true)) CancelAllInAppNotifications();
    else if (auto context = ApplicationContext::current())
        context->OnApplicationRestart.Add(this, &NotificationsManager::CancelAllInAppNotifications);
    InitializationSuccess();
}

void NotificationsManager::OnCreate() {
    node->KeepAcrossLoads();
    LocalNotifications::Get().RegisterChannel(channel);
    Texts::changed.Add(this, &NotificationsManager::SendAnew);
    PlayFabLoginData::OnAnotherPlayer.Add(this, &NotificationsManager::CancelAllLocalNotifications);
}
InAppNotificationsManager& NotificationsManager::InApp() {
    if (!m_inApp) m_inApp = std::make_unique<InAppNotificationsManager>(StaticConf::Notifications::InAppCheckPeriodSecs);
    return *m_inApp;
}
LocalNotificationsHelper& NotificationsManager::Earliest() {
    if (!m_localNotificationsHelper) m_localNotificationsHelper = std::make_unique<LocalNotificationsHelper>(*this);
    return *m_localNotificationsHelper;
}

void NotificationsManager::ScheduleLocalNotification(int seconds, const std::string& title, const std::string& message, int id) {
    if (seconds < 1) return;
    m_sent[id] = {title, message, DateTime::UtcNow().AddSeconds(seconds)};
    Send(id);
    ScheduleInAppNotification(id, seconds - 1.0f, {this, [this, id] { CancelLocalNotification(id); }});      // nobody who plays needs it
}
void NotificationsManager::ScheduleInAppAndLocalNotification(
    int seconds, const std::string& title, const std::string& message, int id, Callback<> action) {
    ScheduleLocalNotification(seconds, title, message, id);
    ScheduleInAppNotification(id, float(seconds), std::move(action));    // instead of the one that takes it back
}
void NotificationsManager::Send(int id) {
    const auto& [title, message, time] = m_sent.at(id);
    LocalNotifications::Get().Send(id, {Localization::Get(title), Localization::Get(message), time}, channel.id);
}
// The player may read them days after he has chosen another language.
void NotificationsManager::SendAnew() {
    std::erase_if(m_sent, [now = DateTime::UtcNow().Unix()](auto& sent) { return sent.second.time.Unix() <= now; });
    for (auto& [id, notification] : m_sent) Send(id);
}
void NotificationsManager::CancelLocalNotification(int id) {
    m_sent.erase(id);
    LocalNotifications::Get().Cancel(id);
}
void NotificationsManager::CancelAllLocalNotifications() {
    m_localNotificationsHelper.reset();                                  // else it would send the next event of each id
    m_sent.clear();
    LocalNotifications::Get().CancelAll();
}
void NotificationsManager::CancelInAppNotificationAndLocalNotification(int id) {
    CancelInAppNotification(id);
    CancelLocalNotification(id);
}

// ---- Several events, one notification -------------------------------------------------------------------------------------
LocalNotificationsHelper::LocalNotificationsHelper(NotificationsManager& manager)
    : m_notificationsManager(&manager), m_update(InfiniteExecutionJob::Start(1, {this, &LocalNotificationsHelper::Update})) {}
LocalNotificationsHelper::~LocalNotificationsHelper() { m_update->Kill(); }

void LocalNotificationsHelper::Schedule(int seconds, const std::string& title, const std::string& message, int id, int groupID) {
    auto& events = m_sortedNotifications[id];
    events.push_back({seconds, Time::real + seconds, title, message, groupID});
    std::ranges::stable_sort(events, {}, &LocalNotification::secondsTimestamp);
    Send(id, events);
}
void LocalNotificationsHelper::Send(int id, const Events& events) {
    if (events.empty()) return;
    auto& first = events.front();
    m_notificationsManager->ScheduleLocalNotification(RoundToInt(first.secondsTimestamp - Time::real), first.title, first.message, id);
}
void LocalNotificationsHelper::Update() {
    for (auto& [id, events] : m_sortedNotifications) {
        if (events.empty() || events.front().secondsTimestamp > Time::real) continue;
        events.erase(events.begin());
        Send(id, events);
    }
}

template<class F> void LocalNotificationsHelper::Clear(int id, Events& events, F which) {
    if (!std::erase_if(events, which)) return;
    m_notificationsManager->CancelLocalNotification(id);
    Send(id, events);                                                    // for the earliest that is left
}
void LocalNotificationsHelper::ClearUpdatingNotificationsWithGroupID(int groupID) {
    for (auto& [id, events] : m_sortedNotifications) Clear(id, events, [&](auto& e) { return e.groupID == groupID; });
}
void LocalNotificationsHelper::ClearUpdatingNotification(int notificationID, int groupID, int seconds) {
    Clear(notificationID, m_sortedNotifications[notificationID],
        [&](auto& e) { return e.groupID == groupID && e.secondsFromNow == seconds; });
}

}  // namespace game
