#pragma once
#include "model/player_records.h"

// Contracts, hired pilots, the daily income.
namespace game {

struct AcceptContractRequest {
    std::string ContractID, TemplateID, AirplaneID, AirportHubID, AirportOtherID;    // the last with commas
    int Duration = 0, Reward = 0, RewardAD = 0, RewardVCP = 0, Revenue = 0, Cost = 0;
    std::optional<int> SkipActivities;                // only to skip it: the price that was shown
    std::string AssignActivities;
    int VersionNumber = 0;
    FIELDS(ContractID, TemplateID, AirplaneID, AirportHubID, AirportOtherID, Duration, Reward, RewardAD, RewardVCP, Revenue, Cost,
           SkipActivities, AssignActivities, VersionNumber)
};
struct CollectContractRequest {
    std::string ContractID;
    bool IsADView = false, NeedPilots = true;
    FIELDS(ContractID, IsADView, NeedPilots)
};
struct ContractRequest { std::string ContractID; FIELDS(ContractID) };
// Only what has changed.
struct CareerResult {
    std::optional<std::vector<WorkerRecord>> Workers;
    std::optional<std::vector<ContractSituationRecord>> ContractSituation;
    std::optional<std::vector<SlotRecord>> Slots;
    FIELDS(Workers, ContractSituation, Slots)
};
struct AssignWorkerRequest {
    int WorkerID = -1;                                // -1: the first idle one
    std::string AirplaneID, AirportHubID, AirportOtherID;
    int FlightDuration = 0, RewardVCS = 0, RewardVCSAD = 0;
    int64_t StartTS = 0;
    int AirportTZOffset = 0, OtherAirportTZOffset = 0;
    std::string LicenseID;
    FIELDS(WorkerID, AirplaneID, AirportHubID, AirportOtherID, FlightDuration, RewardVCS, RewardVCSAD, StartTS, AirportTZOffset,
           OtherAirportTZOffset, LicenseID)
};
struct SkipWorkerRequest { int WorkerID = -1, SkipWorkerAct = 0; FIELDS(WorkerID, SkipWorkerAct) };
struct CollectWorkerRequest { int WorkerID = -1; bool IsADView = false; FIELDS(WorkerID, IsADView) };
struct WorkerRequest { int WorkerID = -1; FIELDS(WorkerID) };
struct DailyRewardRequest { int Reward = 0; bool ResetReward = true; FIELDS(Reward, ResetReward) };

}  // namespace game
