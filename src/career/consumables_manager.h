#pragma once
#include "engine/engine.h"

namespace game {

struct ConsumableModelData;
struct UserConsumableData;

ENUM(ConsumablesType, SKIP_SIMPLE_ACTIVITY, SKIP_TAXI, REDUCE_LICENSE_TIME, BUY_AIRPLANE, SKILL_TOKEN, UPGRADE_CARD_BRONZE,
    UPGRADE_CARD_SILVER, UPGRADE_CARD_GOLD, REWIND_TIME, SKIP_FULL_ACTIVITY)

// One kind of ticket, token or card: a row of content/Consumables.json.
struct ConsumableData {
    ConsumablesType type{};
    std::string id;                                   // as the server calls it
    std::string key, cardKey;                         // its texts begin so; the name of a card, with its airplane
    std::string icon, picture;                        // for words; larger
    std::string bar = "bar";                          // the look of one that shows how many he has of those he needs
    bool isRare = false;                              // its card has an amber edge
    FIELDS(type, id, key, cardKey, icon, picture, bar, isRare)
};

// One of them, and how many the player has.
struct ConsumableModel {
    ConsumableData Data;
    std::string Code;                                 // the id, for cards with their airplane: "upgrade.gold.A320"
    int Amount = 0;

    std::string Title() const;
    std::string Description() const;
    bool IsCard() const;                              // for upgrades of one airplane
    std::string AirplaneId() const;                   // of a card; empty: it is for any
    int TimeReduce() const;                           // seconds that one takes off a wait
};

// Things that are used up one by one. The counts are the player's, from the server.
//     ConsumablesManager::UseConsumable(ConsumablesType::SKIP_TAXI, {this, &TaxiView::Skip}, {this, &TaxiView::Resume});
// One of the two callbacks comes, once; the new counts are there by then.
struct ConsumablesManager {
    static inline Event<> RefreshConsumables;         // the counts have changed
    static bool IsActive();                           // the player has learnt the game, and may use them

    // The one that is offered: of time tickets the longest that he has. Cards are asked for with their airplane. None: there is no such
    // thing.
    static std::optional<ConsumableModel> GetConsumable(ConsumablesType type, const std::string& airplaneId = {});
    static std::optional<ConsumableModel> GetConsumableById(const std::string& code);            // unknown ones are logged
    static bool IsConsumableAvailable(ConsumablesType type);
    static int Amount(ConsumablesType type);
    static const ConsumableModelData* GetModelData(ConsumablesType type);                        // its price; null for what is not sold

    static void UseConsumable(ConsumablesType type, Callback<> success, Callback<> failure = {}) {
        UseConsumables(type, 1, success, failure);
    }
    static void UseConsumables(ConsumablesType type, int amount, Callback<> success, Callback<> failure = {});
    // For hard currency.
    static void BuyConsumable(ConsumablesType type, bool useImmediately, Callback<> success, Callback<> failure = {}) {
        BuyConsumables(type, 1, useImmediately, success, failure);
    }
    static void BuyConsumables(ConsumablesType type, int amount, bool useImmediately, Callback<> success, Callback<> failure = {});
    // Another call has used them up on the server: he no longer sees them, either.
    static void Take(const std::vector<UserConsumableData>& used);
};

}  // namespace game
