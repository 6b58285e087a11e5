#include "pages/hub/quick_flight_manager.h"

#include "app/texts/localization.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/server_playfab.h"
#include "backend/client/server_wait.h"
#include "features/economy/currency_manager.h"
#include "foundation/feature_manager.h"
#include "foundation/logger.h"
#include "pages/briefing/briefing_content_base.h"
#include "pages/hangar/licenses_content.h"
#include "pages/hub/home_content.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

static UIManager& UI() { return *ApplicationContext::current()->ui(); }
static void Tell(const std::string& what) { LogInfo("Quick flight: " + what); }

bool QuickFlightManager::IsEnabled() { return FeatureManager::IsQuickFlightEnabled; }
bool QuickFlightManager::IsContractInProgress() {
    auto player = PlayerData::Current();
    return player &&
           std::ranges::any_of(player->userContracts, [](auto& contract) { return !contract->IsExpired() && !contract->IsCompleted(); });
}

static RW_Contract::List Offers() {                    // the best paid first
    auto offers = RW_Main::Contracts;
    std::ranges::stable_sort(offers, std::greater(), [](auto& contract) { return contract->Reward; });
    return offers;
}
static std::string Iata(const std::string& ident) {
    auto airport = RW_Main::GetAirport(ident);
    return airport ? airport->IataCode : ident;
}
// The next flight of a contract: in the order in which they are listed.
static std::shared_ptr<RW_FlightActivity> NextFlight(const UserContractData& contract) {
    for (auto& slot : contract.SlotActivities()) if (!slot->Completed && slot->Activity) return slot->Activity;
    return {};
}

std::optional<QuickFlightManager::Next> QuickFlightManager::Preview() {
    auto player = PlayerData::Current();
    if (!player) return {};
    for (auto& contract : player->userContracts)
        if (auto next = contract->IsExpired() ? nullptr : NextFlight(*contract))
            return Next{next->Flight->departureAirportFsCode, next->Flight->arrivalAirportFsCode, contract->EndTS(), 0};
    if (!player->CanOpenAirRoute()) return {};
    auto offers = Offers();
    if (offers.empty() || offers[0]->AirportOthersID.empty()) return {};
    return Next{Iata(offers[0]->AirportHubID), Iata(offers[0]->AirportOthersID[0]), 0, offers[0]->TrueReward()};
}

void QuickFlightManager::TryStartQuickFlight() {
    auto player = PlayerData::Current();
    if (!IsEnabled() || !player) return Done(false);
    auto license = player->GetInProgressLicense("");
    Contracts started = player->userContracts;
    std::erase_if(started, [](auto& contract) { return !contract->StartTS; });
    const bool tied = license &&
                      std::ranges::any_of(started, [&](auto& c) { return !c->IsExpired() && c->AirplaneID == license->AirplaneID; });
    if (license && license->GetLicenseStatus() == LicenseStatus::EXAM) return AskForLicense(license->AirplaneID, "quick_flight_license");
    if (!started.empty() && !tied) return GoOnWithContracts(started);
    if (!player->HasAnyRouteToOpen() || !started.empty()) return NoRouteToOpen(bool(license));
    auto offers = Offers();
    if (license) std::erase_if(offers, [&](auto& offer) { return offer->AirplaneID == license->AirplaneID; });
    GoToBestContract(offers);
}

// ---- Contracts --------------------------------------------------------------------------------------------------------------------------

void QuickFlightManager::GoOnWithContracts(const Contracts& started) {
    auto again = [this](const char* what, const UserContractData& contract,
                        void (FlightActivityAPI::*call)(const std::string&, Callback<>)) {
        Tell(what + contract.ContractID);
        const ServerWait wait({this, [this] { Done(false); }});
        (ServerPlayFab::current()->flightActivityAPI.get()->*call)(contract.ContractID, wait.Then({this, &QuickFlightManager::TryStartQuickFlight}));
    };
    for (auto& contract : started)
        if (contract->IsCompleted()) return again("collects the contract ", *contract, &FlightActivityAPI::CollectContract);
    for (auto& contract : started)
        if (contract->IsExpired()) return again("removes the contract that ran out ", *contract, &FlightActivityAPI::RemoveContract);
    OpenContract(*started[0]);
}

void QuickFlightManager::OpenContract(const UserContractData& contract) {
    auto next = NextFlight(contract);
    Tell("goes on with the contract " + contract.ContractID);
    if (next) return OpenBriefing(next);
    if (auto home = UI().GetContentByName("HomeContent")) home->node->Get<HomeContent>()->GoToWorldMap(contract.AirportHub());     // to give it up
    Done(true);
}

void QuickFlightManager::GoToBestContract(const RW_Contract::List& offers) {
    if (offers.empty()) return GrindForMore();
    const auto missing = PurchasingUtils::CheckPilotPointsCurrency(offers[0]->ActivationCost());
    SpendMoneyContent::CheckStatus(missing.premiumNeeded(), missing, {this, [=, this, offer = offers[0]] {
        missing.LaunchGAEvent("Home");
        Accept(offer);
    }}, {this, [this] { Done(false); }});
}
void QuickFlightManager::Accept(const std::shared_ptr<RW_Contract>& offer) {
    const ServerWait wait({this, [this] { Done(false); }});
    const std::string id = offer->ContractID;
    ServerPlayFab::current()->flightActivityAPI->AcceptContract(offer, wait.Then({this, [=, this] {
        auto player = PlayerData::Current();
        player->RefreshCurrencies(true);
        auto accepted = std::ranges::find(player->userContracts, id, [](auto& contract) { return contract->ContractID; });
        if (accepted != player->userContracts.end()) OpenContract(**accepted); else Done(false);
    }}));
}

// ---- Licences, airplanes, other airlines ------------------------------------------------------------------------------------------------

void QuickFlightManager::NoRouteToOpen(bool licenseInProgress) {
    auto player = PlayerData::Current();
    auto candidates = player->GetNextAvailableAircrafts();
    for (auto& license : player->GetNextAvailableLicenses()) candidates.push_back(license);
    std::erase_if(candidates, [&](auto& license) { return license->SofCurrencyCost() > player->userCurrency->SoftCurrency(); });
    if (licenseInProgress || candidates.empty()) return GrindForMore();
    auto next = *std::ranges::min_element(candidates, {}, [](auto& license) { return license->SofCurrencyCost(); });
    AskForLicense(next->AirplaneID, next->IsZero() ? "quick_flight_airplane" : "quick_flight_license");
}

void QuickFlightManager::GrindForMore() {
    auto player = PlayerData::Current();
    const int needed = PlayerData::GrindNeeded ? PlayerData::GrindNeeded() : 3;          // 1 soft currency, 2 pilot points, 3 all
    auto flights = RW_Main::ActivitiesList;
    std::erase_if(flights, [&](auto& flight) {
        return flight->State != RW_FlightActivityState::PLAYABLE || !(needed & (flight->IsRewardInSoft() ? 1 : 2));
    });
    if (!FeatureManager::HasNoOffersFromOtherAirlines && !flights.empty())
        return OpenBriefing(*std::ranges::max_element(flights, {}, [](auto& flight) { return flight->SoftCurrencyMaxReward(); }));
    if (FeatureManager::IsLiveOpsEventEnabled) PENDING("live events, to which this leads now");
    auto airplanes = player->GetNextAvailableAircrafts();
    if (!airplanes.empty()) return AskForLicense(airplanes[0]->AirplaneID, "quick_flight_license");
    UI().ShowToastMessage("timer-sand", Localization::Get("flightlist_wait_flight"));
    Done(false);
}

void QuickFlightManager::OpenBriefing(const std::shared_ptr<RW_FlightActivity>& activity) {
    auto briefing = BriefingContentBase::For(*activity, UI());
    if (!briefing) return Done(false);
    briefing->SetPreviousPage(UI().GetContentByName("HomeContent"));
    briefing->InitWith(activity);
    briefing->Show();
    RW_Main::IsQuickFlightActivity = true;
    Done(true);
}

void QuickFlightManager::AskForLicense(const std::string& airplaneID, const std::string& text) {
    UI().ShowPopupContentStrings(
        {.title = Localization::Get(text + "_title"),
         .message = Localization::Get(text + "_header") + "\n\n" + Localization::Get(text + "_text"),
         .positive = Localization::Get(text + "_confirm"),
         .negative = Localization::Get(text + "_cancel"),
         .positiveCallback = {this, [=] { if (auto home = UI().GetContentByName("HomeContent")) LicensesContent::Open(*home, airplaneID); }}});
    Done(true);
}

}  // namespace game
