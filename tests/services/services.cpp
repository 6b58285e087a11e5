/*
 * Tests the outside services as the game meets them on a desktop: requests are answered in a later
 * frame, events go to the local log, a crash leaves a file, and notifications become commands for
 * the system. Services gathers the answers in one string, so their order is tested as well.
 * NotificationsTest replaces the function that runs commands with one that writes them down, then
 * moves time on with Frames and plays the next start of the game by setting a new service object.
 */
#include "services/app_analytics.h"
#include "services/attribution.h"
#include "services/consent_form.h"
#include "services/crash_reports.h"
#include "services/event_log.h"
#include "services/games_account.h"
#include "services/local_notifications.h"
#include "services/push.h"
#include "services/social_network.h"
#include "../engine/world_test.h"

#include <sys/wait.h>
using namespace game;

namespace {
struct Services : WorldTest {
    std::string log;
    // The callback holds the fixture itself, so it must be called before the test is over.
    Callback<const std::string&> Hear(std::string who) {
        return {nullptr, [this, who](const std::string& text) { log += who + "(" + text + ") "; }};
    }
};

TEST_F(Services, AnswerInALaterFrame) {
    SocialNetwork::Get().Initialize({nullptr, [this] { log += SocialNetwork::Get().IsInitialized() ? "ready " : "not ready "; }});
    SocialNetwork::Get().LogIn({"email"}, Hear("token"));
    SocialNetwork::Get().FindAvatar(Hear("avatar"));
    GamesAccount::Get().SignIn(true, {nullptr, [this](bool in) { log += in ? "in " : "out "; }});
    GamesAccount::Get().RequestServerAuthCode(true, Hear("code"));
    Attribution::Get().conversionData.Add(nullptr, [this](const std::string& data) { log += data + " "; });
    Attribution::Get().inviteLinkFailed.Add(nullptr, [this](const std::string&) { log += "no link "; });
    Attribution::Get().Start();
    Attribution::Get().GenerateInviteLink({});
    EXPECT_EQ(ConsentForm::Get().GetStatus(), ConsentForm::Status::Required);
    ConsentForm::Get().UpdateInformation(false, {nullptr, [this](const std::optional<ConsentForm::Error>& e) {
        log += e ? "error " : Name(ConsentForm::Get().GetStatus()) + " ";
        // Asked from within the answer to the update, so "asked" can only follow the status.
        ConsentForm::Get().ShowIfRequired({nullptr, [this](const std::optional<ConsentForm::Error>&) { log += "asked"; }});
    }});
    // Nothing may answer inside the call that asks, or callers would be called back before they
    // have finished their own work.
    EXPECT_EQ(log, "");
    Frames(3);
    // The answers keep the order of the requests. A refusal is an answer too: an empty token,
    // avatar or code, and "out" for the sign-in.
    EXPECT_EQ(log, "ready token() avatar() out code() {\"is_first_launch\": true} no link Required asked");
    EXPECT_FALSE(SocialNetwork::Get().IsLoggedIn() || GamesAccount::Get().IsSignedIn());

    // The answer comes from another thread, so the flag must be atomic. It is set last, after the
    // checks, and the test waits for it because the callback refers to variables of this function.
    std::atomic<bool> answered = false;
    AppAnalytics::Get().CheckDependencies([&, here = std::this_thread::get_id()](const std::string& status) {
        EXPECT_EQ(status, "available");
        EXPECT_TRUE(std::this_thread::get_id() != here);
        answered = true;
    });
    while (!answered) std::this_thread::yield();
}

TEST_F(Services, EventsReachTheLocalLog) {
    // Set before the events, as the customer is added to the details of both attribution events
    // below.
    Attribution::Get().SetCustomerId("42");
    Attribution::Get().SendEvent("af_login", {});
    Attribution::Get().SendAdRevenue({"net", "med", "USD", 0.25}, {{"placement", "MapAd"}});
    SocialNetwork::Get().LogEvent("AdImpression", 0.5f, {{"currency", "USD"}});
    AppAnalytics::Get().LogEvent("hunt", {{"amount", "3"}});
    Push::Get().LogIn("42");
    CrashReports::Get().ConfigureScope([](auto& scope) { scope.user.id = "42"; scope.tags["build"] = "test"; });
    CrashReports::Get().Report("bad flight");
    std::string all = EventLog::Read();
    for (auto* line :
        {R"("service":"attribution","event":"af_login","details":{"customer":"42"}})",
            R"("event":"ad_revenue","details":{"placement":"MapAd","network":"net","mediation":"med","currency":"USD","revenue":0.25,"customer":"42"}})",
            R"("service":"social","event":"AdImpression","details":{"currency":"USD","value":0.5}})",
            R"("service":"app","event":"hunt","details":{"amount":"3"}})",
            R"("service":"push","event":"log_in","details":{"player":"42"}})",
            R"("event":"handled","details":{"error":"bad flight","scope":{"tags":{"build":"test"},"user":{"id":"42","name":"","data":{}}}}})"})
        EXPECT_NE(all.find(line), all.npos) << line << "\n" << all;
}

TEST_F(Services, ACrashLeavesAReport) {
    // The crash happens in a child process, so the test itself lives on to read what was left
    // behind.
    pid_t child = fork();
    if (!child) {
        CrashReports::Get().ConfigureScope([](auto& scope) { scope.user.name = "Ann"; });
        CrashReports::Get().Start();
        // Keeps the child's last words out of the output of the tests.
        std::fclose(stderr);
        raise(SIGSEGV);
        // Reached only if the signal did not end the process; the child then exits normally and
        // the check of WIFSIGNALED fails.
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    // The report must not swallow the signal: the parent still has to see a child that was killed
    // by it.
    EXPECT_TRUE(WIFSIGNALED(status));
    std::string report;
    // The folder also holds a note of the last start, which is no report.
    for (auto& name : Files::List("crashes")) if (name != "last-start.txt") report += Files::ReadText("crashes/" + name).value_or("");
    EXPECT_NE(report.find("\"name\":\"Ann\""), report.npos) << report;
    EXPECT_NE(report.find("SEGV\n"), report.npos) << report;
}

// ---- Notifications ---------------------------------------------------------------------------------------------------------
struct NotificationsTest : WorldTest {
    // Static because LocalNotifications::run is a plain function pointer, and a lambda that
    // captures the fixture would not convert to one. It outlives a test, so the constructor
    // empties it.
    static inline std::vector<std::string> commands;
    NotificationsTest() {
        commands.clear();
        LocalNotifications::run = [](const std::vector<std::string>& words) {
            std::string line;
            for (auto& word : words) line += (line.empty() ? "" : " ") + word;
            commands.push_back(line);
        };
    }
    // Puts the real runner back and drops the handlers of quitting, which would otherwise be
    // called again when a later test quits.
    ~NotificationsTest() override { LocalNotifications::run = before; App::quitting.RemoveAll(); }
    // Initialized before the body of the constructor runs, though it stands below it, so it still
    // gets the original function.
    void (*before)(const std::vector<std::string>&) = LocalNotifications::run;
    static void Send(int id, double seconds, std::string title) {
        LocalNotifications::Get().Send(id, {title, "1 < 2 & more", DateTime::UtcNow().AddSeconds(seconds)}, "main");
    }
};

TEST_F(NotificationsTest, OutliveAGameThatIsKilled) {
    Send(1, 100, "far");
    // The game has not quit properly here, so nothing was handed to the system. The new service
    // can know of the notification only from what was stored when it was sent.
    LocalNotifications::Set(LocalNotifications::Make());                 // the next start
    Frames(1, 100);
    Frames(2, 1);
    EXPECT_TRUE(!commands.empty() && commands.back().find(" far ") != std::string::npos);
}
TEST_F(NotificationsTest, AppearWhileTheGameRunsAndAfterIt) {
    Send(1, 2, "first");
    Send(1, 3, "second");                             // takes its place
    Send(2, 3, "cancelled");
    LocalNotifications::Get().Cancel(2);
    // A negative id is allowed; it gives the two dashes in the unit name "notification--3" below.
    Send(-3, 100, "far");
    // The second one was due after 3 seconds, and still no command has run.
    Frames(1, 4.5f);                                  // the game may still take it back
    EXPECT_TRUE(commands.empty());
    Frames(2, 1);
    ASSERT_EQ(commands.size(), 1u);
    // The title is that of the later Send with the same id. The text is escaped because the
    // desktop may read it as markup. The two zeros stand for no actions and no hints, and -1
    // leaves the time on screen to the desktop.
    EXPECT_TRUE(commands[0].ends_with("Notify susssasa{sv}i Flight 0  second 1 &lt; 2 &amp; more 0 0 -1")) << commands[0];

    // What is still to come is handed to a timer of the system, which can outlast the game. Only
    // "far" is left, so one command is added.
    App::quitting();
    ASSERT_EQ(commands.size(), 2u);
    EXPECT_TRUE(commands[1].starts_with("systemd-run --user ")) << commands[1];
    EXPECT_NE(commands[1].find("--unit=flight-notification--3 "), std::string::npos);
    // What remains of the 100 seconds after the frames above, in whole seconds.
    EXPECT_NE(commands[1].find("--on-active=94 -- busctl "), std::string::npos) << commands[1];

    // The next start takes it back, and may still cancel it.
    LocalNotifications::Set(LocalNotifications::Make());
    EXPECT_EQ(commands.back(), "systemctl --user stop flight-notification-*");
    Frames(1, 100);
    Frames(2, 1);
    // The four are the notification shown, the timer set, the timer stopped and "far" shown by the
    // game itself.
    ASSERT_EQ(commands.size(), 4u);
    EXPECT_NE(commands.back().find(" far "), std::string::npos);
}
}  // namespace
