/*
 * Takes a client and its backend through the life of quests: progress, payment, toasts,
 * replacement and the switch that removes them. Progress is made on the backend's player;
 * ProgressMade and Answered then bring it to the client. Pay is booked at the backend at once,
 * while the client's purse shows it only as the toasts are revealed, so the two sides differ for a
 * while.
 */
#include "../backend/client_test.h"
#include "backend/host/function.h"
#include "backend/rules.h"
#include "career/player_data.h"
#include "career/premium_account_manager.h"
#include "features/quests/mission_manager.h"
#include "features/skills/skill_tree_manager.h"
#include "foundation/feature_manager.h"

namespace {

struct Quests : ClientTest {
    MissionManager& manager = MissionManager::Instance();
    Quests() {
        // The feature is on before the login, and the quests are there only after the answer to
        // SetUpMissions.
        backend->SwitchFeature("Missions", true);
        LogIn();
        manager.SetUpMissions();
        Answered();
    }
    void Fly(int times) {                              // each does something for every quest
        auto player = backend->Player();
        for (int i = 0; i < times; ++i) {
            HostHooks::flown(player, {.Type = Activity::FLIGHT_COMPLETE, .Seconds = 600, .Perfect = true});
            HostHooks::contractCollected(player, {.IsADView = true});
            HostHooks::licenseBegun(player, {});
        }
        player.Save();
        CareerEvents::ProgressMade();
        Answered();
    }
};

TEST_F(Quests, GoOnWithEachFlightAndPayByThemselves) {
    ASSERT_EQ(manager.GetAllActiveMissionsCount(), 8);
    const auto month = manager.GetMissionsByDuration(MissionDurationType::Monthly);
    EXPECT_EQ(manager.GetAllNewMissionsCount(), 8);
    manager.MarkAsSeen(MissionDurationType::Daily);
    const int seen = manager.GetActiveMissionsCount(MissionDurationType::Daily);
    EXPECT_EQ(manager.GetAllNewMissionsCount(), 8 - seen);
    Fly(1);
    EXPECT_GT(manager.GetMissionById(month.at(0))->currentValue, 0);
    Fly(50);
    EXPECT_EQ(manager.GetAllActiveMissionsCount(), 0);

    // Each has a toast; the purse waits for them. Quests are drawn by lot: some days none of them pays diamonds.
    auto waits = [&](CurrencyType money) { return Shown().Balance(money) < backend->Player().Has(money); };
    EXPECT_TRUE(waits(HC) || waits(PP));
    int toasts = 0;
    // Ends when the queue gives null; each toast reveals its own pay, and after the eighth the
    // balances agree.
    while (auto toast = manager.GetNextNotification()) {
        Shown().RevealAllOnCurrencyBar(toast.get());
        ++toasts;
    }
    EXPECT_EQ(toasts, 8);
    EXPECT_EQ(Shown().Balance(HC), backend->Player().Has(HC));
    Fly(1);
    EXPECT_FALSE(manager.HasNotificationsToShow());
}

TEST_F(Quests, ThatWerePaidAsTheGameEndedAreToldTheNextTime) {
    Change([](HostPlayer& player) { player.PremiumAccount->End = player.now + 3600; });
    Fly(50);
    auto tellAll = [&] {                               // the experience that their toasts name
        int told = 0;
        while (auto toast = manager.GetNextNotification())
            for (auto& reward : static_cast<const MissionNotificationModel&>(*toast).mission.Rewards)
                if (reward.clientRewardType == RewardType::Xp) told += QuestPays(reward, PremiumAccountManager::MissionMultiplier());
        return told;
    };
    // Read before tellAll empties the queue, so that it can be put back as if no toast had been
    // shown.
    const std::string kept = Preferences::GetString("quests_untold");
    const int paid = tellAll();
    EXPECT_GT(paid, 0);

    Preferences::SetString("quests_untold", kept);     // nobody has seen them: it ended on the debrief
    Change([](HostPlayer& player) { player.PremiumAccount->End = 0; });  // and then his account did, too
    // Calls the server's function directly and hands its text to the manager, without a request.
    auto start = [&] {
        auto player = backend->Player();
        manager.TryProcessResponse(ServerFunction::All().at("MissionsGetInitializedAssignments")(player, {}).Text());
    };
    start();
    // The account has ended meanwhile, yet the toasts must name what was paid under it, not a sum
    // by today's factor.
    EXPECT_EQ(tellAll(), paid);
    start();
    EXPECT_EQ(tellAll(), 0);
}

TEST_F(Quests, GiveWayToOthersWhenTheirTimeIsOver) {
    const auto today = manager.GetMissionsByDuration(MissionDurationType::Daily);
    EXPECT_FALSE(manager.IsMissionRefreshRequired());
    Wait(86400);
    EXPECT_TRUE(manager.IsMissionRefreshRequired());
    manager.UpdateMissionsProgress();
    Answered();
    EXPECT_FALSE(manager.IsMissionRefreshRequired());
    EXPECT_NE(manager.GetMissionsByDuration(MissionDurationType::Daily), today);
}

TEST_F(Quests, TellTheExperienceThatASkillAddsOnceItIsLearnt) {
    constexpr int left = 5, frames = 60;               // seconds, and frames in one
    Change([](HostPlayer& player) {
        player.Skills->push_back({"storyteller", SkillType::MissionXPBonus, player.now - 3600, player.now + left, 0});
    });
    // One second less than the tolerance: the game's clock reaches the end of the learning before
    // the backend's does.
    server->AddFixRealTimeSinceStartupOffset(Rules::ClockTolerance - 1);                 // the game's clock is a little ahead
    SkillTreeManager::Instance().TryProcessResponse(ToJson(*PlayerData::SkillTree));     // as at each start
    manager.SetUpMissions();
    Answered();
    auto experience = [&] {
        float sum = 0;
        for (int id : manager.GetMissionsByDuration(MissionDurationType::Daily))
            for (auto& reward : manager.GetMissionById(id)->Rewards)
                if (reward.clientRewardType == RewardType::Xp) sum += reward.value;
        return sum;
    };
    const float before = experience();
    // Five seconds of learning, the tolerance and two more, in frames of a sixtieth; a tolerance
    // of 3 would make that 10 seconds, or 600 frames.
    Frames((left + Rules::ClockTolerance + 2) * frames, 1.f / frames);
    Answered();
    EXPECT_GT(experience(), before);
}

TEST_F(Quests, AreNotThereWhileTheyAreSwitchedOff) {
    FeatureManager::IsMissionsEnabled = false;
    // The constructor has already set up the quests; this call, with the switch off, has to leave
    // none of them.
    manager.SetUpMissions();
    EXPECT_FALSE(manager.IsActive());
    EXPECT_EQ(manager.GetAllActiveMissionsCount(), 0);
    EXPECT_TRUE(manager.GetMissionsByDuration(MissionDurationType::Daily).empty());
    EXPECT_FALSE(manager.GetMissionEndTime(MissionDurationType::Daily));
}

// Air time is kept in seconds: 119 / 60 gives 1, as a minute only begun doesn't count, and 1800 /
// 60 gives 30. With a type that it doesn't know, the number stays as it is.
TEST(Quest, TimeInTheAirIsReadInMinutes) {
    MissionData data;
    data.type = "air_time";
    data.currentValue = 119;
    data.targetValue = 1800;
    EXPECT_EQ(MissionModel(data).GetCurrentValue(), 1);
    EXPECT_EQ(MissionModel(data).GetTargetValue(), 30);
    data.type = "no such thing";
    EXPECT_EQ(MissionModel(data).GetCurrentValue(), 119);
}

}  // namespace
