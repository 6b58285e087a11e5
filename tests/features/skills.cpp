#include "../backend/client_test.h"
#include "aircraft/systems/wheel.h"
#include "career/player_data.h"
#include "features/skills/skill_tree_manager.h"

namespace {

struct Skills : ClientTest {
    SkillTreeManager& manager = SkillTreeManager::Instance();
    int refreshed = 0;
    Skills() {
        Change([](HostPlayer& player) { player.Give(Reward{RewardType::Consumable, 10, "skill_token"}); });
        manager.RefreshSkills.Add(server.get(), [this] { ++refreshed; });
    }
    static const SkillTreeManager::Skill& Skill(const char* id) { return *SkillTreeManager::GetSkill(id); }
    void Learn(const char* id) {
        manager.TryStartResearchSkill(Skill(id));
        Answered();
        Wait(SkillTreeManager::GetSecondsToSkip());
    }
};

TEST_F(Skills, AreLearntOneLevelAtATimeAndCountOnceTheTimeIsOver) {
    // the tree had it once
    Change([](HostPlayer& player) { player.Skills->push_back({.SkillId = "lost", .EndResearchTimestamp = 1}); });
    const int tokens = Shown().ConsumableCount("skill_token");
    EXPECT_EQ(SkillTreeManager::GetSkillState(Skill("flight_pay")), SkillState::Inactive);
    manager.TryStartResearchSkill(Skill("flight_pay"));
    Answered();
    EXPECT_GT(refreshed, 0);
    EXPECT_EQ(Shown().ConsumableCount("skill_token"), tokens - 1);
    EXPECT_EQ(SkillTreeManager::GetSkillState(Skill("flight_pay")), SkillState::InProgress);
    EXPECT_FALSE(SkillTreeManager::CanBeginOne()) << "one at a time";
    EXPECT_EQ(SkillTreeManager::GetAvailableSkillsAmount(), 16) << "all of the first tier";
    EXPECT_EQ(Shown().GetBonusForSkill(SkillType::ActivityRewardBonus, BonusType::Scaled), 1);

    Wait(SkillTreeManager::GetSecondsToSkip());
    EXPECT_EQ(SkillTreeManager::GetSkillState(Skill("flight_pay")), SkillState::Active);
    EXPECT_FLOAT_EQ(Shown().GetBonusForSkill(SkillType::ActivityRewardBonus, BonusType::Scaled), 1.05f);
    EXPECT_EQ(SkillTreeManager::GetNextLevel(Skill("flight_pay"))->Level, 1);
    EXPECT_TRUE(SkillTreeManager::CanBeginOne());
    EXPECT_EQ(SkillTreeManager::GetAvailableSkillsAmount(), 15);
}

TEST_F(Skills, ThatAnotherDeviceHasBegunAreNotPaidTwice) {
    auto player = backend->Player();                   // it has learnt there, and spent all tokens
    player.Skills->push_back({"quick_study", SkillType::LicensesReduceTime, player.now, player.now + 3600, 0});
    player.Consumables->clear();
    player.Save();
    manager.TryStartResearchSkill(Skill("flight_pay"));
    Answered();
    EXPECT_EQ(SkillTreeManager::GetSkillState(Skill("flight_pay")), SkillState::Inactive);
    EXPECT_EQ(SkillTreeManager::GetSkillInProgress(), &Skill("quick_study"));
    EXPECT_EQ(Shown().ConsumableCount("skill_token"), 0);
    EXPECT_FALSE(SkillTreeManager::CanBeginOne());
}

TEST_F(Skills, AreFeltByTheTyres) {
    manager.TryProcessResponse(ToJson(*PlayerData::SkillTree));          // as at each start
    EXPECT_EQ(Wheel::Durability, 1);
    Change([](HostPlayer& player) {
        player.Skills->push_back({"soft_tyres", SkillType::PlaneDurability, player.now - 9, player.now - 9, 1});
    });
    manager.TryProcessResponse(ToJson(*PlayerData::SkillTree));
    EXPECT_FLOAT_EQ(Wheel::Durability, 1.2f);
    Wheel::Durability = 1;
}

TEST_F(Skills, OpenTheNextTierAndEndWithTheirLastLevel) {
    EXPECT_EQ(SkillTreeManager::GetSkillState(Skill("fleet_buyer")), SkillState::Locked);
    for (int left = 4; left > 0; --left) {
        EXPECT_EQ(SkillTreeManager::GetSkillsRequiredForTier(2), left);
        Learn("flight_pay");
    }
    EXPECT_EQ(SkillTreeManager::GetSkillState(Skill("fleet_buyer")), SkillState::Inactive);
    Change([](HostPlayer& player) { player.Give(Reward{RewardType::Consumable, 26, "skill_token"}); });
    Learn("flight_pay");
    EXPECT_EQ(SkillTreeManager::GetSkillState(Skill("flight_pay")), SkillState::Active);
    Learn("flight_pay");
    EXPECT_EQ(SkillTreeManager::GetSkillState(Skill("flight_pay")), SkillState::Completed);
    EXPECT_FALSE(SkillTreeManager::GetNextLevel(Skill("flight_pay")));
}

TEST_F(Skills, AreFinishedAtOnceForThePriceThatIsShown) {
    Give(HC, 100);
    manager.TryStartResearchSkill(Skill("quick_study"));
    Answered();
    const int price = SkillTreeManager::GetSkipCost(), before = backend->Player().Has(HC);
    EXPECT_EQ(price, Rules::Ceil(0.0015f * 3600));
    manager.SkipAndActivateSkill(Skill("flight_pay"));
    Answered();
    EXPECT_EQ(backend->Player().Has(HC), before - price);
    EXPECT_EQ(Shown().Balance(HC), before - price);
    EXPECT_EQ(SkillTreeManager::GetSkillState(Skill("quick_study")), SkillState::Active);
    EXPECT_EQ(SkillTreeManager::GetSkillInProgress(), &Skill("flight_pay"));
}

}  // namespace
