#include "../backend/client_test.h"
#include "career/ga_events.h"
#include "services/analytics.h"
#include "services/crash_reports.h"
#include "services/event_log.h"
using namespace game;

struct WhoPlays : ClientTest {
    static std::string CrashReport() {
        CrashReports::Get().Report("bad flight");
        const std::string all = EventLog::Read();
        return all.substr(all.rfind("\"handled\""));
    }
};

TEST_F(WhoPlays, IsInReportsOfCrashesAndErrors) {
    const std::string account = server->GetUserPlayFabId();
    ASSERT_FALSE(account.empty());
    EXPECT_NE(CrashReport().find(R"("Level":"1")"), std::string::npos);
    EXPECT_NE(CrashReport().find(account), std::string::npos);

    for (int i = 0; i < 3; ++i) {
        LogError("Test Exception");
        Frames(1);
        EXPECT_TRUE(Logged("Test Exception"));
    }
    const std::string all = EventLog::Read();
    const size_t told = all.find("Test Exception");
    ASSERT_NE(told, std::string::npos);
    EXPECT_EQ(told, all.rfind("Test Exception"));      // once is enough
}

TEST_F(WhoPlays, EventsTellHowFarHeIsUpToLevelTwenty) {
    auto reach = [this](int level) {
        Change([level](HostPlayer& player) { (*player.Statistics)["Level"] = level; });
        Analytics::Get().DesignEvent("LEVEL" + std::to_string(level));
        const std::string all = EventLog::Read();
        return all.substr(all.rfind("LEVEL"));
    };
    EXPECT_NE(reach(20).find("\"20\""), std::string::npos) << reach(20);
    EXPECT_EQ(reach(21).find("\"2"), std::string::npos) << reach(21);
}

TEST_F(WhoPlays, PlacesOfAChallengeAreHisTheBestThreeAndTheOthers) {
    EXPECT_EQ(GAEvents::TournamentPos({.PlayFabId = server->GetUserPlayFabId(), .Position = 7}), "ME");
    EXPECT_EQ(GAEvents::TournamentPos({.PlayFabId = "SOMEBODY", .Position = 0}), "1");
    EXPECT_EQ(GAEvents::TournamentPos({.PlayFabId = "SOMEBODY", .Position = 3}), "OTHER");
}
