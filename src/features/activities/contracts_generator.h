#pragma once
#include "foundation/singleton.h"
#include "world/flights/rw_contract.h"

#include <set>

namespace game {

class AirplaneData;
class ContractDetailData;
struct ContractRecord;
struct WorkerRecord;

// Deals the contracts that the player may accept, and the routes that his hired pilots may fly: RW_Main::Contracts and WorkerContracts.
// The server only says how many each airplane may have. An offer survives a restart, as long as it still fits the career.
//     ContractsGenerator::Instance().OnContractsUpdated.Add(this, &Page::Refresh);
class ContractsGenerator : public Singleton<ContractsGenerator> {
public:
    Event<> OnContractsUpdated;

    void LoadContracts();                              // at the end of the start
    void InitContracts();                              // as many as the server allows now; those that still fit stay
    void UpdateWorkerContracts();                      // hired pilots, their airplanes or routes have changed
    static std::shared_ptr<RW_WorkerContract> OfferForFreeAirplane();    // a hired pilot could take it now; none: nullptr
    void ReplaceContract(const ContractRecord& contract);                // by another one of its kind: the player has given it up
    void RemoveContract(const ContractRecord& contract);                 // it was fulfilled
    void UpdateContract(const ContractRecord& contract);                 // fulfilled, too, but at the end of the career they never run out
    void UpdateContractsLicense(const LicenseData& license);             // after an exam its airplane's contracts pay better
    void ReplaceWorkerContracts(const WorkerRecord& worker);             // he has flown, and looks for something else
    static void ClearStoredPrefs();

private:
    friend class Singleton<ContractsGenerator>;
    ContractsGenerator();
    using Contract = std::shared_ptr<RW_Contract>;
    using Airplane = std::shared_ptr<AirplaneData>;
    using Template = std::shared_ptr<ContractDetailData>;

    // A route is an airplane, a hub and another airport. Nobody is offered one that exists.
    bool ContainsRoute(const std::string& airplaneID, const std::string& hub, const std::string& other) const;
    void AddRoute(const std::string& airplaneID, const std::string& hub, const std::string& other);
    void RemoveRoute(const RW_Contract& contract);
    void AddCurrentRoutes();
    void AddCurrentContractRoutes();
    void AddNewestRoute();

    Contract CreateContract(const Template& kind, const Airplane& airplane, const std::shared_ptr<RW_Airport>& hub,
                            Random& random = Random::Shared());
    Contract CreateContractAnywhere(const Template& kind, const std::string& airplaneID);
    void Keep(const RW_Contract::List& offers, std::vector<Template>& kinds);
    void DealTo(const Airplane& airplane, std::vector<Template>& kinds, Random& random);
    bool CheckContracts();
    bool WorkerContractsValidityCheck() const;
    RW_WorkerContract::List CreateWorkerContracts(const std::string& airplaneID, const std::string& hub) const;
    void InternalUpdateWorkerContracts(const std::vector<Airplane>& available);
    void Store() const;
    void RefreshSituations();

    std::map<std::string, std::set<std::string>> m_usedRoute;            // other airports, by airplane + hub
    bool m_asked = false;                              // the server for contracts, when there was none: once, until there are some
};

}  // namespace game
