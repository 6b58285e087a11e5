/*
 * Gives a player the rewards of a table one by one and checks that each can be displayed and that
 * he then owns more of it. An entry joins the reward to a function that counts it and to the
 * increase to expect. The gift is made at the backend through Change, while most counts are read
 * from the client. Rewards that can't be given have to be refused.
 */
#include "../backend/client_test.h"
#include "backend/requests/vault.h"
#include "career/player_data.h"
#include "features/economy/resource_views.h"
#include "features/events/event_cards_manager.h"
#include "features/skins/skins_manager.h"
#include "features/vault/vault_manager.h"

namespace {

// Each thing that the server can give: how much of it the player has.
struct AllRewards : ClientTest {
    struct Kind {
        Reward reward;
        std::function<int(const PlayerData&)> owned;
        int more = 1;                                  // than before
    };
    // The cast needs both enums to use the same numbers for the currencies.
    static Kind Money(CurrencyType currency, int amount) {
        return {{RewardType(int(currency)), float(amount)}, [=](const PlayerData& player) { return player.Balance(currency); }, amount};
    }
    // An answer of true or false counts as 1 or 0, so the default increase of 1 means that he
    // hadn't it before: 86400 of premium account raise HasPacc from 0 to 1. One airplane is given
    // as A3_L0 but looked up as E140.
    const std::vector<Kind> kinds{Money(SC, 300), Money(HC, 7), Money(PP, 20),
        {{RewardType::Xp, 60}, [](auto& player) { return player.commonPlayerModel.FlightPassProgress.Xp(); }, 60},
        {{RewardType::AirplanePremium, 1.25f, "S340"},
            [](auto& player) {
                auto* saab = player.GetAircraftStatisticFromID("S340");
                return saab && saab->IsPremium;
            }},
        {{RewardType::AirplaneSkin, 1, "S340.Sunrise"}, [](auto&) { return SkinsManager::HasSkin("S340.Sunrise"); }},
        {{RewardType::GetAirplane, 1, "A3_L0"}, [](auto& player) { return player.IsAirplaneAvailable("E140"); }},
        {{RewardType::GetAirplaneCharterFleet, 1, "S340B"},
            [this](auto&) { return int(backend->Player().CharterFleetAirplanes->contains("S340B")); }},
        {{RewardType::LootBox, 2, "silver_lootbox"}, [](auto& player) { return int(player.Lootboxes.size()); }, 2},
        {{RewardType::AirplaneCard, 2, "e:island_hopper.S340"},
            [](auto&) { return EventCardsManager::GetCardCountForPlaneInEvent("S340", "island_hopper"); }, 2},
        {{RewardType::Toolbox, 3, "toolbox.25%.e:island_hopper"},
            [](auto&) {
                // There may be no box for the event before the first gift; that counts as 0.
                auto box = EventCardsManager::GetToolboxForEvent("island_hopper");
                return box ? box->Amount : 0;
            },
            3},
        {{RewardType::PremiumAccount, 86400, "premium_account"}, [](auto& player) { return player.HasPacc(); }},
        {{RewardType::Consumable, 3, "upgrade.gold.S340"}, [](auto& player) { return player.ConsumableCount("upgrade.gold.S340"); }, 3},
        {{RewardType::Consumable, 2, "skill_token"}, [](auto& player) { return player.ConsumableCount("skill_token"); }, 2}};
};

TEST_F(AllRewards, AreSeenAndThereAfterTheNextStart) {
    for (auto& [reward, owned, more] : kinds) {
        SCOPED_TRACE(Name(reward.clientRewardType) + ' ' + reward.itemId);
        const auto view = ResourceViewManager::GetRewardViewData(reward);
        ASSERT_TRUE(view);
        EXPECT_FALSE(view->Name.empty() || view->VisibleRewardAmount.empty() || (view->Icon.empty() && view->Picture.empty()));
        // Counted anew for each entry, as the gifts pile up on one player.
        const int before = owned(Shown());
        Change([&](HostPlayer& player) { player.Give(reward); });
        EXPECT_EQ(owned(Shown()), before + more);
    }
}
TEST_F(AllRewards, ThatNobodyCanUseAreRefused) {
    // Not saved here, as each gift is expected to throw. A usable type isn't enough: GetAirplane
    // is refused too when its item is unknown.
    auto player = backend->Player();
    for (const Reward& reward : {Reward{RewardType::None, 1}, {RewardType::AP, 1}, {RewardType::Time, 60}, {RewardType(77), 1},
             {RewardType::Vault, 1}, {RewardType::GetAirplane, 1, "nothing"}})
        EXPECT_THROW(player.Give(reward), Refusal) << int(reward.clientRewardType);
}

}  // namespace
