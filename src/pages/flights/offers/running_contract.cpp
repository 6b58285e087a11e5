#include "app/texts/localization.h"
#include "backend/client/flight_activity_api.h"
#include "career/ga_events.h"
#include "career/player_work.h"
#include "engagement/ads/ad_controller.h"
#include "pages/flights/flights_content.h"
#include "pages/tutorial/hints_manager.h"

namespace game {

// An accepted contract of which nothing is left to fly: it is fulfilled, its time is up, or its airport has closed.
class RunningContract : public OfferOf<UserContractData> {
public:
    static constexpr int Place = 21;                   // right where its flights stood
    using OfferOf::OfferOf;

    static void Gather(const Asked& asked, std::vector<Data>& all) {
        auto contract = PlayerWork::Current()->GetContractInProgress(asked.airplane);
        if (!contract || contract->AirportHubID != asked.airport) return;
        const bool canBeFlown = std::ranges::any_of(all, [](auto& row) { return bool(std::dynamic_pointer_cast<RW_FlightActivity>(row)); });
        if (!canBeFlown) all.push_back(contract);
    }

    OfferRow Row() const override {
        std::vector<FromTo> flights;
        for (auto& slot : m_data->SlotActivities()) flights.emplace_back(slot->DepartureAirport(), slot->ArrivalAirport());
        return {.airplane = m_data->AirplaneID, .title = Way(flights),
                .note = State(), .reward = Reward(), .cost = Flown()};
    }

    OfferPanel Panel(FlightsContent& page) const override {
        OfferPanel panel{.title = State()};
        if (Closed()) panel.lines.push_back({"", Localization::Get("flightlist_contract_closed_message"), "", "airplane"});
        else panel.lines.push_back({"", Reward(), Flown(), "airplane"});

        if (m_data->IsCompleted()) {
            panel.premium = Premium(m_data->TruePaccReward(), m_data->TrueNonPaccReward());
            panel.main = {
                Localization::Get("flightlist_collect"), "gift", {&page, [&page, contract = m_data] { Collect(page, *contract); }}};
            panel.second = CollectWithFilm(AdPlacements::CONTRACT_BONUS, "ContractWinAds", m_data->TemplateID,
                {&page, [&page, contract = m_data] { contract->IsADView = true, Collect(page, *contract); }});
        } else
            panel.main = {.text = Localization::Get("flightlist_remove_contract"), .icon = "close",
                .action = {&page, [&page, contract = m_data] { page.GiveUp(*contract); }}, .look = "key.red"};
        return panel;
    }

    void ShowOnMap(FlightsContent& page) const override {
        if (m_data->AirportHub()) page.DrawRoute(m_data->AirplaneID, m_data->AirportHubID, m_data->AirportOthersID());
    }

private:
    bool Closed() const { return !m_data->IsCompleted() && !m_data->IsExpired(); }       // an airport: nobody can fly there
    std::string State() const {
        return Localization::Get(m_data->IsCompleted() ? "flightlist_contract_completed_title"
                                 : Closed()            ? "flightlist_contract_closed_title"
                                                       : "flightlist_contract_expired_title");
    }
    std::string Reward() const { return Money(m_data->TrueReward(), m_data->IsPremiumReward()); }
    std::string Flown() const { return Format("{0}/{1}", m_data->GetActivitiesCompletedCount(), int(m_data->SlotActivities().size())); }

    static void Collect(FlightsContent& page, const UserContractData& contract) {
        GAEvents::Report("ContractWin", contract.TemplateID);
        page.ClearRoute();
        HintsManager::Instance().HintsEnded.Once(&page, &FlightOffer::AskForRating);         // its new route is told of first
        page.Call([id = contract.ContractID](FlightActivityAPI& api, Callback<> done) { api.CollectContract(id, done); });
    }
};
FLIGHT_OFFER(RunningContract)

}  // namespace game
