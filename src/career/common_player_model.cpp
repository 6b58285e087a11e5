#include "career/common_player_model.h"

#include "foundation/jobs/global_timer.h"

namespace game {

bool CurrenciesModel::UpdateCurrencies(const std::vector<CurrencyData>& currencies) {
    bool changed = false;
    for (auto& [type, value] : currencies) changed |= !Knows(type) || m_values[type] != value;
    for (auto& [type, value] : currencies) {
        m_values[type] = value;
        CurrencyChanged(type);
    }
    return changed;
}

void PlayerProgressModel::Update(const PlayerProgress& progress) {
    if (std::exchange(m_level, progress.Level) != progress.Level) LevelChanged();
    if (std::exchange(m_routes, progress.RouteCount) != progress.RouteCount) RoutesCountChanged();
}
void FlightPassProgressModel::Update(const FlightPassProgressData& progress) {
    if (std::exchange(m_xp, progress.Xp) != progress.Xp) FlightPassXpChanged(m_xp);
    if (std::exchange(m_season, progress.SeasonNumber) != progress.SeasonNumber) FlightPassSeasonChanged(m_season);
}

void OfferPacksModel::UpdateOfferPacks(const std::vector<OfferPackCommonData>& packs) {
    m_packs.clear();
    for (auto& pack : packs) {
        if (pack.OfferId.empty()) LogError("Encountered Error: OfferPackData.OfferId is null. Skipping this offer pack.");
        else m_packs[pack.OfferId] = pack;
    }
    OfferPacksUpdated();
}
const OfferPackCommonData* OfferPacksModel::GetOfferPack(const std::string& id) const {
    auto pack = m_packs.find(id);
    return pack == m_packs.end() ? nullptr : &pack->second;
}
std::vector<std::string> OfferPacksModel::GetOfferPacksByPlacement(OfferPlacementType placement, bool includeInactive) const {
    std::vector<std::string> ids;
    const int64_t now = GlobalTimer::Instance().CurrentTimeStamp();
    for (auto& [id, pack] : m_packs)
        if (std::ranges::find(pack.Placements, int(placement)) != pack.Placements.end() &&
            (now < pack.EndTimestamp || (includeInactive && !pack.EndTimestamp)))
            ids.push_back(id);
    return ids;
}

}  // namespace game
