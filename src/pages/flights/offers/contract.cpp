#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/server_playfab.h"
#include "career/ga_events.h"
#include "career/player_data.h"
#include "features/economy/currency_manager.h"
#include "model/server_time.h"
#include "pages/flight_words.h"
#include "pages/flights/flights_content.h"
#include "pages/hangar/licenses_content.h"
#include "pages/tutorial/hints_manager.h"
#include "services/r_analytics.h"
#include "world/rw_main.h"

namespace game {

// A contract that the player can accept: some flights with one airplane, paid together at the end.
class ContractToAccept : public OfferOf<RW_Contract> {
public:
    static constexpr int Place = 30;
    using OfferOf::OfferOf;

    static void Gather(const Asked& asked, std::vector<Data>& all) {
        if (!asked.free) return;
        for (auto& offer : RW_Main::Contracts)
            if (offer->AirportHubID == asked.airport && offer->AirplaneID == asked.airplane) all.push_back(offer);
    }

    OfferRow Row() const override {
        const std::string locked = WhyLocked();
        std::vector<FromTo> flights;
        for (auto& flight : m_data->Activities) flights.push_back(m_data->Way(flight));
        return {.airplane = m_data->AirplaneID,
            .title = Way(flights),
            .type = Cabin(m_data->AirplaneID),
            .note = locked.empty() ? Sign("airplane", std::to_string(m_data->Activities.size())) + "   " +
                    Sign("clock", FlightWords::Duration(m_data->Duration))
                                   : "<color=amber><sprite name=lock></color> " + locked,
            .reward = Money(m_data->TrueReward(), m_data->IsPremiumReward()),
            .cost = IsPaid() ? "" : "−" + FlightWords::Money(m_data->ActivationCost()) + " <sprite name=\"star\">"};
    }

    OfferPanel Panel(FlightsContent& page) const override {
        OfferPanel panel{.title = Format(Localization::Get("flightlist_contract_activities"), int(m_data->Activities.size())),
                         .note = Sign("clock", FlightWords::Duration(m_data->Duration)),
                         .premium = Premium(m_data->TruePaccReward(), m_data->TrueNonPaccReward(), ServerNow() + m_data->Duration)};
        for (auto& flight : m_data->Activities) {
            const auto [from, to] = m_data->Way(flight);
            panel.lines.push_back({std::to_string(panel.lines.size() + 1), Way(from, to), FlightWords::TypeTitle(flight.Type),
                StaticConf::IconName::GetFlightActivityTypeIcon(flight.Type)});
        }

        if (!WhyLocked().empty()) {
            panel.main = WayToUnlock(page);
            return panel;
        }
        const std::string price = IsPaid() ? "" : "  Ʊ " + FlightWords::Money(m_data->ActivationCost());
        panel.main = {Localization::Get("flightlist_activate_contract") + price, "",
                      {&page, [&page, contract = m_data] { Accept(page, contract); }}};
        if (FlownBefore())
            panel.second = {Instead("flightlist_contract_now", m_data->GetSkipCost()), "", {&page, [&page, contract = m_data] {
                page.Pay(contract->GetSkipCost(), [=](FlightActivityAPI& api, Callback<> done) { api.SkipContract(contract, done); });
            }}};
        return panel;
    }

    void ShowOnMap(FlightsContent& page) const override {
        page.DrawRoute(m_data->AirplaneID, m_data->AirportHubID, m_data->AirportOthersID);
    }
    void ReportChoice() const override { GAEvents::Report("ContractChoose", m_data->TemplateID); }

private:
    // A newcomer who left after he had accepted it accepts it once more.
    bool IsPaid() const { return ServerPlayFab::current()->flightActivityAPI->HasPaidFor(m_data->ContractID); }

    static std::string WhyLocked() {                   // no contract can be accepted now; empty: it can
        auto player = PlayerData::Current();
        if (!player->userContracts.empty()) return FlightWords::ComesFirst(*player->userContracts[0]);
        return player->CanOpenAirRoute() ? "" : Localization::Get("flightlist_contract_lockedbynoroutes");
    }

    PanelKey WayToUnlock(FlightsContent& page) const {
        auto player = PlayerData::Current();
        if (player->userContracts.empty())
            return {Localization::Get("hangar_licenses"), "certificate",
                {&page, [&page, id = m_data->AirplaneID] {
                    RAnalytics::DesignEvents("MAP", "Hangar", "Contract_Locked", GAEvents::PlayerLevel());
                    HintsManager::Instance().CheckContractWithoutRoutes({&page, [&page, id] { LicensesContent::Open(page.Map(), id); }});
                }}};

        auto running = player->userContracts[0];
        if (!running->AirportHub())                    // which is no more: nobody can fly it
            return {Localization::Get("flightlist_remove_contract"), "close", {&page, [&page, running] { page.GiveUp(*running); }}};
        return {FlightWords::Airplane(running->AirplaneID), "arrow-right",
            {&page, [&page, running] { page.Map().SelectAircraft(running->AirplaneID); }}};
    }

    // All of it without flying: for those who know the airplane.
    bool FlownBefore() const {
        auto airplane = Datasets::current()->GetAirplane(m_data->AirplaneID);
        return airplane && airplane->IsCompleted();
    }

    static void Accept(FlightsContent& page, const std::shared_ptr<RW_Contract>& contract) {
        const auto missing = PurchasingUtils::CheckPilotPointsCurrency(contract->ActivationCost());
        SpendMoneyContent::CheckStatus(missing.premiumNeeded(), missing, {&page, [=, &page] {
            missing.LaunchGAEvent();
            auto player = PlayerData::Current();       // in the tutorial the purse does not follow the server's
            const int cost = std::min(contract->ActivationCost(), player->Balance(CurrencyType::PP));
            if (ServerPlayFab::current()->isTutorial) player->AddCurrency(CurrencyType::PP, -cost);
            page.Call([=](FlightActivityAPI& api, Callback<> done) { api.AcceptContract(contract, done); });
        }});
    }
};
FLIGHT_OFFER(ContractToAccept)

}  // namespace game
