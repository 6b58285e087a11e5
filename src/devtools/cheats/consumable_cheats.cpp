/*
 * Gives the player consumables and boxes through the developer's backend. The panel's values hold
 * what to give and how much, and the buttons send it. Consumables go through one of the
 * GrantConsumable overloads, which find the code, and then through Grant, which checks it, sends
 * it and shows how it went. Boxes are granted as a reward instead and take their own way.
 */
#include "devtools/cheats/consumable_cheats.h"

#include "backend/client/server_playfab.h"
#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/cheats/cheat_api.h"
#include "devtools/cheats/cheat_manager.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/lootboxes/lootboxes_manager.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

CHEATS(ConsumableCheats, "Game") {
    Category({.Id = Self::CATEGORY_ID, .SortOrder = 1});
    // Each of these coupons is a pair in one group: the amount keeps the default order 0, below
    // the 1 of its button.
    Value(MEMBER(SkipSimpleActivityAmount), {.GroupId = Self::SKIP_ACTIVITY_COUPON, .AutoUpdate = true});
    Button(MEMBER(AddSkipSimpleActivity), {.Name = "Add Skip Coupons", .GroupId = Self::SKIP_ACTIVITY_COUPON, .SortOrder = 1});
    Value(MEMBER(SkipFullActivityAmount), {.GroupId = Self::SKIP_FULL_ACTIVITY_COUPON, .AutoUpdate = true});
    Button(MEMBER(AddSkipFullActivity), {.Name = "Add Full Skip Coupons", .GroupId = Self::SKIP_FULL_ACTIVITY_COUPON, .SortOrder = 1});
    Value(MEMBER(SkipTaxiAmount), {.GroupId = Self::SKIP_TAXI_COUPON, .AutoUpdate = true});
    Button(MEMBER(AddSkipTaxi), {.Name = "Add Skip Coupons", .GroupId = Self::SKIP_TAXI_COUPON, .SortOrder = 1});
    Value(MEMBER(BuyAirplaneAmount), {.GroupId = Self::BUY_PLANES_COUPON, .AutoUpdate = true});
    Button(MEMBER(AddBuyAirplane), {.Name = "Add Skip Coupons", .GroupId = Self::BUY_PLANES_COUPON, .SortOrder = 1});
    Value(MEMBER(SkillTreeTokenAmount), {.GroupId = Self::SKILL_TREE_TOKENS, .AutoUpdate = true});
    Button(MEMBER(AddSkillTreeTokens), {.Name = "Add Skill Tree Tokens", .GroupId = Self::SKILL_TREE_TOKENS, .SortOrder = 1});
    Value(MEMBER(RewindTokenAmount), {.GroupId = Self::REWIND_TOKEN, .AutoUpdate = true});
    Button(MEMBER(AddRewindTokens), {.Name = "Add Rewind Tokens", .GroupId = Self::REWIND_TOKEN, .SortOrder = 1});

    Value(MEMBER(BuySkipTimeAmount), {.Name = "Cards amount", .GroupId = Self::BUY_TIME_SKIP_COUPON});
    Value(MEMBER(TimeAmount),
        {.Name = "Time", .GroupId = Self::BUY_TIME_SKIP_COUPON, .SortOrder = 1, .GetValuesFunctionName = "GetLicenceSkipTimes"});
    Button(MEMBER(AddTimeSkip), {.Name = "Time skip Coupon", .GroupId = Self::BUY_TIME_SKIP_COUPON, .SortOrder = 2});
    // Makes no entry of its own. It is listed so that GetValuesFunctionName above can find it by
    // that string, and the same holds for the other Function lines.
    Function(MEMBER(GetLicenceSkipTimes));

    Value(MEMBER(CardType),
        {.Name = "Card type", .GroupId = Self::BUY_UPGRADE_CARDS, .SortOrder = 1, .GetValuesFunctionName = "GetCardsTypes"});
    Value(
        MEMBER(Plane), {.Name = "Plane ID", .GroupId = Self::BUY_UPGRADE_CARDS, .SortOrder = 2, .GetValuesFunctionName = "GetAirplaneIds"});
    Value(MEMBER(BuyUpgradeCardsAmount), {.Name = "Cards amount", .GroupId = Self::BUY_UPGRADE_CARDS, .SortOrder = 3});
    Button(MEMBER(AddUpgradeCards), {.Name = "Upgrades cards", .GroupId = Self::BUY_UPGRADE_CARDS, .SortOrder = 4});
    Function(MEMBER(GetCardsTypes));
    Function(MEMBER(GetAirplaneIds));

    Value(MEMBER(Box), {.GroupId = Self::BOXES, .GetValuesFunctionName = "GetBoxes"});
    Value(MEMBER(BoxAmount), {.Name = "Amount", .GroupId = Self::BOXES, .SortOrder = 1});
    Button(MEMBER(AddBoxes), {.Name = "Open Boxes", .GroupId = Self::BOXES, .SortOrder = 2, .CloseAfterApply = true});
    Function(MEMBER(GetBoxes));
}

std::vector<Boxed> ConsumableCheats::GetAirplaneIds() {
    std::vector<Boxed> ids;
    // Without loaded datasets only the charter airplanes are offered. An id that occurs in both
    // sources is listed twice.
    if (auto tables = Datasets::current()) for (auto& airplane : tables->airplanesData) ids.push_back(airplane->AirplaneID);
    for (auto& airplane : CharterFleetManager::Instance().GetAllAirplanes()) ids.push_back(airplane->AirplaneID);
    return ids;
}

// ---- From the server --------------------------------------------------------------------------------------------------------------------
static void Grant(const std::string& code, int amount, const std::string& name) {
    auto server = ServerPlayFab::current();
    auto ui = ApplicationContext::current()->ui();
    // Serves both the refusal below and errors from the backend. Its own code parameter is the
    // error's and hides the consumable's.
    const auto failed = [ui, name](const std::string& why, const std::string& code) {
        CheatManager::ShowError("GrantConsumable", Format("{0} with code {1} for type {2}", why, code, name));
        ui->HideFullScreenActivityIndicator();
    };
    // An unknown code is refused here and never reaches the backend. A missing server gives the
    // same message.
    if (!server || code.empty() || !ConsumablesManager::GetConsumableById(code)) return failed("there is no such consumable", "None");

    // Shown only after the checks. Both callbacks must hide it again, or it would stay over the
    // screen.
    ui->ShowFullScreenActivityIndicator();
    CheatAPI(*server).GrantConsumables(code, amount,
        {nullptr,
            [=] {
                ui->HideFullScreenActivityIndicator();
                CheatManager::ShowInfo("GrantConsumable",
                    Format("Consumable with type {0} and amount {1} is successfully added to your inventory", name, amount));
            }},
        {nullptr, [=](const BackendError& error) { failed(error.message, error.CodeName()); }});
}
void ConsumableCheats::GrantConsumable(ConsumablesType type, int value, const std::string& idSuffix) {
    if (!ConsumablesManager::IsActive()) return;
    const auto model = ConsumablesManager::GetConsumable(type, idSuffix);
    // Without a model the code is empty, which Grant turns into an error message. An inactive
    // manager, though, ends the call above without any message.
    Grant(model ? model->Code : "", value, Name(type));
}
void ConsumableCheats::GrantConsumable(const std::string& baseId, int value, const std::string& idSuffix) {
    // The id is put together with a dot: base "cards" and suffix "7" give "cards.7". Grant then
    // looks up whether it exists.
    if (ConsumablesManager::IsActive()) Grant(baseId + "." + idSuffix, value, baseId);
}

// ---- Boxes ------------------------------------------------------------------------------------------------------------------------------
std::vector<Boxed> ConsumableCheats::GetBoxes() {
    // The boxes are read anew from the resource at each call, and only their ids are kept for the
    // choice.
    std::vector<LootboxPreviewData> boxes;
    Resources::Read("backend/LootBoxes", boxes);
    std::vector<Boxed> ids;
    for (auto& box : boxes) ids.push_back(box.id);
    return ids;
}
void ConsumableCheats::AddBoxes() {
    auto server = ServerPlayFab::current();
    if (!server) return;
    // Braces refuse a narrowing conversion, hence the explicit float. On success there is no
    // message: the lootbox manager is told to look for unopened boxes, so that the new ones are
    // noticed.
    CheatAPI(*server).GrantReward({RewardType::LootBox, float(BoxAmount), Box},
        {nullptr, [] { LootboxesManager::Instance().CheckUnopenedLootboxes(); }},
        {nullptr, [](const BackendError& error) { CheatManager::ShowError("AddBoxes", error.message); }});
}

}  // namespace game
