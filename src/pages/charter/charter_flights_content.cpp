#include "pages/charter/charter_flights_content.h"

#include "app/texts/localization.h"
#include "career/session_menu_value.h"
#include "features/economy/currency_manager.h"
#include "features/economy/resource_views.h"
#include "model/server_time.h"
#include "pages/charter/charter_briefing_content.h"
#include "pages/charter/charter_map_content.h"
#include "pages/flight_words.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(CharterReward)
COMPONENT(CharterFlightAirportActivityView)
COMPONENT(CharterFlightsContent, UIContent)


// ---- One flight -------------------------------------------------------------------------------------------------------------------------

void CharterReward::Setup(const Reward& reward) {
    const auto view = ResourceViewManager::GetRewardViewData(reward);
    auto caption = node->Get<Caption>();
    caption->SetIcon(view ? view->Icon : "gift");
    const std::string amount = view ? "+" + view->VisibleRewardAmount : "";
    caption->SetText(reward.clientRewardType == RewardType::SC ? FlightWords::UpTo(amount) : amount);            // the better he flies, the more
}

void CharterFlightAirportActivityView::Show(
    const std::vector<CharterActivityData>& activities, const std::shared_ptr<RW_Airport>& airport) {
    const std::string shown = m_activities.empty() ? "" : Activity().flightId;
    m_activities = activities;
    auto page = node->GetAbove<CharterFlightsContent>();
    m_code->SetText(airport->IataCode);
    m_name->SetText(airport->City);
    m_look->node->SetActive(airport->IsManaged);
    m_look->Init({page, &CharterFlightsContent::LookAround});
    m_go->Init({this, [this, page] { page->GoToBriefing(Activity()); }});
    m_previous->Init({this, [this] { SelectActivityAtIndex(int(m_index) - 1); }});
    m_next->Init({this, [this] { SelectActivityAtIndex(int(m_index) + 1); }});
    for (auto& arrow : {m_previous, m_next}) arrow->SetInteractable(activities.size() > 1);
    auto before = std::ranges::find(m_activities, shown, &CharterActivityData::flightId);
    SelectActivityAtIndex(before == m_activities.end() ? 0 : int(before - m_activities.begin()));
}
void CharterFlightAirportActivityView::SelectActivityAtIndex(int index) {
    const int count = int(m_activities.size());
    m_index = size_t((index + count) % count);
    const CharterActivityData flight = CharterFleetManager::AsFlownNow(Activity());
    m_kind->SetText(Localization::Get(std::string("charter_fleet_ActivityType_") + std::string(Name(flight.activityType))));
    m_price->SetText(Format("-{0}", flight.FuelToStart()));
    m_price->node->Parent()->SetActive(flight.FuelToStart() > 0);           // one that was broken off has its fuel
    m_departureInfo->SetInfo(flight);
    m_arrivalInfo->SetInfo(flight);
    const bool landing = RW_FlightActivityEnum::IsLanding(RW_FlightActivityType(int(flight.activityType)));
    const double flownAt = double(flight.departureTimestamp) + (landing ? flight.flightDuration : 0);
    if (auto airport = RW_Main::GetAirport(landing ? flight.destinationAirportId : flight.departureAirportId))
        m_weatherInfo->SetWeather(airport->IataCode, airport->CurrentWeather(), DateTime::FromUnix(flownAt));
    const float risk = CharterFleetManager::EmergencyRatio(flight);
    m_emergency->SetValue(risk, 0.2f);
    m_emergency->node->Parent()->SetActive(risk > 0);
    m_calm->SetActive(risk <= 0);
    Fill<Reward>(*m_rewards, *m_reward, CharterFleetManager::PayWithHelp(flight));
    ShowKey();
    m_timer->Initialize();
    m_timer->node->SetActive(Activity().refreshTimestamp > 0);
    m_timer->RefreshTimer(Activity().refreshTimestamp, {this, &CharterFlightAirportActivityView::ShowKey});
    node->GetAbove<CharterFlightsContent>()->DrawWay(flight);
}
void CharterFlightAirportActivityView::ShowKey() {
    auto airplane = Fleet().GetCharterAirplane(Activity().airplaneId);
    m_go->SetInteractable(airplane && airplane->Tank->CurrentEnergy() >= Activity().FuelToStart());
}

// ---- An airport -------------------------------------------------------------------------------------------------------------------------

void CharterFlightsContent::ContentDidLoad() {
    Fleet().Changed.Add(this, [this] { if (currentTargetState() == TargetState::VISIBLE) Refresh(); });
    Every(1, 1, &CharterFlightsContent::EachSecond, Clock::Real);
}
void CharterFlightsContent::ShowAirportActivities(const std::shared_ptr<RW_Airport>& airport) {
    if (!airport || !Fleet().SelectedAirplane()) return;
    m_airport = RW_Main::Airport = Fleet().SelectedAirport = airport;
    m_asks = false;
    Show();
    Refresh();
    m_map->RefreshPins();
}
void CharterFlightsContent::Close() {
    RW_Main::Airport.reset();
    Hide();
}
void CharterFlightsContent::ContentWillDisappear() { if (m_map) m_map->DrawRoutes("", "", {}); }
void CharterFlightsContent::LookAround() {
    RW_Main::Airport = m_airport;
    m_map->Handle3DClick();
}

void CharterFlightsContent::Refresh() {
    auto airplane = Fleet().SelectedAirplane();
    auto* flights = m_airport ? Fleet().ActivitiesAt(m_airport->Ident) : nullptr;
    if (!airplane || !flights) return Close();
    std::vector<CharterActivityData> ready;
    int64_t rests = 0;
    m_changesAt = 0;
    for (auto& flight : *flights) {
        rests = std::max(rests, flight.cooldownTimestamp);
        if (flight.cooldownTimestamp || flight.status == CharterFlightStatus::Landed) continue;
        ready.push_back(flight);
        if (flight.refreshTimestamp >= 0)
            m_changesAt = m_changesAt ? std::min(m_changesAt, flight.refreshTimestamp) : flight.refreshTimestamp;
    }
    m_activity->node->SetActive(!ready.empty());
    m_cooldown->SetActive(ready.empty());
    if (ready.empty()) ShowCooldown(rests);
    else m_activity->Show(ready, m_airport);
    EachSecond();
}

void CharterFlightsContent::ShowCooldown(int64_t ends) {
    auto airplane = Fleet().SelectedAirplane();
    m_changesAt = std::max<int64_t>(ends, 1);         // the last one was just flown: the server knows
    m_restCode->SetText(m_airport->IataCode);
    m_restName->SetText(m_airport->City);
    m_restSign->SetText(m_airport->IataCode);
    m_restTime->SetTimeLeft(float(ends - ServerNow()));
    m_restTime->StartTimer();
    m_restWords->SetText(Format(Localization::Get("charter_fleet_new_activities_for"), airplane->airplaneName));
    m_skipPrice->SetText("-" + std::to_string(airplane->SkipCooldownHc()));
    m_restLook->node->SetActive(m_airport->IsManaged);
    m_restLook->Init({this, &CharterFlightsContent::LookAround});
    m_skip->Init({this, [this, price = airplane->SkipCooldownHc()] {
        SpendMoneyContent::CheckStatus(price, {this, [this] { Fleet().SkipCooldown(m_airport->Ident); }});
    }});
    m_map->DrawRoutes("", "", {});
    m_map->LookAtPlaces({*m_airport});
}

// New flights are asked for once: when that is refused, the next tap on the airport asks again.
void CharterFlightsContent::EachSecond() {
    if (currentTargetState() != TargetState::VISIBLE || !m_changesAt) return;
    if (m_activity->node->ActiveSelf()) m_activity->ShowKey();
    if (m_changesAt > ServerNow() || std::exchange(m_asks, true)) return;
    // Also after a rest: to skip it would cost diamonds, should the server's clock still see a second of it.
    Fleet().RefreshActivities(m_airport->Ident, {this, [this] { m_asks = false; }});
}

void CharterFlightsContent::DrawWay(const CharterActivityData& flight) {
    m_map->DrawRoutes(flight.airplaneId, flight.departureAirportId, {flight.destinationAirportId});
    m_map->LookAtWay(flight);
}
void CharterFlightsContent::GoToBriefing(const CharterActivityData& flight) {
    auto briefing = uiManager()->GetOrLoadContentForCurrentPageFromTemplate<CharterFleetBriefingContent>("CharterFleetBriefingContent");
    if (!briefing) return;
    briefing->InitWith(flight);
    briefing->SetPreviousPage(m_map);
    briefing->Show();
}

}  // namespace game
