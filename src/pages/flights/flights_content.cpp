#include "pages/flights/flights_content.h"

#include "app/texts/localization.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/license_api.h"
#include "backend/client/server_playfab.h"
#include "backend/client/server_wait.h"
#include "career/airport_for_aircraft_data.h"
#include "career/player_data.h"
#include "career/session_menu_value.h"
#include "engagement/ads/ad_controller.h"
#include "features/activities/flight_activity_utils.h"
#include "features/activities/grind_activities_manager.h"
#include "features/economy/currency_manager.h"
#include "foundation/collections/list_extensions.h"
#include "layouts/fill.h"
#include "pages/flight_words.h"
#include "pages/flights/flights_activity_filtering_content.h"
#include "pages/hangar/licenses_content.h"
#include "pages/menu/top_menu_content.h"
#include "services/r_analytics.h"
#include "ui/screen/rect_transform_extensions.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(FlightsContent, UIContent)


void FlightsContent::ContentDidLoad() {
    GrindActivitiesManager::Instance().InitActivities();                 // first: it hears of all this before the page does
    PlayerData::SlotsUpdated.Add(this, &FlightsContent::RefreshView);
    PlayerData::PremiumAccountUpdated.Add(this, &FlightsContent::RefreshView);
    LicenseAPI::LicenseStarted.Add(this, &FlightsContent::RefreshView);
    AdController::Instance().AddNotifier({this, [this](bool) { if (m_shown) ShowPanel(); }});
    m_list->InitPotentialDrag.Add(this, [this] { if (!m_isHeld) StartRoutine(HoldList()); });
    Every(1, 1, &FlightsContent::EachSecond, Clock::Real);
}
void FlightsContent::ContentWillBeUnloaded() {
    PlayerData::SlotsUpdated.Remove(this, &FlightsContent::RefreshView);
    PlayerData::PremiumAccountUpdated.Remove(this, &FlightsContent::RefreshView);
    LicenseAPI::LicenseStarted.Remove(this, &FlightsContent::RefreshView);
}
void FlightsContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    if (m_worldMap) m_worldMap->ShowOwnPanels(false);
    m_isHeld = false;
    RefreshView();
}
void FlightsContent::ContentWillDisappear() { if (m_worldMap) m_worldMap->ShowOwnPanels(true); }
void FlightsContent::ContentDidDisappear() { ClearRoute(); }

// ---- Which airport ----------------------------------------------------------------------------------------------------------------------

void FlightsContent::ShowAirportActivities(const std::shared_ptr<RW_Airport>& airport) {
    auto player = PlayerData::Current();
    auto airplane = RW_Main::Chosen();
    if (!airport || !player || !airplane) return;
    auto contract = player->GetContractInProgress(airplane->AirplaneID);
    const bool pilotWanted = std::ranges::any_of(RW_Main::WorkerContracts,
        [&](auto& offer) { return offer->AirportHubID == airport->Ident && offer->AirplaneID == airplane->AirplaneID; });
    // its airplane is busy there
    if (contract && contract->AirportHubID != airport->Ident && !RW_Main::FlightlistOnlyShowGrinds && !pilotWanted) return;
    m_selectedAirport = RW_Main::Airport = SessionMenuValue::MenuExitAirportSelected = airport;
    m_isSingleFlightSelected = false;
    m_selected.reset();
    RW_Main::Flight.reset();
    Show();
    RefreshView();
    World::Get().BeforeDraw.Once({this, &FlightsContent::LookAtRoute});  // by then the panel has its height
    AirportSelected(airport);
}
void FlightsContent::HandleAirportClick(const std::shared_ptr<RW_Airport>& airport) {
    RAnalytics::DesignEvents("MAP", "HubChoose", airport->Ident, GAEvents::PlayerLevel());
    ShowAirportActivities(airport);
}
void FlightsContent::HandleSingleFlightClick(const std::shared_ptr<RW_Flight>& flight) {
    m_worldMap->LookAtFlight(*flight);
    auto activity = flight->FlightActivity.lock();
    if (!activity || !activity->isSelectable()) {
        RAnalytics::DesignEvents("MAP", "MicroPlaneChoose", GAEvents::PlayerLevel());
        return Close();
    }
    m_isSingleFlightSelected = true;
    m_selected = activity;
    m_selectedAirport = activity->ActivtyAirport();
    Show();
    RefreshView();
}
bool FlightsContent::ShowPreviousList() {
    if (auto airport = SessionMenuValue::MenuExitAirportSelected) ShowAirportActivities(airport);
    return currentTargetState() == TargetState::VISIBLE;
}
bool FlightsContent::ShowUnderWay() {
    if (RW_Main::FlightlistOnlyShowGrinds) return false;                 // it flies for his own airline
    auto player = PlayerData::Current();
    auto airplane = RW_Main::Chosen();
    auto contract = player && airplane ? player->GetContractInProgress(airplane->AirplaneID) : nullptr;
    auto worker = player && airplane ? player->GetWorkerInProgress(airplane->AirplaneID) : nullptr;
    if (!contract && !worker) return false;
    if (auto hub = contract ? contract->AirportHub() : worker->AirportHub()) return ShowAirportActivities(hub), true;
    m_selectedAirport = RW_Main::Airport = nullptr;    // it has closed since: no pin leads there
    RW_Main::Flight = nullptr;
    DrawRoute({}, {}, {});
    m_isSingleFlightSelected = false;
    Show();
    RefreshView();
    return true;
}
void FlightsContent::Close() {
    SessionMenuValue::MenuExitAirportSelected.reset();
    RW_Main::Airport.reset();
    Hide();
}

void FlightsContent::OnLookAround() {
    RW_Main::Airport = m_selectedAirport;
    m_worldMap->Handle3DClick();
}

// ---- The list ---------------------------------------------------------------------------------------------------------------------------

std::vector<FlightsContent::Row> FlightsContent::GatherRows() {
    if (m_isSingleFlightSelected) return {m_selected};
    auto player = PlayerData::Current();
    auto airplane = RW_Main::Chosen();
    if (!m_selectedAirport || !player || !airplane) return {};

    const std::string& id = airplane->AirplaneID;
    if (RW_Main::FlightlistOnlyShowGrinds) return FlightsOfOthers(id);
    return FlightOffer::All({m_selectedAirport->Ident, id, !player->GetContractInProgress(id) && !player->GetWorkerInProgress(id)});
}
std::vector<FlightsContent::Row> FlightsContent::FlightsOfOthers(const std::string& airplane) {
    auto flights = GrindActivitiesManager::SelectAirplaneAirportsActivities(airplane, m_selectedAirport->Ident);
    KeepNeeded(flights);
    for (auto& flight : flights) flight->RefreshState();

    FlightActivityFilterData filter;
    filter.LoadStoredDataOrDefault();
    auto& shown = RW_Main::SelectedActivitiesList = filter.Apply(flights);

    m_filterHides = shown.size() < flights.size();
    m_filter->node->Get<Box>()->SetLook(m_filterHides ? "key.chosen" : "key.quiet");
    return {shown.begin(), shown.end()};
}

// While he flies one contract the list has only its flights. What he has seen before comes back.
static bool OthersWait(const RW_Airport& hub) {
    const auto airplane = RW_Main::FlightlistOnlyShowGrinds ? nullptr : RW_Main::Chosen();
    const auto flown = airplane ? PlayerData::Current()->GetContractInProgress(airplane->AirplaneID) : nullptr;
    return flown && std::ranges::any_of(RW_Main::Contracts, [&](auto& offer) {
        return offer->AirplaneID == airplane->AirplaneID && offer->AirportHubID == hub.Ident && offer->ContractID != flown->ContractID;
    });
}
void FlightsContent::ShowWeather(RW_Airport& airport) {
    m_weather->SetText(FlightWords::WeatherAndTime(airport));
    m_weatherIcon->SetName(FlightWords::WeatherIcon(*FlightWords::WeatherAt(airport)));
}
void FlightsContent::ShowAirport(RW_Airport& airport) {
    TopMenuContent::Of(*uiManager()).SetPageInfoText(airport.City);
    std::string words = airport.MenuDescription();
    if (OthersWait(airport)) words += "  <sprite name=timer-sand> " + Localization::Get("flightlist_others_wait");
    m_airport->SetText(words);
    m_lookAround->SetInteractable(!ServerPlayFab::current() || !ServerPlayFab::current()->isTutorial);
    ShowWeather(airport);

    auto airplane = RW_Main::Chosen();
    const bool others = RW_Main::FlightlistOnlyShowGrinds;
    const int routes = airplane ? PlayerData::Current()->GetAirportForAircraftData(airplane->AirplaneID, airport.Ident).unlockedRoutesCount
                                : 0;
    m_routesHere->node->SetActive(routes && !others);
    m_routesHere->SetText(Format(Localization::Get("flightlist_rrevenue_airportinfo_v2"), routes));
    m_filter->node->SetActive(others && !m_isSingleFlightSelected);
}

// Under a finger each row stays the flight that it was: he would tap another one than he has read.
Routine FlightsContent::HoldList() {
    auto lies = [](const Input::Touch& finger) { return finger.phase != Input::Phase::Ended && finger.phase != Input::Phase::Canceled; };
    m_isHeld = true;
    while (std::ranges::any_of(Input::Touches(), lies)) co_await NextFrame();
    m_isHeld = false;
    if (m_refreshWaits) RefreshView();
}

void FlightsContent::RefreshView() {
    m_refreshWaits = m_isHeld;
    if (m_isHeld || currentTargetState() != TargetState::VISIBLE || !PlayerData::Current()) return;
    m_head->SetActive(bool(m_selectedAirport));
    m_airport->node->SetActive(bool(m_selectedAirport));
    if (m_selectedAirport) ShowAirport(*m_selectedAirport);

    m_offers.clear();
    for (auto& row : GatherRows())
        if (auto offer = FlightOffer::Of(row)) m_offers.push_back(offer);
    Fill<std::shared_ptr<FlightOffer>>(*m_rows, *m_row, m_offers);

    auto chosen = std::ranges::find(m_offers, m_selected, &FlightOffer::What);
    Select(chosen != m_offers.end() ? *chosen : FirstToDo());
}
std::shared_ptr<FlightOffer> FlightsContent::FirstToDo() const {
    auto first = std::ranges::find_if(m_offers, &FlightOffer::NeedsPlayer);
    return first != m_offers.end() ? *first : m_offers.empty() ? nullptr : m_offers[0];
}

void FlightsContent::Choose(const std::shared_ptr<FlightOffer>& offer) {
    offer->ReportChoice();
    Select(offer);
    World::Get().BeforeDraw.Once({this, &FlightsContent::LookAtRoute});
}
void FlightsContent::Select(const std::shared_ptr<FlightOffer>& offer) {
    m_selected = offer ? offer->What() : nullptr;
    for (Node* row : m_rows->Children()) row->Get<FlightRow>()->SetChosen(row->Get<FlightRow>()->Offer() == offer);

    m_shown = offer ? offer : Running();
    ShowPanel();
    if (m_shown) m_shown->ShowOnMap(*this), CellViewExpanded();

    m_nextEnd = 0;
    auto consider = [this, now = RW_Main::TimeUtc.Unix()](const FlightOffer& each) {
        if (const int64_t end = each.EndsAt(); double(end) > now && (!m_nextEnd || end < m_nextEnd)) m_nextEnd = end;
    };
    for (auto& each : m_offers) consider(*each);
    if (m_shown) consider(*m_shown);
}

// ---- The panel beside it ----------------------------------------------------------------------------------------------------------------

void FlightsContent::ShowPanel() {
    auto airplane = RW_Main::FlightlistOnlyShowGrinds ? nullptr : RW_Main::Chosen();
    const int routesUntilHub = m_shown || !airplane ? 0 : RoutesUntilHub();
    m_empty->node->Parent()->SetActive(!m_shown && routesUntilHub <= 0);
    if (!m_shown) m_empty->SetText(WhyEmpty());
    m_panel->node->SetActive(true);
    if (m_shown) {
        m_panel->Setup(m_shown->Panel(*this));
        if (auto flight = std::dynamic_pointer_cast<RW_FlightActivity>(m_shown->What())) DetailRefreshed(*flight, *m_panel->Main());
    }
    else if (auto way = airplane ? OtherWay(*airplane) : std::nullopt)
        m_panel->Setup({.title = airplane->AirplaneName, .main = {way->key, way->icon, {this, [this, go = way->go] { go(*m_worldMap); }}}});
    else if (routesUntilHub > 0)                       // another airplane may open them
        m_panel->Setup({.title = m_selectedAirport->City,
            .main = {Format(Localization::Get("flightlist_airport_unlockinfo"), routesUntilHub), "airplane", {this, [this] {
                Close();
                m_worldMap->LookAtOffers();            // the panel tells of them, not of this place
                m_worldMap->ToggleAirplanes();
            }}}});
    else if (m_selectedAirport) m_panel->node->SetActive(false);
    else Close();                                      // given up: the airplane is free again
}

std::shared_ptr<FlightOffer> FlightsContent::Running() const {
    auto player = PlayerData::Current();
    auto airplane = RW_Main::FlightlistOnlyShowGrinds ? nullptr : RW_Main::Chosen();              // others don't care what it does
    if (!airplane) return nullptr;
    if (auto contract = player->GetContractInProgress(airplane->AirplaneID)) return FlightOffer::Of(contract);
    if (auto pilot = player->GetWorkerInProgress(airplane->AirplaneID)) return FlightOffer::Of(pilot);
    return nullptr;
}

// The news of bad weather lead to all hubs, also to those that he has yet to open.
int FlightsContent::RoutesUntilHub() const {
    auto player = PlayerData::Current();
    const bool isHis = !m_selectedAirport || std::ranges::find(player->userAirports, m_selectedAirport) != player->userAirports.end();
    return isHis ? 0 : player->GetRemainingRoutesCountFor(m_selectedAirport->Ident);
}
std::optional<WayToWork> FlightsContent::OtherWay(const AirplaneData& airplane) const {
    return m_selectedAirport && RoutesUntilHub() <= 0 ? WayToWork::For(airplane, m_selectedAirport->Ident) : std::nullopt;
}

std::string FlightsContent::WhyEmpty() const {
    if (const int missing = RoutesUntilHub(); missing > 0) return Format(Localization::Get("flightlist_airport_unlockinfo"), missing);
    if (!RW_Main::FlightlistOnlyShowGrinds) {
        auto airplane = RW_Main::Chosen();
        auto way = airplane ? OtherWay(*airplane) : std::nullopt;
        return way ? way->why : Localization::Get("flightlist_wait_flight");
    }
    return m_filterHides ? Localization::Get("filter_popup_noresultsmessage") : FlightWords::NextOfOthers();
}

void FlightsContent::DrawRoute(const std::string& airplane, const std::string& hub, const std::vector<std::string>& others) {
    if (m_worldMap) m_worldMap->DrawRoutes(airplane, hub, others);
}
void FlightsContent::ClearRoute() { if (m_worldMap) m_worldMap->DrawOffers(); }
void FlightsContent::LookAtRoute() {
    if (currentTargetState() != TargetState::VISIBLE || !m_selectedAirport) return;
    std::vector<RW_Coordinate> places{*m_selectedAirport};
    auto add = [&](const std::shared_ptr<RW_Airport>& airport) { if (airport) places.push_back(*airport); };
    if (auto flight = std::dynamic_pointer_cast<RW_FlightActivity>(m_selected))
        add(flight->Flight->departureAirport()), add(flight->Flight->arrivalAirport());
    else for (auto& route : RW_Main::SelectedAirRoutes) add(RW_Main::GetAirport(route->AirportOtherID));

    const Node& panelNode = *m_panel->node;
    const Rect list = GetWorldRect(*m_rows->Rectangle()), head = GetWorldRect(*m_weather->node->Rectangle()),
               panel = GetWorldRect(*panelNode.Rectangle());
    m_worldMap->LookAt(places, {{list.max.x, panelNode.ActiveSelf() ? panel.max.y : panel.min.y}, {panel.max.x, head.max.y}});
}

// ---- What offers ask for ----------------------------------------------------------------------------------------------------------------

void FlightsContent::Call(std::function<void(FlightActivityAPI&, Callback<>)> call) {
    const Callback<> refresh{this, [this] {
        m_selected.reset();
        FlightOffer::done();
        GrindActivitiesManager::Instance().RefreshActivities();
        m_worldMap->RefreshAll();
        World::Get().BeforeDraw.Once({this, &FlightsContent::LookAtRoute});                  // the panel has grown
    }};
    call(*ServerPlayFab::current()->flightActivityAPI, ServerWait(refresh).Then(refresh));
}
Callback<> FlightsContent::AndHints(Callback<> done) {
    return {nullptr, [done, map = m_worldMap] {
        done();
        if (map) map->CheckRouteUnlockedOverlays();
    }};
}
void FlightsContent::Pay(int price, std::function<void(FlightActivityAPI&, Callback<>)> call) {
    SpendMoneyContent::CheckStatus(price, {this, [=, this] { Call(call); }});
}
void FlightsContent::GiveUp(const UserContractData& contract) {
    const Callback<> remove{
        this, [this, id = contract.ContractID, event = contract.IsExpired() ? "ContractFail" : "ContractExit", kind = contract.TemplateID] {
            GAEvents::Report(event, kind);
            ClearRoute();
            Call([=, this](FlightActivityAPI& api, Callback<> done) { api.RemoveContract(id, AndHints(done)); });
        }};
    if (contract.IsExpired() || !contract.AirportHub()) return remove();                 // there is nothing to lose
    uiManager()->ShowPopupContentKey({.title = "flightlistpopup_removecontract_title",
                                      .message = "flightlistpopup_removecontract_message",
                                      .positive = "flightlistpopup_removecontract_confirm",
                                      .negative = "flightlistpopup_removecontract_cancel",
                                      .positiveCallback = remove,
                                      .invitesTo = PopupMessage::Answer::NEGATIVE});
}

// In front of the hangar; the map comes back with the same list.
void FlightsContent::OpenFilter() {
    auto page = uiManager()->GetOrLoadContentForCurrentPageFromTemplate<FlightsActivityFilteringContent>();
    if (!page) return;
    FlightActivityFilterData filter;
    filter.LoadStoredDataOrDefault();
    page->Init(filter, {this, [page](const FlightActivityFilterData& confirmed) {
        FlightActivityFilterData stored = confirmed;
        auto& airplanes = stored.filtersSelectedAirplanesIdxs;
        // all, also those that come later
        if (ContainsAll(airplanes, PlayerData::Current()->GetAvailableAirplaneIndexes())) airplanes.clear();
        stored.StoreData();
        page->Hide();
    }});
    page->OnHideStarted.Once(m_worldMap, [map = m_worldMap](UIContent&) { map->Show(); });
    m_worldMap->Hide();
    page->Show();
}

void FlightsContent::EachSecond() {
    if (currentTargetState() == TargetState::VISIBLE && PlayerData::Current()) {
        if (m_nextEnd && RW_Main::TimeUtc.Unix() >= m_nextEnd) RefreshView();            // a contract ran out, or a pilot has landed
        Fill<std::shared_ptr<FlightOffer>>(*m_rows, *m_row, m_offers);
        if (m_selectedAirport) ShowWeather(*m_selectedAirport);
        ShowPanel();
    }
    const bool changed = GrindActivitiesManager::Instance().ReplaceLate();
    if (changed && RW_Main::FlightlistOnlyShowGrinds) m_worldMap->RefreshAll();
}

}  // namespace game
