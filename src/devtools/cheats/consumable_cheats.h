/*
 * Gives the player consumables without earning or paying for them. The amounts and choices live in
 * static fields, and a method without parameters takes its own amount from there and hands it to
 * GrantConsumable together with a type or a base id. Time tickets and upgrade cards also need a
 * suffix, the seconds or the airplane, so for them the choice has to be set before the grant.
 * Boxes have their own list and method, because they are opened as well.
 */
#pragma once
#include "career/consumables_manager.h"
#include "devtools/cheatpanel/boxed.h"

namespace game {

// Tickets, tokens, cards and boxes for nothing.
struct ConsumableCheats {
    static constexpr const char *CATEGORY_ID = "Consumable", *SKIP_ACTIVITY_COUPON = "Skip Activity Coupon",
                                *SKIP_FULL_ACTIVITY_COUPON = "Skip Full Activity Coupon", *SKIP_TAXI_COUPON = "Skip Taxi Coupon",
                                *BUY_PLANES_COUPON = "Buy Plane Coupon", *SKILL_TREE_TOKENS = "Skill Tree Tokens",
                                *BUY_UPGRADE_CARDS = "Upgrades cards", *BUY_TIME_SKIP_COUPON = "Time skip Coupon",
                                *REWIND_TOKEN = "REWIND TOKEN", *BOXES = "Boxes";

    // There is one copy of these for the whole program, and a grant does not set them back, so
    // calling it twice gives the same amount twice. All start at 0 except BoxAmount, which starts
    // at 1.
    static inline int SkipSimpleActivityAmount = 0, SkipFullActivityAmount = 0, SkipTaxiAmount = 0, BuyAirplaneAmount = 0,
                      SkillTreeTokenAmount = 0, RewindTokenAmount = 0, BuySkipTimeAmount = 0, BuyUpgradeCardsAmount = 0, BoxAmount = 1;
    static void AddSkipSimpleActivity() { GrantConsumable(ConsumablesType::SKIP_SIMPLE_ACTIVITY, SkipSimpleActivityAmount); }
    static void AddSkipFullActivity() { GrantConsumable(ConsumablesType::SKIP_FULL_ACTIVITY, SkipFullActivityAmount); }
    static void AddSkipTaxi() { GrantConsumable(ConsumablesType::SKIP_TAXI, SkipTaxiAmount); }
    static void AddBuyAirplane() { GrantConsumable(ConsumablesType::BUY_AIRPLANE, BuyAirplaneAmount); }
    static void AddSkillTreeTokens() { GrantConsumable(ConsumablesType::SKILL_TOKEN, SkillTreeTokenAmount); }
    static void AddRewindTokens() { GrantConsumable(ConsumablesType::REWIND_TIME, RewindTokenAmount); }

    static inline std::string TimeAmount = "300";                        // seconds that a ticket takes off a wait
    // The choices are text because TimeAmount is text: it is passed on as the suffix just as it
    // stands.
    static std::vector<Boxed> GetLicenceSkipTimes() { return {"300", "600"}; }
    static void AddTimeSkip() { GrantConsumable("reduce_license_time", BuySkipTimeAmount, TimeAmount); }

    static inline ConsumablesType CardType = ConsumablesType::UPGRADE_CARD_BRONZE;
    static inline std::string Plane = "A320";
    static std::vector<Boxed> GetCardsTypes() {
        return {ConsumablesType::UPGRADE_CARD_BRONZE, ConsumablesType::UPGRADE_CARD_SILVER, ConsumablesType::UPGRADE_CARD_GOLD};
    }
    static std::vector<Boxed> GetAirplaneIds();                          // of the career, then of the charter fleet
    // Three fields work together here: with CardType silver, an amount of 5 and Plane "A320", it
    // asks for 5 silver cards of the A320.
    static void AddUpgradeCards() { GrantConsumable(CardType, BuyUpgradeCardsAmount, Plane); }

    static inline std::string Box = "big_gold_lootbox";
    static std::vector<Boxed> GetBoxes();
    static void AddBoxes();                                              // and opens them

    // The suffix may be left out for types that have no variants, such as taxi coupons.
    static void GrantConsumable(ConsumablesType type, int value, const std::string& idSuffix = "");
    static void GrantConsumable(const std::string& baseId, int value, const std::string& idSuffix);
};

}  // namespace game
