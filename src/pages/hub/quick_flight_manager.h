#pragma once
#include "career/player_data.h"
#include "ui/ui_content.h"

namespace game {

// Behind the home page's yellow key: finds the one thing that helps the player most at this moment, and opens it.
class QuickFlightManager : public Singleton<QuickFlightManager> {
public:
    Event<bool> QuickFlightActionCompleted;            // true: something has opened

    void TryStartQuickFlight();
    static bool IsEnabled();
    static bool IsContractInProgress();                // neither too late nor fulfilled

    // What the key leads to, for the page to show: a flight of the contract that runs, else the best offer.
    struct Next { std::string from, to; int endsAt = 0, reward = 0; };   // IATA codes; seconds since 1970, 0: no hurry
    static std::optional<Next> Preview();

private:
    using Contracts = PlayerData::List<UserContractData>;
    void GoOnWithContracts(const Contracts& started);
    void GoToBestContract(const RW_Contract::List& offers);
    void Accept(const std::shared_ptr<RW_Contract>& offer);
    void NoRouteToOpen(bool licenseInProgress);
    void GrindForMore();
    void OpenBriefing(const std::shared_ptr<RW_FlightActivity>& activity);
    void OpenContract(const UserContractData& contract);
    void AskForLicense(const std::string& airplaneID, const std::string& text);
    void Done(bool success) { QuickFlightActionCompleted(success); }
};

}  // namespace game
