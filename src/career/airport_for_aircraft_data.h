#pragma once
#include "world/flights/rw_contract.h"

namespace game {

class UserContractData;
class UserWorkerData;

// An airport as it is for one of the player's airplanes: what waits there.
ENUM(AirportState, NOT_AVAILABLE, LEVEL_REQUIRED, LICENSE_REQUIRED, PURCHASABLE, ACTIVITY_AVAILABLE, CONTRACT_IN_PROGRESS, WORKER_AVAILABLE,
     WORKER_IN_PROGRESS)
struct AirportForAircraftData {
    AirportState airportState = AirportState::NOT_AVAILABLE;
    std::shared_ptr<RW_Airport> airport;
    RW_Contract::List availableContracts;
    RW_WorkerContract::List availableWorkers;
    std::vector<std::shared_ptr<RW_FlightActivity>> availableActivities;
    std::shared_ptr<UserContractData> activeContract;
    std::shared_ptr<UserWorkerData> activeWorker;
    int unlockedRoutesCount = 0;
};

// Of flights for other airlines: who lacks one currency sees only those that pay it.
void KeepNeeded(std::vector<std::shared_ptr<RW_FlightActivity>>& flights);

}  // namespace game
