#include "pages/hub/world_map_content.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "backend/client/license_api.h"
#include "career/player_data.h"
#include "features/activities/contracts_generator.h"
#include "pages/flight_words.h"
#include "pages/hangar_stand.h"
#include "pages/flights/flights_content.h"
#include "pages/menu/top_menu_content.h"
#include "services/r_analytics.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(WorldMapContent, UIContent)

WorldMapContent& WorldMapContent::Of(UIManager& ui) { return *ui.GetOrLoadContentForCurrentPageFromTemplate<WorldMapContent>(); }

static std::shared_ptr<AirplaneData> Chosen() { return RW_Main::GetFlightAirplane(RW_Main::ProgressionType::Main); }

void WorldMapContent::ContentDidLoad() {
    Node& map = Instantiate("UI/HubMap");
    m_flightManager = map.Get<RW_FlightManager>();
    m_flights = uiManager()->GetOrLoadContentForCurrentPageFromTemplate<FlightsContent>();
    m_flights->SetMap(*this);
    m_flightManager->Init({m_flights.Get(), *m_flights});
    m_flightManager->Hide();
    if (MenuExit) {
        Map().mapMove->refCamera->node->SetPosition(MenuExit->first);
        Map().ZoomImmediate(MenuExit->second);
    } else if (auto hub = GetAirportForMapZoom()) Map().ZoomImmediate(*hub, 200);

    PlayerData::RouteUpdated.Add(this, &WorldMapContent::RefreshRoutes);
    PlayerData::MaxRouteUpdated.Add(this, &WorldMapContent::RefreshRoutes);
    PlayerData::AirportsUpdated.Add(this, [this](auto&) { RefreshAll(); });
    LicenseAPI::LicenseCompleted.Add(this, &WorldMapContent::RefreshAll);
    ContractsGenerator::Instance().OnContractsUpdated.Add(this, &WorldMapContent::RefreshAll);
}
void WorldMapContent::ContentWillBeUnloaded() {}
void WorldMapContent::ContentWillUnload() {
    if (!m_flightManager) return;
    MenuExit = {Map().mapMove->refCamera->node->Position(), Map().ActualZoom()};
    m_flightManager->Dispose();
    m_flightManager->node->Destroy();
}

void WorldMapContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    Master::ReleaseInGameResources();
    auto& top = TopMenuContent::Of(*uiManager());
    top.SetBackButton({this, &WorldMapContent::ContentBackNavigation});
    top.Show();
    m_flightManager->Show();
    HangarStand::SetVisible(false);
    RefreshAll();
    if (!m_flights->ShowPreviousList()) LookAtOffers();
}
void WorldMapContent::ContentWillDisappear() {
    m_flights->Hide();
    m_flightManager->Hide();
    HangarStand::SetVisible(true);
}

bool WorldMapContent::ContentBackNavigation() {
    if (m_airplanes->ActiveSelf()) return m_airplanes->SetActive(false), true;
    if (m_flights->currentTargetState() == TargetState::VISIBLE) return m_flights->Close(), true;
    Hide();
    if (auto home = uiManager()->GetContentByName("HomeContent")) home->Show();
    return true;
}

// ---- What it shows ----------------------------------------------------------------------------------------------------------------------

void WorldMapContent::RefreshAll() {
    if (currentTargetState() != TargetState::VISIBLE || !PlayerData::Current()) return;
    const bool others = RW_Main::FlightlistOnlyShowGrinds;
    m_flightManager->LoadDefaultMapPins();
    Map().SetState(others ? MapManager::MapState::OtherAirlines : MapManager::MapState::Normal);
    Map().SetMapMaterial(Map().State());
    Map().SetMyRoutesVisible(!others);
    RefreshHeader();
    RefreshRoutes();
    RefreshAirplanes();
    m_flights->RefreshView();
}

void WorldMapContent::RefreshHeader() {
    const bool others = RW_Main::FlightlistOnlyShowGrinds;
    TopMenuContent::Of(*uiManager()).SetPageInfoKey(others ? "flightlist_grind_title" : "home_flight_title");
    m_ownAirline->SetActive(!others);
    m_toggle->SetText(others ? PlayerData::Current()->userAirlineData ? PlayerData::Current()->userAirlineData->DisplayName()
                                                                      : Localization::Get("home_flight_title")
                             : Localization::Get("flightlist_grind_title"));
    m_toggle->SetIcon(others ? "airplane" : "account-multiple");
    m_toggleBadge->SetCount(int(others ? RW_Main::Contracts.size() : RW_Main::ActivitiesList.size()));
    auto airplane = Chosen();
    if (!airplane) return;
    m_airplaneName->SetText(airplane->AirplaneName);
    m_airplaneNote->SetText(FlightWords::Status(*airplane));
    m_airplanePicture->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(airplane->AirplaneID)));
}

void WorldMapContent::RefreshRoutes() {
    auto player = PlayerData::Current();
    if (!player) return;
    const int routes = int(player->userAirRoutes.size()), most = std::max(player->userMaxAirRouteNumber, 1);
    m_routes->SetText(Format("{0} / {1}", routes, most));
    m_routeProgress->SetProgressBarAnimated(routes, most);
}

void WorldMapContent::ShowOwnPanels(bool show) {
    Tweens::Fade(m_panels, show, 0.16f);
    m_panels->SetBlocksRaycasts(show);
    if (show) RefreshHeader();
}

// ---- The row of airplanes ---------------------------------------------------------------------------------------------------------------

void WorldMapContent::ToggleAirplanes() {
    m_airplanes->SetActive(!m_airplanes->ActiveSelf());
    RAnalytics::DesignEvents("MAP", "OpenPlaneMenu", GAEvents::PlayerLevel());
}
void WorldMapContent::RefreshAirplanes() {
    m_airplaneRows->Clear();
    for (auto& airplane : PlayerData::Current()->GetUnlockedAirplanes()) {
        Node& row = Instantiate(*m_airplaneRow, m_airplaneRows.Get());
        row.Get<Caption>()->SetText(airplane->AirplaneName);
        row.Get<Box>()->SetLook(airplane == Chosen() ? "cell.chosen" : "cell");
        row.Find("Picture")->Get<Image>()->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(airplane->AirplaneID)));
        row.Find("Badge")->Get<CountBadge>()->SetCount(PlayerData::Current()->GetAirplaneContractAvailableCount(airplane->AirplaneID));
        row.Get<Button>()->clicked.Add(this, [this, id = airplane->AirplaneID] { SelectAircraft(id); });
    }
}
void WorldMapContent::SelectAircraft(const std::string& aircraftID) {
    RW_Main::Airport.reset();
    RW_Main::Flight.reset();
    RW_Main::SetFlightAirplane(Datasets::current()->GetAirplane(aircraftID), RW_Main::ProgressionType::Main);
    RAnalytics::DesignEvents("MAP", "PlaneChoose", aircraftID, GAEvents::PlayerLevel());
    m_airplanes->SetActive(false);
    m_flights->Close();
    RefreshAll();
    LookAtOffers();
}

// ---- Own airline and others -------------------------------------------------------------------------------------------------------------

void WorldMapContent::OnToggleOtherAirlines() {
    RW_Main::Airport.reset();
    RW_Main::FlightlistOnlyShowGrinds = !RW_Main::FlightlistOnlyShowGrinds;
    RW_Main::FlightlistAllAirplanes = RW_Main::FlightlistOnlyShowGrinds;
    if (RW_Main::FlightlistOnlyShowGrinds) RAnalytics::DesignEvents("MAP", "OtherFlightsChoose", GAEvents::PlayerLevel());
    m_airplanes->SetActive(false);
    m_flights->Close();
    RefreshAll();
    LookAtOffers();
}

void WorldMapContent::ShowAirportActivities(const std::shared_ptr<RW_Airport>& airport) {
    if (airport) m_flights->ShowAirportActivities(airport);
}

std::shared_ptr<RW_Airport> WorldMapContent::GetAirportForMapZoom() const {
    auto airplane = Chosen();
    auto player = PlayerData::Current();
    if (!airplane || !player) return {};
    if (auto contract = player->GetContractInProgress(airplane->AirplaneID)) return contract->AirportHub();
    if (auto worker = player->GetWorkerInProgress(airplane->AirplaneID)) return worker->AirportHub();
    std::vector<std::pair<std::string, int>> hubs;     // with how many offers, in the order in which they come
    auto count = [&](const std::string& ident) {
        auto known = std::ranges::find(hubs, ident, [](auto& hub) { return hub.first; });
        if (known == hubs.end()) hubs.emplace_back(ident, 1); else ++known->second;
    };
    if (RW_Main::FlightlistOnlyShowGrinds)
        for (auto& flight : RW_Main::ActivitiesList) count(flight->UserSlot ? flight->UserSlot->AirportID : "");
    else for (auto& contract : RW_Main::Contracts) if (contract->AirplaneID == airplane->AirplaneID) count(contract->AirportHubID);
    if (!hubs.empty())
        if (auto best = RW_Main::GetAirport(std::ranges::max_element(hubs, {}, [](auto& hub) { return hub.second; })->first)) return best;
    return player->userAirports.empty() ? nullptr : player->userAirports[0];
}
void WorldMapContent::LookAtOffers() { if (auto hub = GetAirportForMapZoom()) Map().ZoomDx(*hub, 160); }

}  // namespace game
