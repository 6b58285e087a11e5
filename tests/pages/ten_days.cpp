#include "career/player_data.h"
#include "stranger.h"
#include "backend/client/server_api.h"
#include "backend/host/function.h"
#include "backend/requests/vault.h"
#include "features/economy/shop_manager.h"
#include "features/quests/mission_manager.h"
#include "features/skills/skill_tree_manager.h"
#include "features/skins/skin_views.h"
#include "features/upgrades/airplane_upgrades_manager.h"
#include "features/upgrades/upgrade_views.h"
#include "features/vault/vault_manager.h"
#include "pages/hub/home_keys.h"
#include "pages/skills/skill_tree_content.h"
using namespace game;

// Ten evenings of somebody who flies, and touches whatever else there is.
struct TenDays : Stranger {
    static LocalBackend& Host() { return dynamic_cast<LocalBackend&>(Backend::Get()); }
    static void Change(const std::function<void(HostPlayer&)>& change) {
        HostPlayer player = Host().Player();
        change(player);
        player.Save();
    }
    bool Answered() { return Until([] { return !ServerPlayFab::current()->HasPendingRequests(); }); }

    // What he flies is told to the server only: other tests fly.
    void Fly(int flights) {
        Change([=](HostPlayer& player) {
            for (int i = 0; i < flights; ++i) {
                HostHooks::flown(player, {.Type = RW_FlightActivityType::FLIGHT_COMPLETE, .Seconds = 600, .Perfect = true});
                HostHooks::contractCollected(player, {.IsADView = true});
                HostHooks::licenseBegun(player, {});
            }
        });
        CareerEvents::ProgressMade();
        EXPECT_TRUE(Answered());
    }
    // The page behind it may say "Collect all".
    static Ref<Selectable> InPopup(const std::string& words) {
        for (auto& key : Node::FindAll<Selectable>()) {
            const auto page = key->node->GetAbove<UIContent>();
            if (!CanTap(*key) || !page || page->category() != UIContent::Category::POPUP) continue;
            const auto labels = key->node->GetAllBelow<Label>(Node::ActiveOnly);
            if (std::ranges::any_of(labels, [&](auto& label) { return label->Text() == words; })) return key;
        }
        return {};
    }
    // Whatever has come is collected and read.
    void Look() {
        for (int rest = 0, taps = 0; rest < 90 && taps < 20; ++rest) {
            Frames(1);
            for (auto* words : {"Collect", "Continue", "Got it"}) {
                auto key = InPopup(words);
                if (!key) continue;
                Frames(60);
                Touch(*key->node);
                rest = 0, ++taps;
                break;
            }
        }
    }
    void Home() {
        for (int i = 0; i < 5 && !ui()->IsContentVisible("HomeContent"); ++i) Back();
        ASSERT_TRUE(ui()->IsContentVisible("HomeContent"));
    }
    void NextDay() {
        ASSERT_TRUE(Answered());
        Host().SkipTime(86400);
        ApplicationContext::current()->Restart();
        ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
        Look();
    }
    template<class T> void Touch(const char* part = "") {
        ASSERT_TRUE(Until([] { return bool(Node::FindFirst<T>()); }));
        Frames(60);
        auto& node = *Node::FindFirst<T>()->node;
        Stranger::Touch(*part ? *node.Find(part) : node);
    }
    using Stranger::Touch;
    void TouchPrice(bool isIt(Node& card)) {          // the first of them that has one
        Frames(60);
        for (auto& key : Node::FindAll<Selectable>())
            if (key->node->Active() && key->node->name == "Price" && isIt(*key->node->Parent())) return Touch(*key->node);
        FAIL() << "none has a price";
    }
};

TEST_F(TenDays, AllThatIsGivenIsReceivedSeenAndUsed) {
    ReachHome();
    Change([](HostPlayer& player) {
        player.Give(CurrencyType::HC, 200);
        player.Give(Reward{RewardType::Consumable, 10, "upgrade.bronze.S340"});
        player.Give(Reward{RewardType::Consumable, 1, "skill_token"});
        (*player.Statistics)["Route"] = 1;
    });
    constexpr int first = 1'704'067'200, season = 28 * 86400;            // seconds, as in FlightPass.json
    Host().SkipTime(season - (Host().Now() - first) % season);           // one has just begun, and outlasts these days, as its vault does
    NextDay();

    Picture("home");
    Tap("Open");                                       // a box
    ASSERT_TRUE(Until([] { return bool(Find("Collect")); }));
    Frames(120);
    Picture("box");
    Tap("Collect");
    EXPECT_FALSE(ShopManager::FreeBox().first);
    Look();

    Tap("Skills");                                     // learnt over night
    ASSERT_TRUE(Until([] { return bool(Node::FindFirst<SkillItemView>()); }));
    Frames(60);
    Touch(*Node::FindAll<SkillItemView>().back()->node->Find("Key"));    // the lowest are open from the start
    Tap("Learn");
    Frames(5);
    ASSERT_TRUE(Answered());
    ASSERT_EQ(Career().Skills.size(), 1u);
    Picture("learning");
    Home();

    Tap("Shop");                                       // a cabin, of which there is one
    Tap("VIP cabins");
    TouchPrice([](Node& card) { return card.name == "vip_s340"; });
    AgreeToPrice();
    Frames(120);
    Picture("a cabin");
    Look();
    auto saab = [] { return Career().GetAircraftStatisticFromID("S340"); };
    ASSERT_TRUE(saab());
    EXPECT_TRUE(saab()->IsPremium);
    EXPECT_FALSE(ShopManager::IsPurchasable(*ShopManager::GetItemById("vip_s340").first));
    Home();

    Tap("Hangar");                                     // a better airplane, with a paint of its own
    Tap("Saab 340");
    Tap("Upgrades");
    Touch<AirplaneUpgradesLayoutView>("Upgrade");
    Frames(5);
    ASSERT_TRUE(Answered());
    EXPECT_EQ(AirplaneUpgradesManager::Instance().GetCurrentLevel("S340"), 1);
    Frames(30);
    Picture("upgraded");
    Look();
    Tap("Paint");
    TouchPrice([](Node& card) { return bool(card.Get<SkinPreviewItem>()); });
    AgreeToPrice();
    Look();
    ASSERT_TRUE(Answered());
    EXPECT_EQ(saab()->AvailableSkins.size(), 1u);
    EXPECT_TRUE(Until([&] { return Career().GetCurrentSkinForAirplane("S340") == saab()->AvailableSkins.at(0); }, 600))
        << "it is worn at once";
    Frames(60);
    Picture("painted");
    Home();

    for (int day = 2; day <= 9; ++day) {
        NextDay();
        Fly(6);
        Look();
    }
    EXPECT_EQ(SkillTreeManager::GetSkillsUnlocked(), 1);
    EXPECT_TRUE(saab()->IsPremium);
    EXPECT_EQ(saab()->AvailableSkins.size(), 1u);

    NextDay();
    Change([](HostPlayer& player) {
        auto& vaults = *player.Record<std::vector<VaultStateData>>("Vaults", DocumentBase::Own);
        vaults.back().Points = 1'000'000;              // as full as it gets
    });
    VaultManager::Instance().TryRefreshStates();
    Fly(50);
    EXPECT_EQ(MissionManager::Instance().GetAllActiveMissionsCount(), 0) << "those of the day, the week and the month";
    Frames(40);
    Picture("quests done");
    Look();
    Picture("the tenth day");

    const int money = Career().Balance(CurrencyType::SC);
    Touch<PilotVaultTile>();
    Frames(60);
    Picture("the vault is full");
    Tap("% of the vault");                             // the free part of it comes first
    ASSERT_TRUE(Until([] { return bool(Find("Everything")); }));         // is he sure?
    Frames(40);
    Touch(*Find("Everything")->node->Parent()->GetBelow<Selectable>()->node);
    Frames(5);
    ASSERT_TRUE(Answered());
    Look();
    EXPECT_GT(Career().Balance(CurrencyType::SC), money);
    Picture("home again");
    Home();

    Tap("Routes");                                     // what the season has brought for all these flights
    Tap("Pass");
    Frames(60);
    Picture("the season");
    auto collect = [&] {
        Tap("Collect all");
        Frames(5);
        ASSERT_TRUE(Answered());
        Frames(120);
        Picture("what it brought");
        Look();
        Frames(60);
    };
    collect();
    if (Find("Collect all")) collect();                // a premium day was among it, and has opened more
    EXPECT_TRUE(Until([] { return !Find("Collect all"); }, 600));
}
