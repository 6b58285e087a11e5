#pragma once
#include "backend/career_state.h"
#include "backend/host/titles.h"
#include "model/reward.h"

namespace game {

class Store;

// What a server function throws when it can't do what was asked: nothing of it has happened then.
struct Refusal : std::runtime_error { using runtime_error::runtime_error; };         // the game tells its player, or does nothing
struct OutOfStep : std::runtime_error { using runtime_error::runtime_error; };       // the game has to load everything anew

class HostPlayer;

// One document of a player. It is read when it is first looked at, and written at the end of the call when it has changed.
class DocumentBase {
public:
    DocumentBase(HostPlayer& player, std::string_view key, bool readOnly);
    virtual ~DocumentBase() = default;
    const std::string key;
    const bool readOnly;                              // the game gets it, by this key; else it is the host's own
protected:
    friend class HostPlayer;
    std::optional<std::string> Load() const;          // none: never written
    virtual std::optional<std::string> Changed() const = 0;              // its new text, if it has changed
    HostPlayer& m_player;
};
template<class T> class Document : public DocumentBase {
public:
    using DocumentBase::DocumentBase;
    T& operator*() { return Get(); }
    T* operator->() { return &Get(); }
    Document& operator=(T value) { Get() = std::move(value); m_force = true; return *this; }
    bool Exists() { Get(); return m_text.has_value(); }

private:
    T& Get() {
        if (!m_value) {
            m_text = Load();
            m_value.emplace(m_text ? ParseJson<T>(*m_text) : T{});
        }
        return *m_value;
    }
    std::optional<std::string> Changed() const override {
        if (!m_value) return {};
        std::string now = ToJson(*m_value);
        if (m_text ? now == *m_text : !m_force && now == ToJson(T{})) return {};
        return now;
    }
    std::optional<T> m_value;
    std::optional<std::string> m_text;                // as it was stored
    bool m_force = false;                             // it was given a value: that counts, even an empty one
};

// A player inside one call of a server function: his documents, his purse, the time, and the tables that say what things cost.
class HostPlayer : public CareerState {
public:
    HostPlayer(Store& store, const Titles& titles, std::string id, int now);
    const Titles& titles;
    const std::string id;                             // of the account
    const int now;                                    // seconds since 1970

    // ---- What the game gets, by these names -----------------------------------------------------------------------------------
    template<class T> struct Shared : Document<T> { Shared(HostPlayer& p, std::string_view key) : Document<T>(p, key, true) {} using Document<T>::operator=; };
    template<class T> struct Own : Document<T> { Own(HostPlayer& p, std::string_view key) : Document<T>(p, key, false) {} using Document<T>::operator=; };
    template<class T> using List = std::vector<T>;
    template<class T> using Map = OrderedMap<std::string, T>;
private:
    List<DocumentBase*> m_documents;                  // before those below, which join it
public:
    Shared<List<LicenseRecord>> Patents{*this, "Patents"};
    Shared<FlightPlanRecord> FlightPlan{*this, "FlightPlan"};
    Shared<AirlineRecord> Airline{*this, "Airline"};
    Shared<List<SlotRecord>> Slots{*this, "Slots"};
    Shared<List<AirRouteRecord>> AirRoutes{*this, "AirRoutes"};
    Shared<List<ContractRecord>> Contracts{*this, "Contracts"};
    Shared<List<ContractSituationRecord>> ContractSituation{*this, "ContractSituation"};
    Shared<Map<int>> AchievementStatus{*this, "AchievementStatus"};
    Shared<int> LastDailyCollect{*this, "LastDailyCollect"};
    Shared<List<TutorialStatus>> TutorialStatuses{*this, "TutorialStatuses"};
    Shared<List<WorkerRecord>> Workers{*this, "Workers"};
    Shared<std::optional<TournamentSubscriptionRecord>> TournamentSubscription{*this, "TournamentSubscription"};
    Shared<List<StatisticRecord>> StatAircrafts{*this, "StatAircrafts"}, StatAirports{*this, "StatAirports"};
    Shared<List<SkillTreeSkillPlayerData>> Skills{*this, "Skills"};
    Shared<List<UserConsumableData>> Consumables{*this, "Consumables"};
    Shared<List<LootboxStateData>> LootBoxes{*this, "LootBoxes"};
    Shared<PremiumAccount> Premium{*this, "PremiumAccount"};
    Shared<Map<TrackedItem>> Tracker{*this, "Tracker"};
    Shared<std::string> NumericPlayerId{*this, "NumericPlayerId"}, TDVersion{*this, "TDVersion"}, DisplayNameChanged{*this, "DisplayNameChanged"},
        SpendingBuffer{*this, "SpendingBuffer"};

    // ---- What the host keeps to itself -------------------------------------------------------------------------------------------
    Own<Map<int>> Purse{*this, "Purse"};              // by code: "SF"
    Own<Map<int>> Statistics{*this, "Statistics"};    // "Level", "Route" and the counters

    // ---- Money -----------------------------------------------------------------------------------------------------------------------
    int Has(CurrencyType currency);
    void Charge(CurrencyType currency, int amount);   // refuses when there is less
    void ChargeRestHard(CurrencyType currency, int amount);              // what is missing of it is paid in the hard currency
    void Give(CurrencyType currency, int amount);
    void Give(const Reward& reward);                  // of any kind
    bool spent = false;                               // in this call, of a currency that an event counts

    [[noreturn]] static void Refuse(const std::string& why) { throw Refusal(why); }

    // ---- How the rules see him ----------------------------------------------------------------------------------------------------------
    int Level() const override;
    int Routes() const override;
    int Now() const override { return now; }
    const LicenseRecord* FindLicense(const std::string& licenseID) const override;
    float GetBonusForSkill(SkillType skill, BonusType bonus) const override;

    void Save();                                      // what has changed
private:
    friend class DocumentBase;
    Store& m_store;
};

}  // namespace game
