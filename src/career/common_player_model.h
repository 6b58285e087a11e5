#pragma once
#include "backend/envelope.h"

namespace game {

ENUM(OfferPlacementType, None, Startup, Tutorial, LevelUp, Contract, License, Exam, Map, RankUp, EnterLiveOps, EndLiveOpsTask, Shop)

// What the server has said last of the player. Views and features hear of changes here; what is shown at once, before the server has
// confirmed it, is in PlayerData and its wallet.

class CurrenciesModel : public Object {
public:
    Event<CurrencyType> CurrencyChanged;              // was told anew
    int GetCurrencyValue(CurrencyType type) const { auto known = m_values.find(type); return known == m_values.end() ? 0 : known->second; }
    bool HasEnoughCurrency(int price, CurrencyType type) const { return GetCurrencyValue(type) >= price; }
    bool Knows(CurrencyType type) const { return m_values.contains(type); }
    bool UpdateCurrencies(const std::vector<CurrencyData>& currencies);  // true when any differs from before
private:
    std::map<CurrencyType, int> m_values;
};

class PlayerProgressModel : public Object {
public:
    Event<> LevelChanged, RoutesCountChanged;
    int Level() const { return m_level; }
    int RoutesCount() const { return m_routes; }
    void Update(const PlayerProgress& progress);
private:
    int m_level = 0, m_routes = 0;
};

class FlightPassProgressModel : public Object {
public:
    Event<int> FlightPassXpChanged, FlightPassSeasonChanged;             // the new value
    int Xp() const { return m_xp; }
    int SeasonNumber() const { return m_season; }
    void Update(const FlightPassProgressData& progress);
private:
    int m_xp = 0, m_season = 0;
};

class MissionsProgressModel : public Object {
public:
    Event<> CompletedMissionsChanged;                 // was told anew
    const std::vector<int>& CompletedMissionsIds() const { return m_completed; }
    void Update(const MissionsProgress& progress) { m_completed = progress.CompletedMissionsIds, CompletedMissionsChanged(); }
private:
    std::vector<int> m_completed;
};

class OfferPacksModel : public Object {
public:
    Event<> OfferPacksUpdated;
    const OrderedMap<std::string, OfferPackCommonData>& AvailableOfferPacks() const { return m_packs; }
    void UpdateOfferPacks(const std::vector<OfferPackCommonData>& packs);
    bool HasOfferPacks() const { return !m_packs.empty(); }
    const OfferPackCommonData* GetOfferPack(const std::string& id) const;            // null: not for this player now
    bool CanTriggerOfferPack(const std::string& id) const { auto* pack = GetOfferPack(id); return pack && pack->DisplayLimitLeft > 0; }
    int64_t GetOfferPackEndTimestamp(const std::string& id) const { auto* pack = GetOfferPack(id); return pack ? pack->EndTimestamp : 0; }
    std::string GetFirstOfferPackId() const { return m_packs.empty() ? "" : m_packs.begin()->first; }
    int64_t GetFirstOfferPackEndTime() const { return GetOfferPackEndTimestamp(GetFirstOfferPackId()); }
    // Those whose time runs; with inactive ones also those that have no end.
    std::vector<std::string> GetOfferPacksByPlacement(OfferPlacementType placement, bool includeInactive) const;
private:
    OrderedMap<std::string, OfferPackCommonData> m_packs;
};

struct CommonPlayerModel {
    CurrenciesModel Currencies;
    PlayerProgressModel PlayerProgress;
    FlightPassProgressModel FlightPassProgress;
    MissionsProgressModel MissionsProgress;
    OfferPacksModel OfferPacks;
};

}  // namespace game
