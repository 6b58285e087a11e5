#include "backend/requests/contracts.h"
#include "career/player_data.h"

#include "backend/rules.h"
#include "career/airport_for_aircraft_data.h"
#include "world/rw_main.h"

// What he may fly: slots for other airlines, contracts, and what hired pilots fly for him.
namespace game {

// ---- Slots ------------------------------------------------------------------------------------------------------------------------------
static std::shared_ptr<UserSlotData> MakeSlot(const SlotRecord& record) {
    auto slot = std::make_shared<UserSlotData>();
    static_cast<SlotRecord&>(*slot) = record;
    return slot;
}
// The server keeps the flights of contracts among the slots. Here each contract has its own.
void PlayerData::InitSlotsAndContracts(const std::vector<SlotRecord>& slots, const std::vector<ContractRecord>& contracts) {
    userSlots.clear();
    for (auto& record : slots) userSlots.push_back(MakeSlot(record));
    for (auto& slot : userSlots) if (slot->isContractSlot()) slot->CarrierID = AirlineID();              // he may have named it since
    userContracts.clear();
    for (auto& record : contracts) userContracts.push_back(std::make_shared<UserContractData>(record, userSlots));
    std::erase_if(userSlots, [](auto& slot) { return slot->isContractSlot(); });
}
// His airline's code follows its name. His contracts' flights take it over: by it they wear his colours and his paint.
void PlayerData::DisplayNameChanged(const std::string& name) {
    m_displayNameChanged = true;
    UpdateUserName(name);
    for (auto& contract : userContracts) {
        for (auto& slot : contract->SlotActivities()) {
            slot->CarrierID = AirlineID();
            if (slot->Activity) slot->Activity->Flight->FlyFor(AirlineID());
        }
    }
}
std::vector<SlotRecord*> PlayerData::Slots() {
    std::vector<SlotRecord*> records;
    for (auto& slot : userSlots) records.push_back(slot.get());
    return records;
}
std::set<std::string> PlayerWork::usedFlightID() const {
    std::set<std::string> ids;
    for (auto& slot : userSlots) if (!slot->FlightID.empty()) ids.insert(slot->FlightID);
    return ids;
}
void PlayerData::CompleteSlot(int slotID) {
    auto complete = [&](const auto& slots) { for (auto slot : slots) if (slot->SlotID == slotID) slot->SetAsCompleted(); };
    complete(userSlots);
    for (auto contract : std::vector(userContracts)) complete(contract->SlotActivities());
}
void PlayerData::SetSlotsUpdateNeeded(bool needed) {
    m_slotsUpdateNeeded = needed;
    if (!needed) SlotsUpdated();
}
void PlayerData::ReplaceSlot(int slotID, const SlotRecord& record) {
    for (auto& slot : userSlots) if (slot->SlotID == slotID) slot = MakeSlot(record);
}
// There are more with a new hub. Those that were there stay, as flights refer to them, and get another flight unless they recharge.
void PlayerData::UpdateSlots(const std::vector<SlotRecord>& slots) {
    auto has = [](const auto& list, int id) { return std::ranges::any_of(list, [&](auto& slot) { return slot->SlotID == id; }); };
    for (auto& slot : userSlots) if (!slot->isRecharging()) slot->Clear();
    std::erase_if(userSlots, [&](auto& slot) { return std::ranges::find(slots, slot->SlotID, &SlotRecord::SlotID) == slots.end(); });
    for (auto& record : slots) if (record.ContractID.empty() && !has(userSlots, record.SlotID)) userSlots.push_back(MakeSlot(record));
}
void PlayerData::UpdateCareer(const CareerResult& changed) {
    if (changed.Workers) InitWorkers(*changed.Workers);
    if (changed.ContractSituation) m_contractSituations = *changed.ContractSituation;
    if (changed.Slots) UpdateSlots(*changed.Slots);
}

// ---- Contracts --------------------------------------------------------------------------------------------------------------------------
std::vector<SlotRecord*> PlayerData::LocalActivateContract(const std::shared_ptr<RW_FlightlistData>& offer, int64_t now) {
    auto contract = std::make_shared<UserContractData>(dynamic_cast<const RW_Contract&>(*offer), now);
    userContracts.push_back(contract);
    std::vector<SlotRecord*> flights;
    for (auto& slot : contract->SlotActivities()) {
        flights.push_back(slot.get());
        if (slot->Activity) RW_Main::ActivitiesList.push_back(slot->Activity);
    }
    return flights;
}
ContractRecord* PlayerData::FindContract(const std::string& id) {
    for (auto& contract : userContracts) if (contract->ContractID == id) return contract.get();
    return nullptr;
}
void PlayerData::RemoveContract(std::string id) {
    std::erase_if(userContracts, [&](auto& contract) { return contract->ContractID == id; });
}
std::string PlayerData::TemplateOfContract(const std::string& id) const {
    for (auto& contract : userContracts) if (contract->ContractID == id) return contract->TemplateID;
    return {};
}
std::shared_ptr<UserContractData> PlayerWork::GetContractInProgress(const std::string& airplaneID) const {
    for (auto& contract : userContracts) if (contract->AirplaneID == airplaneID) return contract;
    return {};
}
int PlayerData::GetContractAvailableCount() const {
    int sum = 0;
    for (auto& situation : m_contractSituations) sum += situation.AvailableCount;
    return std::clamp(sum, 0, m_tables->GetContractDetailCount(HubCount()));
}
int PlayerWork::GetAirplaneContractAvailableCount(const std::string& airplaneID) const {
    auto situation = std::ranges::find(m_contractSituations, airplaneID, &ContractSituationRecord::AirplaneID);
    return situation == m_contractSituations.end() ? 0 : situation->AvailableCount;
}
void PlayerData::RemoveAvailableContract(const std::string& airplaneID) {
    auto situation = std::ranges::find(m_contractSituations, airplaneID, &ContractSituationRecord::AirplaneID);
    if (situation != m_contractSituations.end()) --situation->AvailableCount;
    else LogError("RemoveAvailableContract: ContractSituation not exist for airplane " + airplaneID);
}

// ---- Hired pilots -----------------------------------------------------------------------------------------------------------------------
const WorkerRecord* PlayerData::WorkerOn(const std::string& airplaneID) const { return GetWorkerInProgress(airplaneID).get(); }
const WorkerRecord* PlayerData::FindWorker(int id) const {
    for (auto& worker : userWorkers) if (worker->WorkerID == id) return worker.get();
    return nullptr;
}
std::shared_ptr<UserWorkerData> PlayerWork::GetWorkerInProgress(const std::string& airplaneID) const {
    for (auto& worker : userWorkers) if (worker->IsActive() && worker->AirplaneID == airplaneID) return worker;
    return {};
}
bool PlayerWork::IsAway(const std::string& airplaneID) const {
    auto pilot = GetWorkerInProgress(airplaneID);
    return pilot && !pilot->IsCollectable();
}
void PlayerData::UpdateWorker(const WorkerRecord& record) {
    for (auto& worker : userWorkers) {
        if (worker->WorkerID != record.WorkerID) continue;
        // From the first one who is paid off on, it costs something to skip a flight: no page may wait for the server to count him.
        const bool isPaidOff = worker->IsCollectable() && record.AirportOtherID.empty();
        worker->Update(record);
        if (isPaidOff) ++genericStatistic.WorkersActivityComplete;
    }
}
const WorkerRecord* PlayerData::LocalActivateWorker(const std::shared_ptr<RW_FlightlistData>& offer, int64_t now) {
    auto* route = dynamic_cast<const RW_WorkerContract*>(offer.get());
    for (auto& worker : userWorkers) {
        if (!route || worker->IsActive()) continue;
        worker->Activate(*route, now);
        return worker.get();
    }
    return nullptr;
}

// ---- An airport, for one airplane -------------------------------------------------------------------------------------------------------
void KeepNeeded(std::vector<std::shared_ptr<RW_FlightActivity>>& flights) {
    std::erase_if(flights, [](auto& flight) { return flight->isContractActivity(); });       // of his own airline
    if (const int needed = PlayerData::GrindNeeded ? PlayerData::GrindNeeded() : 0)
        std::erase_if(flights, [=](auto& flight) { return !(needed & (flight->IsRewardInSoft() ? 1 : 2)); });
}
AirportForAircraftData PlayerData::GetAirportForAircraftData(const std::string& aircraftID, const std::string& ident) const {
    using enum AirportState;
    AirportForAircraftData view;
    for (auto& airport : RW_Main::ManagedAirports) if (airport && airport->Ident == ident) view.airport = airport;
    view.unlockedRoutesCount = int(std::ranges::count(userAirRoutes, ident, &AirRouteRecord::AirportHubID));
    auto isHere = [&](auto& offer) {
        return offer->AirportHubID == ident && (RW_Main::FlightlistAllAirplanes || offer->AirplaneID == aircraftID);
    };

    if (std::ranges::any_of(userAirports, [&](auto& airport) { return airport->Ident == ident; })) {
        const bool pilots = !RW_Main::FlightlistOnlyShowGrinds && std::ranges::any_of(RW_Main::WorkerContracts, [&](auto& offer) {
            return offer->AirportHubID == ident && offer->AirplaneID == aircraftID;
        });
        view.airportState = pilots ? WORKER_AVAILABLE : ACTIVITY_AVAILABLE;
    }
    if (RW_Main::FlightlistOnlyShowGrinds) {
        for (auto& activity : RW_Main::ActivitiesList) {
            if (!activity->UserSlot || activity->UserSlot->AirportID != ident) continue;
            if (!RW_Main::FlightlistAllAirplanes && activity->Flight->AircraftID() != aircraftID) continue;
            view.availableActivities.push_back(activity);
        }
        KeepNeeded(view.availableActivities);
        return view;
    }
    view.activeContract = GetContractInProgress(aircraftID);
    view.activeWorker = GetWorkerInProgress(aircraftID);
    if (view.activeContract && view.activeContract->AirportHubID == ident) view.airportState = CONTRACT_IN_PROGRESS;
    else if (view.activeWorker && view.activeWorker->AirportHubID == ident) view.airportState = WORKER_IN_PROGRESS;
    else {
        std::ranges::copy_if(RW_Main::Contracts, std::back_inserter(view.availableContracts), isHere);
        std::ranges::copy_if(RW_Main::WorkerContracts, std::back_inserter(view.availableWorkers), isHere);
    }
    return view;
}

// ---- The daily income -------------------------------------------------------------------------------------------------------------------
int PlayerData::GetAirplaneCost() const {
    int cost = 0;
    for (auto* records : {&patentsZeroData, &patentsData}) for (auto& record : *records)
        if (auto license = record.Passed() ? m_tables->GetLicenseData(record.LicenseID) : nullptr) cost += license->PlaneCost;
    return cost;
}
int PlayerData::GetMaxDailyRewardCollectable() const { return int(int64_t(m_tables->configData.PeriodRewardMax) * DailyReward() / 1440); }
int PlayerData::GetDailyRewardCollectable() const {
    return Rules::DailyIncome(m_tables->configData, DailyReward(), ToInt(Now() - m_lastDailyCollect));
}
bool PlayerData::IsDailyRewardCollectable() const { return m_lastDailyCollect + m_tables->configData.PeriodRewardMin * 60 < Now(); }
int PlayerData::GetDailyRewardTimeToFullSecs() const {
    return ToInt(m_lastDailyCollect + m_tables->configData.PeriodRewardMax * 60 - Now());
}

}  // namespace game
