#pragma once
#include "career/user_contract_data.h"
#include "career/user_worker_data.h"

#include <set>

namespace game {

// Who flies what for him, and for whom he flies: one part of PlayerData, for those who ask for no more.
class PlayerWork {
public:
    static PlayerWork* Current();                     // null before the login
    static inline Event<> SlotsUpdated;
    static inline Event<> WorkersUnlocked, WorkerAdded;                  // the very first hired pilot; each one

    std::vector<std::shared_ptr<UserSlotData>> userSlots;                // for other airlines; those of contracts are with their contract
    std::vector<std::shared_ptr<UserContractData>> userContracts;
    std::vector<std::shared_ptr<UserWorkerData>> userWorkers;            // hired pilots
    bool slotsUpdateNeeded() const { return m_slotsUpdateNeeded; }       // a flight has ended, and the server has not answered yet
    std::set<std::string> usedFlightID() const;
    std::shared_ptr<UserContractData> GetContractInProgress(const std::string& airplaneID) const;        // these two: null without one
    std::shared_ptr<UserWorkerData> GetWorkerInProgress(const std::string& airplaneID) const;
    bool IsAway(const std::string& airplaneID) const;  // with a hired pilot
    bool IsContractInProgress(const std::string& airplaneID) const { return bool(GetContractInProgress(airplaneID)); }
    int GetAirplaneContractAvailableCount(const std::string& airplaneID) const;

protected:
    bool m_slotsUpdateNeeded = false;
    std::vector<ContractSituationRecord> m_contractSituations;           // contracts that are left, by airplane
};

}  // namespace game
