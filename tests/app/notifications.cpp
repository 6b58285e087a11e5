#include "app/notifications_manager.h"

#include "app/texts/localization.h"
#include "model/server.h"
#include "services/local_notifications.h"
#include "../engine/patience.h"
#include "../engine/world_test.h"
using namespace game;

namespace {
// The device: what waits there, as "7 in 100 s: title".
struct Device : LocalNotifications {
    static inline std::map<int, Notification> waiting;
    void RegisterChannel(const Channel&) override {}
    void Send(int id, const Notification& notification, const std::string&) override { waiting[id] = notification; }
    void Cancel(int id) override { waiting.erase(id); }
    void CancelAll() override { waiting.clear(); }
};
struct Reminders : WorldTest {
    Ref<NotificationsManager> manager = &Node::Make("Notifications").Add<NotificationsManager>();
    std::string log;
    Reminders() {
        Device::waiting.clear();
        LocalNotifications::Set(std::make_unique<Device>());
        manager->Initialize();
    }
    Callback<> Note(std::string what) { return {nullptr, [this, what] { log += what + " "; }}; }
    void Pass(int seconds) { Frames(seconds * 2, 0.5f); }
    static std::string Waiting() {
        std::string all;
        for (auto& [id, n] : Device::waiting)
            all +=
                std::to_string(id) + " in " + std::to_string(RoundToInt(n.time.Unix() - DateTime::UtcNow().Unix())) + ": " + n.title + " ";
        return all;
    }
};

TEST_F(Reminders, ComeFromTheDeviceOnlyWhenTheGameIsClosed) {
    manager->ScheduleLocalNotification(0, "never", "", 1);
    manager->ScheduleLocalNotification(100, "Old", "", 2);
    manager->ScheduleLocalNotification(200, "New", "", 2);
    EXPECT_EQ(Waiting(), "2 in 200: New ");
    Pass(190);
    EXPECT_EQ(Waiting(), "2 in 10: New ");
    Pass(12);
    EXPECT_EQ(Waiting(), "");                         // the player sees it in the game

    manager->ScheduleInAppAndLocalNotification(10, "Licence", "", 3, Note("licence"));
    Pass(13);
    EXPECT_EQ(log, "licence ");
    EXPECT_EQ(Waiting(), "3 in -3: Licence ");        // and this one on the device, too
}

TEST_F(Reminders, SpeakTheLanguageThatWasChosenAfterThem) {
    auto speak = [this](SystemLanguage language) {
        Localization::Instance().ChangeToLanguage(language);
        Await([] { return Localization::Instance().IsInitialized(); }, [this] { Frames(1, 0); });    // no time passes for them
    };
    speak(SystemLanguage::German);
    manager->ScheduleLocalNotification(100, "push_license_finished_title", "", 1);
    manager->ScheduleLocalNotification(200, "push_slot_recharged_title", "", 2);
    manager->CancelLocalNotification(2);
    EXPECT_EQ(Waiting(), "1 in 100: Prüfung bereit ");
    speak(SystemLanguage::English);
    EXPECT_EQ(Waiting(), "1 in 100: Exam ready ");
}

TEST_F(Reminders, CallBackInTheGame) {
    manager->inAppNotificationsManager().NotificationReceived.Add(nullptr, [this](auto& n) { log += std::to_string(n.id) + " "; });
    manager->ScheduleInAppNotification(1, 0, Note("at once"));
    manager->ScheduleInAppNotification(2, 5, Note("replaced"));
    manager->ScheduleInAppNotification(2, 5, Note("second"));
    manager->ScheduleInAppNotification(3, 5, {nullptr, [this] {
        manager->CancelInAppNotification(4);
        throw std::runtime_error("a bad page");
    }});
    manager->ScheduleInAppNotification(4, 50, Note("cancelled"));
    manager->TriggerNewInAppNotification(9);
    EXPECT_EQ(log, "at once 1 9 ");
    log.clear();
    Pass(7);
    EXPECT_EQ(log, "3 ");                             // the latest first; it changed the list, so the rest waits for the next check
    EXPECT_TRUE(Logged("a bad page"));
    Pass(60);
    EXPECT_EQ(log, "3 second 2 ");
}

TEST_F(Reminders, WorkBeforeTheirNodeDoes) {
    Node& hidden = Node::Make("Hidden");
    hidden.SetActive(false);
    auto& early = hidden.Add<NotificationsManager>();
    early.CancelAllInAppNotifications();
    early.ScheduleInAppNotification(1, 5, Note("early"));
    Pass(7);
    EXPECT_EQ(log, "early ");
}

TEST_F(Reminders, AnActionMayTriggerOthers) {
    for (int id : {1, 2, 3}) manager->ScheduleInAppNotification(id, 50, Note(std::to_string(id)));
    manager->ScheduleInAppNotification(4, 5, {nullptr, [this] {
                                                  for (int id : {1, 2, 3}) manager->TriggerScheduledInAppNotification(id);
                                              }});
    Pass(7);
    EXPECT_EQ(log, "1 2 3 ");
}

TEST_F(Reminders, OneStandsForTheEarliestOfSeveral) {
    auto schedule = [&](int seconds, const char* title, int group) {
        manager->ScheduleLocalUpdatingForEarliest(seconds, title, "", 7, group);
    };
    schedule(300, "late", 1);
    schedule(100, "early", 1);
    schedule(200, "other", 2);
    EXPECT_EQ(Waiting(), "7 in 100: early ");
    Pass(102);
    EXPECT_EQ(Waiting(), "7 in 98: other ");
    manager->ClearUpdatingNotification(7, 2, 200);
    EXPECT_EQ(Waiting(), "7 in 198: late ");
    manager->ClearUpdatingNotificationsByGroupID(1);
    EXPECT_EQ(Waiting(), "");
    Pass(200);
    EXPECT_EQ(Waiting(), "");

    for (int seconds : {10, 20}) schedule(seconds, "of a player who is gone", 1);
    PlayFabLoginData::OnAnotherPlayer();
    Pass(12);
    EXPECT_EQ(Waiting(), "");
}
}  // namespace
