#include "../../backend/client_test.h"
#include "../../engine/draw/picture.h"
#include "../live_flight.h"
#include "engine/draw/sky.h"
#include "flight/levels/level_live_base.h"
#include "flight/levels/level_replay.h"
#include "flight/replay/replay_cameras.h"
#include "flight/replay/replay_serialization.h"
#include "model/player_records.h"
#include "ui/application_context.h"
#include "world/flights/mission_helper.h"

namespace game {

// Somebody was better, and one looks at how he did it. PICTURES=FOLDER keeps what it looks like.
struct ChallengeReplays : LiveFlightOf<ClientTest> {
    std::optional<Unseen> window;
    const char* pictures = std::getenv("PICTURES");
    void Take(const std::string& name) {
        if (!pictures) return;
        Renderer::unseen = false;
        Frames(2, 1 / 60.f);
        Renderer::unseen = true;
        Files::Write(std::string(pictures) + "/" + name + ".png", Renderer::Get()->Picture()->EncodePng());
    }
    ~ChallengeReplays() override { RW_Main::ReplaySer.reset(), Master::Replay = false; }
};

TEST_F(ChallengeReplays, HaveTheLightOfTheirFlight) {
    if (pictures) window.emplace(1280, 720), Renderer::unseen = true;
    ApplicationContext::MakeSureOfCurrent();
    ApplicationContext::current()->SetServerPlayFab(server);
    auto challenge = std::ranges::find_if(server->datasets()->challengeData, [](auto& row) {
        return row->Time >= 19 && RW_FlightActivityEnum::IsLanding(ChallengeKind::find(row->ChallengeTypeEnum()).activityType);
    });
    ASSERT_NE(challenge, server->datasets()->challengeData.end());
    const ChallengeData& wanted = **challenge;
    auto flight = MissionHelper::CreateFlight(wanted.AirplaneID, wanted.Hub, wanted.GetChallengeTime(), true);
    auto activity = RW_FlightActivity::Create(flight, RW_FlightActivityType::LANDING);
    const auto kind = ChallengeKind::find(wanted.ChallengeTypeEnum());
    activity->ChallengeType = wanted.ChallengeTypeEnum();
    activity->LevelName = "Challenge";
    activity->LevelClass = kind.levelClass;
    activity->ExpireDate = flight->arrivalDate.AddSeconds(kind.minuteOffset * 60);
    Start(activity);
    Frames(4 * 30, 1 / 30.f);
    const float hour = Sky::Current()->hour;
    const int day = Sky::Current()->day;
    Take("flown");
    const auto file = ReplaySerialization::ZipReplay(ReplaySerialization::StringfyReplay(
        *ReplaySerialization::SaveReplayInfo(level()->replayFrames, wanted.TournamentID, {"Tern", "FF0000", "00FF00", "0000FF"})));

    RW_Main::TimeUtc = server->ServerDateTime();         // the next day, in the menu
    RW_Main::ReplaySer = ReplaySerialization::ReadReplay(file);
    Scenes::Load("airport");
    auto shown = [] {
        auto* replay = dynamic_cast<Level_Replay*>(Level::ActiveLevel.Get());
        return replay && !dynamic_cast<Level_LiveBase*>(replay) && replay->ReplayFrameCount();
    };
    ASSERT_TRUE(Until(shown));
    Frames(60, 1 / 30.f);
    EXPECT_NEAR(Sky::Current()->hour, hour, 0.05f);
    EXPECT_EQ(Sky::Current()->day, day);
    Take("shown");
}

}  // namespace game
