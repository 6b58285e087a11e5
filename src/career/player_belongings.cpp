#include "career/player_belongings.h"

#include "app/static_conf.h"

namespace game {

using Key = StaticConf::PlayFabKey;

const std::vector<std::string> PlayerBelongings::RefreshablePlayerDataKeys{
    Key::CharterFleetAirplanes, Key::UserContractSituationKey, Key::ConsumablesKey, "EventCards", Key::LootboxesKey, Key::UserPatentsKey,
    "ShopPurchasedItems", Key::PremiumAccount, Key::TableNameStatsAircrafts};

int PlayerBelongings::ConsumableCount(const std::string& code) const {
    auto owned = std::ranges::find(Consumables, code, &UserConsumableData::Code);
    return owned == Consumables.end() ? 0 : owned->Count;
}

}  // namespace game
