#include "../backend/backend_test.h"
#include "../pages/stranger.h"
#include "backend/requests/lootboxes.h"
#include "career/player_data.h"
#include "features/economy/resource_popup_manager.h"
#include "features/economy/reward_views.h"
#include "features/economy/shop_manager.h"
#include "features/lootboxes/lootbox_collect_content.h"
#include "features/lootboxes/lootbox_preview_tooltip.h"
#include "features/lootboxes/lootboxes_manager.h"
#include "ui/annoying_popups_manager.h"
#include "ui/tooltips/tooltip_manager.h"

// ---- The host ---------------------------------------------------------------------------------------------------------------------------

struct BoxesOfTheHost : BackendTest {
    std::vector<Reward> Open(const std::string& id) {
        return Call("LootBoxes.ClaimRewards", LootboxesRequest{{id}}).As<LootboxRewardsData>().rewardTotals;
    }
    static std::string Told(const std::vector<Reward>& rewards) { return ToJson(rewards); }
};
TEST_F(BoxesOfTheHost, OpenOnceAndGiveWhatTheySay) {
    Call("LootBoxes.ClaimRewards", LootboxesRequest{{"gold"}});
    EXPECT_NE(refused, "");
    Change([](HostPlayer& player) {
        for (auto* box : {"bronze_lootbox", "big_gold_lootbox"}) player.Give(Reward{RewardType::LootBox, 3, box});
    });
    std::set<std::string> seen;
    for (auto* box : {"bronze_lootbox", "big_gold_lootbox"}) for (int i = 0; i < 3; ++i) {
        std::map<std::string, int> before;
        Change([&](HostPlayer& player) { for (auto& owned : *player.Consumables) before[owned.Code] = owned.Count; });
        const int diamonds = Has(CurrencyType::HC);
        const auto rewards = Open(box);
        ASSERT_FALSE(rewards.empty()) << box;
        seen.insert(Told(rewards));
        for (auto& reward : rewards) {
            if (reward.clientRewardType == RewardType::HC) EXPECT_EQ(Has(CurrencyType::HC), diamonds + int(reward.value));
            if (reward.clientRewardType != RewardType::Consumable) continue;
            auto player = Player();
            auto* owned = FindIn(*player.Consumables, &UserConsumableData::Code, reward.itemId);
            ASSERT_TRUE(owned) << reward.itemId;
            EXPECT_EQ(owned->Count, before[reward.itemId] + int(reward.value)) << reward.itemId;
            EXPECT_TRUE(!reward.itemId.starts_with("upgrade.") || reward.itemId.ends_with(".S340"))
                << reward.itemId << " is for an airplane that he hasn't got";
        }
    }
    EXPECT_GT(seen.size(), 2u) << "there is always the same in them";
    EXPECT_TRUE(Open("bronze_lootbox").empty());
    EXPECT_NE(refused, "");                            // all are open
}

// ---- The game ---------------------------------------------------------------------------------------------------------------------------

struct Boxes : Stranger {
    static Ref<LootboxCollectContent> Shown() { return ui()->FindVisibleContent<LootboxCollectContent>(); }
};
TEST_F(Boxes, OpenOneAfterTheOther) {
    ReachHome();
    Frames(60);
    auto& boxes = LootboxesManager::Instance();
    ASSERT_TRUE(boxes.GetLootboxDetails("bronze_lootbox"));
    int last = 0, nothing = 0;
    boxes.OnLastLootboxCollected.Add(&boxes, [&] { ++last; });
    boxes.CheckUnopenedLootboxes({&boxes, [&] { ++nothing; }});
    EXPECT_EQ(nothing, 1);
    HostPlayer host = dynamic_cast<LocalBackend&>(Backend::Get()).Player();
    host.Give(Reward{RewardType::LootBox, 1, "silver_lootbox"});         // somebody has sent him one
    host.Save();
    auto [free, shelf] = ShopManager::GetItemById("free_box");
    ShopManager::Instance().BuyItem(*free, shelf);
    for (int turn = 0; turn < 2; ++turn) {
        ASSERT_TRUE(Until([] { return bool(Shown()); })) << turn;
        boxes.CheckUnopenedLootboxes();                // who asks meanwhile gets no second page
        Frames(120);
        EXPECT_EQ(last, 0);
        EXPECT_FALSE(Shown()->node->GetAllBelow<RewardItemView>().empty());
        EXPECT_FALSE(ui()->IsContentVisible("TopMenuContent")) << turn;
        PointerEvent touch;
        Shown()->node->GetAllBelow<RewardInfoButton>()[0]->OnPointerClick(touch);
        EXPECT_TRUE(Until([] { return ui()->IsContentVisible(TooltipManager::TOOLTIP_CONTENT_NAME); }));
        TooltipManager::Instance().HideTooltip();
        Shown()->ContentBackNavigation();
        Frames(30);
    }
    EXPECT_TRUE(Until([&] { return last == 1; }));
    EXPECT_FALSE(Shown());
    EXPECT_TRUE(ui()->IsContentVisible("TopMenuContent"));
    EXPECT_FALSE(LootboxesManager::HasUnopenedLootboxes());

    Career().Lootboxes.push_back({.id = "silver_lootbox"});              // another device has opened this one
    boxes.CheckUnopenedLootboxes();
    EXPECT_TRUE(Until([] { return !LootboxesManager::HasUnopenedLootboxes(); }));
    EXPECT_FALSE(Shown());

    // One that came with other things opens once they were seen.
    HostPlayer later = dynamic_cast<LocalBackend&>(Backend::Get()).Player();
    later.Give({RewardType::LootBox, 1, "silver_lootbox"});
    later.Save();
    Career().Lootboxes.push_back({.id = "silver_lootbox"});
    auto& rewards = ResourcePopupManager::Instance();
    rewards.ScheduleResourcePopup({.ResourceList = {{RewardType::HC, 5, ""}}, .ButtonTitle = "Thanks", .forceShow = true});
    rewards.ScheduleResourcePopup(
        {.ResourceList = {{RewardType::HC, 3, ""}, {RewardType::LootBox, 1, "silver_lootbox"}}, .forceShow = true});
    Tap("Thanks");
    Tap("Collect");                                    // words of its own are for one only
    EXPECT_TRUE(Until([] { return bool(Shown()); }));
}

// What comes next may be paid as soon as it is told: an event that is over.
TEST_F(Boxes, NothingElseGreetsBehindThem) {
    ReachHome();
    Frames(60);
    struct News : AnnoyingPopupProviderBase {
        bool CanShowPopup() override { return true; }
        void ShowPopup() override {}
    };
    using enum AnnoyingPopupsManager::Turn;
    auto& greetings = AnnoyingPopupsManager::Instance();
    auto [free, shelf] = ShopManager::GetItemById("free_box");
    ShopManager::Instance().BuyItem(*free, shelf);
    ASSERT_TRUE(Until([] { return LootboxesManager::Instance().IsCollecting(); }));
    const auto usual = AnnoyingPopupsManager::Join<News>(Lootboxes);
    greetings.GreetAgain();
    AnnoyingPopupsManager::Join(Lootboxes, usual);
    AnnoyingPopupsManager::DequeuePopup();
    EXPECT_FALSE(greetings.HasGreeted(Lootboxes));
    ASSERT_TRUE(Until([] { return bool(Shown()); }));
    Frames(120);
    Shown()->ContentBackNavigation();
    EXPECT_TRUE(Until([&] { return greetings.HasGreeted(Lootboxes); }));
}

// All lists of a page share one row, and the player may have swiped the last one to its end.
TEST_F(Boxes, ALongListOpensAtItsFirstReward) {
    ReachHome();
    const std::vector<Reward> many(12, {RewardType::HC, 5, ""});
    auto& rewards = ResourcePopupManager::Instance();
    for (const char* key : {"Thanks", "Splendid"}) rewards.ScheduleResourcePopup({.ResourceList = many, .ButtonTitle = key, .forceShow = true});
    auto list = [] { return Node::FindFirst<RewardRow>()->node->Get<ScrollRect>(); };
    Frames(30);
    list()->SetNormalizedPosition({1, 1});
    EXPECT_NEAR(list()->NormalizedPosition().x, 1, 0.01f);
    Tap("Thanks");
    Frames(120);
    EXPECT_NEAR(list()->NormalizedPosition().x, 0, 0.01f);
    Tap("Splendid");
}

TEST_F(Boxes, NineRewardsWithLongNamesAreSeenAtOnce) {
    ReachHome();
    const Reward silver{RewardType::Consumable, 3, "upgrade.silver.CRJ9"}, gold{RewardType::Consumable, 4, "upgrade.gold.CRJ9"};
    const Reward diamonds{RewardType::HC, 17, ""};
    const std::vector<Reward> many{silver, gold, silver, gold, diamonds, diamonds, diamonds, diamonds, diamonds};
    for (size_t count : {7, 9}) {
        ResourcePopupManager::Instance().ScheduleResourcePopup({.ResourceList = {many.begin(), many.begin() + count}});
        Frames(120);
        auto row = Node::FindFirst<RewardRow>()->node;
        EXPECT_NEAR(row->Find("Cards")->Rectangle()->Size().x, row->Rectangle()->Size().x, 1) << count;
        for (auto& card : row->Find("Cards")->Children()) {
            const auto name = card->Find("Name");
            const Vec2 size = name->Rectangle()->Size();
            EXPECT_GE(size.y + 1, name->Get<Label>()->PreferredHeight(size.x)) << "it would stand on the card's edge";
        }
        Tap("Collect");
    }
}

TEST(BoxPreview, TellsWhatIsCertainAndHowLikelyTheRestIs) {
    using Group = LootboxGroupPreviewData;
    auto group = [](int weight, std::vector<int> values) {
        Group group{.weight = weight, .clientRewardType = RewardType::HC};
        for (int value : values) group.items.push_back({.value = value});
        return group;
    };
    auto lines = [](std::vector<Group> groups) {
        std::string text;
        for (auto& line : LootboxPreviewTooltip::LinesOf({.groups = std::move(groups)})) text += line.amount + line.chance + ' ';
        return text;
    };
    EXPECT_EQ(lines({group(30, {1}), group(70, {1}), group(Group::Guaranteed, {5, 10})}), "31% 70% 5-10 ");
    EXPECT_EQ(lines({group(1, {1}), group(999, {1}), group(Group::Guaranteed, {5, 5})}), "1% 100% 5 ");
    EXPECT_EQ(lines({group(0, {1})}), "1% ");          // of nothing
}
