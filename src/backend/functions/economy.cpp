#include "backend/host/function.h"
#include "backend/requests.h"
#include "backend/rules.h"

// Money into money, things to use up, advertisements that pay, and the skill tree.
namespace game {

// ---- Money -------------------------------------------------------------------------------------------------------------------------------
static CurrencyType CurrencyOf(const HostPlayer& player, const std::string& code) {
    for (int i = 0; i < 4; ++i) if (code == CurrencyCodes[i]) return CurrencyType(i);
    player.Refuse("there is no currency " + code);
}
SERVE("Currency.Exchange")(HostPlayer& player, const ExchangeRequest& in) {
    if (in.Amount < 1) player.Refuse("nothing to exchange");
    for (auto& rate : player.titles.CurrencyExchangeRates) {
        if (rate->CurrencyCodeFrom != in.CurrencyCodeFrom || rate->CurrencyCodeTo != in.CurrencyCodeTo) continue;
        player.Charge(CurrencyOf(player, in.CurrencyCodeFrom), Rules::PriceOfExchange(*rate, in.Amount));
        player.Give(CurrencyOf(player, in.CurrencyCodeTo), in.Amount);
        return Success();
    }
    player.Refuse("these are not exchanged");
};
SERVE("Currency.Buy.PilotPointsPack")(HostPlayer& player, const PackRequest& in) {
    for (auto& pack : player.titles.CurrencyPilotPointsPacks) {
        if (pack->PackId != in.PackId) continue;
        player.Charge(CurrencyType::HC, pack->HardCurrencyPrice);
        player.Give(CurrencyType::PP, pack->PilotPointsAmount);
        return Success();
    }
    player.Refuse("there is no such pack");
};

// ---- The shop ----------------------------------------------------------------------------------------------------------------------------
SERVE("Shop.BuyItem")(HostPlayer& player, const ShopRequest& in) {
    const ShopItemData* item = nullptr;
    for (auto& category : player.titles.OrderedShopCategories)
        if (category->CategoryId == in.CategoryId) item = FindIn(category->ShopItems, &ShopItemData::Id, in.Id);
    if (!item) player.Refuse("there is no " + in.Id + " in " + in.CategoryId);
    auto* bought = FindIn(*player.ShopPurchasedItems, &ShopPurchaseData::ItemId, in.Id);
    if (item->HasCooldown(bought, player.now)) player.Refuse("it is not back yet");
    if (!item->GetPurchasesLeft(bought)) player.Refuse("there are none left");
    const PurchaseData& cost = item->GetCurrentCost(player.now);
    switch (cost.PaymentType) {
    case PurchaseType::HC: player.Charge(CurrencyType::HC, cost.Price); break;
    case PurchaseType::SC: player.Charge(CurrencyType::SC, cost.Price); break;
    case PurchaseType::Free: break;
    case PurchaseType::Ad:
        if (!in.AdShown || !player.SeeAd(cost.ProductId)) player.Refuse("an advertisement is its price");
        break;
    default: player.Refuse("it can't be bought here");
    }
    const std::vector rewards{item->GetCurrentReward(player.now)};
    player.Give(rewards[0]);
    if (!bought) bought = &player.ShopPurchasedItems->emplace_back(ShopPurchaseData{in.Id});
    bought->LastPurchaseTimestamp = player.now;
    ++bought->PurchaseCount;
    return rewards;
};

// ---- Things to use up --------------------------------------------------------------------------------------------------------------------
SERVE("Consumables.Use")(HostPlayer& player, const ConsumableRequest& in) {
    auto* owned = FindIn(*player.Consumables, &UserConsumableData::Code, in.Code);
    if (!owned || in.Count < 1 || owned->Count < in.Count) return Success{false};
    owned->Count -= in.Count;
    return Success();
};
SERVE("Consumables.Buy")(HostPlayer& player, const ConsumableRequest& in) {
    if (in.Count < 1 || in.Count > 10'000) player.Refuse("nothing to buy");
    for (auto& kind : player.titles.ConsumableConfigs) {
        const bool upgrade = in.Code.starts_with(kind->code + ".") && kind->code.starts_with("upgrade.") &&
            player.titles.GetAirplane(in.Code.substr(kind->code.size() + 1));        // cards of one airplane: "upgrade.bronze.S340"
        if (kind->code != in.Code && !upgrade) continue;
        player.Charge(CurrencyType::HC, kind->priceHC * in.Count);
        if (!in.UseImmediately) player.Give(Reward{RewardType::Consumable, float(in.Count), in.Code});
        return Success();
    }
    player.Refuse("there is no " + in.Code);
};
SERVE("Consumables.GrantManually")(HostPlayer& player, const ConsumableRequest& in) {
    if (!App::Development()) player.Refuse("for developers only");
    player.Give(Reward{RewardType::Consumable, float(std::clamp(in.Count, 0, 10'000)), in.Code});
    return Success();
};

// ---- Advertisements ------------------------------------------------------------------------------------------------------------------------
SERVE("GetAdPlacements")(HostPlayer& player, const NoParameters&) {
    auto placements = player.titles.adPlacements;
    for (auto& placement : placements) if (placement.IsEnabled) placement = player.Placement(placement.PlacementID);
    return placements;
};
SERVE("ClaimAdReward")(HostPlayer& player, const PlacementRequest& in) {
    const auto placement = player.Placement(in.PlacementID);
    if (!placement.RewardValue) player.Refuse(in.PlacementID + " pays nothing by itself");
    AdRewardData answer;
    if (placement.NextAdTsSec <= player.now) {
        player.SeeAd(in.PlacementID);
        answer.Rewards = {{placement.RewardType, *placement.RewardValue, ""}};
        player.Give(answer.Rewards[0]);
    }
    const auto now = player.Placement(in.PlacementID);
    answer.NextAdTsSec = now.NextAdTsSec;
    answer.DailyLimitLeft = now.DailyLimitLeft;
    return answer;
};

// ---- The skill tree --------------------------------------------------------------------------------------------------------------------------
SERVE("SkillTree.GetSkills")(HostPlayer& player, const NoParameters&) { return player.titles.skillTree; };

static const SkillTreeSkillData& Skill(const HostPlayer& player, const std::string& id) {
    auto* skill = FindIn(player.titles.skillTree.Skills, &SkillTreeSkillData::SkillId, id);
    if (!skill) player.Refuse("there is no skill " + id);
    return *skill;
}
static const SkillTreeProgressionData& Tier(const HostPlayer& player, const SkillTreeSkillData& skill) {
    static const SkillTreeProgressionData open;
    for (auto& tier : player.titles.skillTree.Progression) if (tier.SkillCategory == skill.SkillCategory && tier.Tier == skill.Tier) return tier;
    return open;
}
static int Finished(const HostPlayer& player, const SkillTreeSkillPlayerData& skill) {              // levels
    return skill.Level + 1 - (skill.EndResearchTimestamp.value_or(0) > player.now);
}
SERVE("SkillTree.StartSkillResearch")(HostPlayer& player, const ResearchRequest& in) {
    const SkillTreeSkillData& skill = Skill(player, in.SkillId);
    int finished = 0;                                 // of the category
    for (auto& learned : *player.Skills) {
        if (learned.SkillId == in.SkillId && learned.Level >= in.Level) return Success();            // it was begun
        if (learned.EndResearchTimestamp.value_or(0) > player.now) player.Refuse("one skill at a time");
        if (Skill(player, learned.SkillId).SkillCategory == skill.SkillCategory) finished += Finished(player, learned);
    }
    auto* mine = FindIn(*player.Skills, &SkillTreeSkillPlayerData::SkillId, in.SkillId);
    auto* level = FindIn(skill.Levels, &SkillLevelData::Level, in.Level);
    if (!level || in.Level != (mine ? Finished(player, *mine) : 0)) player.Refuse("levels come one after the other");
    if (finished < Tier(player, skill).SkillsRequired) player.Refuse("other skills come first");
    for (auto& cost : level->Cost) {
        if (cost.clientRewardType == RewardType::Consumable) player.TakeConsumable(cost.itemId, RoundToInt(cost.value));
        else if (int(cost.clientRewardType) >= 0 && int(cost.clientRewardType) < 4) player.Charge(CurrencyType(int(cost.clientRewardType)), RoundToInt(cost.value));
    }
    if (!mine) mine = &player.Skills->emplace_back();
    *mine = {in.SkillId, skill.SkillType, player.now, player.now + level->UnlockTime, in.Level};
    return Success();
};
SERVE("SkillTree.SkipSkillResearch")(HostPlayer& player, const ResearchRequest& in) {
    auto* mine = FindIn(*player.Skills, &SkillTreeSkillPlayerData::SkillId, in.SkillId);
    if (!mine) player.Refuse("nobody is learning this");
    const int left = int(mine->EndResearchTimestamp.value_or(0) - player.now);
    if (left <= 0) return Success();
    player.Charge(CurrencyType::HC, Rules::Ceil(Tier(player, Skill(player, in.SkillId)).SkipResearchCostPerSecond * float(left)));
    mine->EndResearchTimestamp = player.now;
    return Success();
};

}  // namespace game
