#pragma once
#include "backend/client/player_state.h"
#include "backend/rules.h"
#include "world/flights/rw_contract.h"
#include "world/flights/user_slot_data.h"

using namespace game;

// The player's state on the game's side, as plainly as it can be: all that calls change at once, and nothing that answers bring.
// So a test can compare what a call shows with what the server has made of it.
struct PlayerCopy : IPlayerState, CareerState {
    explicit PlayerCopy(const Source& source) : tables(source.datasets) {
        auto read = [&](const char* key, auto& value) { if (auto text = source.readOnlyData.find(key); text != source.readOnlyData.end()) FromJson(text->second, value); };
        read("Patents", licenses), read("Slots", slots), read("Contracts", contracts), read("Workers", workers), read("ContractSituation", situations);
        read("Skills", skills), read("TournamentSubscription", subscription);
        std::erase_if(slots, [](auto& slot) { return slot.SlotID <= 0; });
        for (int i = 0; i < 4; ++i) purse[CurrencyType(i)] = source.login.currencies->contains(CurrencyCodes[i]) ? source.login.currencies->at(CurrencyCodes[i]) : 0;
        if (auto known = source.login.statistics.find("Level"); known != source.login.statistics.end()) level = std::max(1, known->second);
        current = this;
    }
    ~PlayerCopy() override { current = nullptr; }
    Ref<Datasets> tables;
    std::vector<LicenseRecord> licenses;
    std::vector<SlotRecord> slots, contractSlots;
    std::vector<ContractRecord> contracts;
    std::vector<WorkerRecord> workers;
    std::vector<ContractSituationRecord> situations;
    std::vector<SkillTreeSkillPlayerData> skills;
    std::vector<AirRouteRecord> airRoutes;
    std::vector<TutorialStatus> tutorials;
    OrderedMap<std::string, TrackedItem> tracked;
    TournamentSubscriptionRecord subscription;
    StatisticRecord statistic;
    std::map<CurrencyType, int> purse;
    std::string name;
    int level = 1, daily = 0;
    bool slotsUpdateNeeded = false;

    template<class L, class F, class V> static auto* Find(L& list, F field, const V& value) {
        auto item = std::ranges::find(list, value, field);
        return item == list.end() ? nullptr : &*item;
    }
    int Level() const override { return level; }
    int Routes() const override { return int(airRoutes.size()); }
    int Now() const override { return IServer::current->ServerTimeStamp(); }
    const LicenseRecord* FindLicense(const std::string& id) const override { return Find(licenses, &LicenseRecord::LicenseID, id); }
    float GetBonusForSkill(SkillType, BonusType bonus) const override { return bonus == BonusType::Scaled; }

    void UpdateCommonPlayerData(const CommonPlayerData&) override {}
    void TryRefreshCurrencies() override {}
    void ReinitializeTitleData(const Source&) override {}
    int ChallengeRank() const override { return 1; }
    void UpdateChallenge(const ChallengeInfoData&, std::optional<Leaderboard>) override {}
    void Dispose() override {}

    const CareerState& Career() const override { return *this; }
    int Balance(CurrencyType currency) const override { return purse.at(currency); }
    void AddCurrency(CurrencyType currency, int amount) override { purse[currency] += amount; }
    StatisticRecord& GenericStatistic() override { return statistic; }
    void UpdateStatistics(const FlownFlight& flight) override { Rules::Count(statistic, flight); }
    void LocalStartUserLicense(const LicenseData& license) override { licenses.push_back({license.LicenseID, license.AirplaneID, Now()}); }
    void LocalFinishUserLicense(const std::string& id) override { Find(licenses, &LicenseRecord::LicenseID, id)->TimeStatus = 0; }
    void LocalEnableUserLicense(const std::string& id, LicenseExamStatus how) override {
        auto* license = Find(licenses, &LicenseRecord::LicenseID, id);
        license->TimeStatus = 0, license->ExamStatus = how, license->TimeCompleted = Now();
    }
    void LocalReduceUserLicenseTime(const std::string& id, int seconds) override { Find(licenses, &LicenseRecord::LicenseID, id)->TimeStatus -= seconds; }
    std::vector<SlotRecord*> Slots() override {
        std::vector<SlotRecord*> all;
        for (auto& slot : slots) all.push_back(&slot);
        return all;
    }
    void CompleteSlot(int id) override { for (auto* list : {&slots, &contractSlots}) if (auto* slot = Find(*list, &SlotRecord::SlotID, id)) slot->Completed = true; }
    void SetSlotsUpdateNeeded(bool needed) override { slotsUpdateNeeded = needed; }
    void ReplaceSlot(int id, const SlotRecord& slot) override { if (auto* old = Find(slots, &SlotRecord::SlotID, id)) *old = slot; }
    ContractRecord* FindContract(const std::string& id) override { return Find(contracts, &ContractRecord::ContractID, id); }
    WorkerRecord* WorkerOn(const std::string& airplane) override { return Find(workers, &WorkerRecord::AirplaneID, airplane); }
    WorkerRecord* FindWorker(int id) override { return Find(workers, &WorkerRecord::WorkerID, id); }
    std::vector<SlotRecord*> LocalActivateContract(const std::shared_ptr<RW_FlightlistData>& offer, int now) override;
    WorkerRecord* LocalActivateWorker(const std::shared_ptr<RW_FlightlistData>& offer, int now) override;
    void RemoveContract(const std::string& id) override { std::erase_if(contracts, [&](auto& contract) { return contract.ContractID == id; }); }
    void OpenAirRoute(const AirRouteRecord& route) override { airRoutes.push_back(route), level = Rules::LevelAfterRoute(*tables, level, Routes()); }
    int GetContractAvailableCount() const override {
        int sum = 0;
        for (auto& situation : situations) sum += situation.AvailableCount;
        return sum;
    }
    void RemoveAvailableContract(const std::string& airplane) override { --Find(situations, &ContractSituationRecord::AirplaneID, airplane)->AvailableCount; }
    void UpdateCareer(const CareerResult& changed) override {
        if (changed.Workers) workers = *changed.Workers;
        if (changed.ContractSituation) situations = *changed.ContractSituation;
        if (changed.Slots) slots = *changed.Slots;
    }
    int HubCount() const override { return tables->GetHubByRoutes(Routes())->HubCount; }
    bool IsAtEndOfGame() const override { return false; }
    TournamentSubscriptionRecord* Subscription() override { return subscription.Version < 0 ? nullptr : &subscription; }
    void InitTournamentSubscription(const TournamentSubscriptionRecord& now) override { subscription = now; }
    void SetChallengeCollected() override { subscription = {}; }
    void UpdateLastDailyCollect(int now) override { daily = now; }
    void UpdateTutorialStatuses(const std::vector<TutorialStatus>& statuses) override { tutorials = statuses; }
    void UpdateTracker(const OrderedMap<std::string, TrackedItem>& items) override { tracked = items; }
    bool CanChangeDisplayName() const override { return name.empty(); }
    void DisplayNameChanged(const std::string& now) override { name = now; }
};

inline std::vector<SlotRecord*> PlayerCopy::LocalActivateContract(const std::shared_ptr<RW_FlightlistData>& offer, int now) {
    auto& contract = dynamic_cast<RW_Contract&>(*offer);
    contracts.push_back({.ContractID = contract.ContractID, .TemplateID = contract.TemplateID, .AirplaneID = contract.AirplaneID,
                         .AirportHubID = contract.AirportHubID, .AirportOtherID = contract.AirportOthersString(), .Duration = contract.Duration,
                         .Reward = contract.Reward, .RewardVCP = contract.RewardVCP, .RewardAD = contract.RewardAD(), .StartTS = now});
    contractSlots.clear();
    for (auto& activity : contract.Activities) {
        SlotRecord& flight = contractSlots.emplace_back();
        flight.FlightID = contract.ContractID + std::to_string(contractSlots.size());
        flight.SlotID = UserSlotData::LocalID(flight.FlightID);
        flight.ActivityType = activity.Type;
        flight.AirplaneID = contract.AirplaneID;
        flight.AirportID = activity.AirportID;
        flight.ContractID = contract.ContractID;
    }
    std::vector<SlotRecord*> flights;
    for (auto& flight : contractSlots) flights.push_back(&flight);
    return flights;
}
inline WorkerRecord* PlayerCopy::LocalActivateWorker(const std::shared_ptr<RW_FlightlistData>& offer, int now) {
    auto& route = dynamic_cast<RW_WorkerContract&>(*offer);
    for (auto& worker : workers) {
        if (!worker.AirportOtherID.empty()) continue;
        worker = {.WorkerID = worker.WorkerID, .AirplaneID = route.AirplaneID, .AirportHubID = route.AirportHubID, .AirportOtherID = route.AirportOtherID,
                  .FlightDuration = route.FlightDuration, .RewardVCS = route.RewardVCS, .RewardVCSAD = route.RewardVCSAD(), .StartTS = now};
        return &worker;
    }
    return nullptr;
}
