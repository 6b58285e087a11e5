#include "pages/charter/charter_map_content.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "career/ga_events.h"
#include "features/skins/airplane_portrait.h"
#include "pages/charter/charter_airplanes_content.h"
#include "pages/charter/charter_licenses_content.h"
#include "pages/flight_words.h"
#include "pages/hangar_stand.h"
#include "pages/hub/airport_view.h"
#include "pages/menu/top_menu_content.h"
#include "services/r_analytics.h"
#include "ui/effects/switchers.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(CharterAirplaneCard)
COMPONENT(CharterFleetAircraftSelectionContent, UIContent)
COMPONENT(CharterFleetWorldMapContent, WorldMapContentBase)


// ---- The row of airplanes ---------------------------------------------------------------------------------------------------------------

void CharterAirplaneCard::Setup(const CharterFleetManager::CharterPlane& airplane) {
    m_airplane = airplane;
    const bool mine = airplane->IsBought(), chosen = Fleet().SelectedAirplane() == airplane;
    node->Get<Box>()->SetLook(chosen ? "cell.chosen" : "cell");
    m_picture->SetSprite(Resources::Load<Sprite>(FlightWords::AirplanePicture(airplane->airplaneId)));
    AirplanePortrait::ShowWorn(m_picture, airplane->airplaneId);
    m_picture->node->Get<ColorSwitcher>()->SetSwitched(!mine);
    m_name->SetText(airplane->airplaneName);
    m_letters->Init(airplane);
    m_tank->node->SetActive(mine);
    m_tank->InitDisplay(*airplane->Tank);
    m_refuel->SetData(airplane);
    if (!chosen) m_refuel->node->SetActive(false);
    m_get->node->SetActive(!mine);
    m_get->SetLabelString(PriceOf(*airplane));
    const Callback<> choose{this, [this] { node->GetAbove<CharterFleetAircraftSelectionContent>()->Choose(m_airplane->airplaneId); }};
    m_get->Init(choose);
    node->Get<UIBaseButton>()->Init(choose);
}

void CharterFleetAircraftSelectionContent::ContentDidLoad() {
    Fleet().Changed.Add(this, [this] { if (currentTargetState() == TargetState::VISIBLE) Refresh(); });
}
void CharterFleetAircraftSelectionContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    Refresh();
    for (auto& card : m_cards->Children())
        if (card->Get<CharterAirplaneCard>()->Airplane() == Fleet().SelectedAirplane()) m_scrollRectFocus->CenterOnItem(*card->Rectangle());
}
void CharterFleetAircraftSelectionContent::Refresh() {
    auto airplanes = Fleet().GetAllCharterAirplanes();
    std::erase_if(airplanes, [](auto& airplane) { return airplane->isCargo; });
    Fill<CharterFleetManager::CharterPlane>(*m_cards, *m_card, airplanes);
}
void CharterFleetAircraftSelectionContent::Choose(const std::string& airplaneId) {
    Hide();
    if (Fleet().IsAirplaneBought(airplaneId)) m_map->SelectAircraft(airplaneId);
    else CharterFleetLicensesContent::Open(*m_map, airplaneId);
}
void CharterFleetAircraftSelectionContent::Close() {
    Hide();
    m_map->OpenFirstAirport();
}
void CharterFleetAircraftSelectionContent::OnHangar() {
    Hide();
    m_map->GoToHangar();
}

// ---- The map ----------------------------------------------------------------------------------------------------------------------------

void CharterFleetWorldMapContent::Open(UIContent& from, const std::string& airplaneId) {
    auto airplane = airplaneId.empty() ? Fleet().NextToFly() : Fleet().GetCharterAirplane(airplaneId);
    if (!airplane) return CharterFleetAirplanesContent::Open(from);
    Fleet().SetSelectedAirplane(airplane->airplaneId);
    auto map = from.uiManager()->GetOrLoadContentForCurrentPageFromTemplate<CharterFleetWorldMapContent>("CharterFleetWorldMapContent");
    if (!map) return;
    from.Hide();
    map->Show();
}
void CharterFleetWorldMapContent::ContentDidLoad() {
    m_flights = uiManager()->GetOrLoadContentForCurrentPageFromTemplate<CharterFlightsContent>("CharterFlightsContent");
    m_flights->SetMap(*this);
    LoadMap({m_flights.Get(), *m_flights});
    m_selection = uiManager()->GetOrLoadContentForCurrentPageFromTemplate<CharterFleetAircraftSelectionContent>(
        "CharterFleetAircraftSelectionContent");
    m_selection->SetMap(*this);
    auto fade = [this](bool show) { return [this, show](auto&) { Tweens::Fade(m_more, show, 0.16f), m_more->SetBlocksRaycasts(show); }; };
    m_selection->OnShowStarted.Add(this, fade(false));
    m_selection->OnHideStarted.Add(this, fade(true));
    Fleet().Changed.Add(this, [this] { if (currentTargetState() == TargetState::VISIBLE) RefreshPins(); });
    Every(1, 1, &CharterFleetWorldMapContent::ShowExams, Clock::Real);   // he studies on
}
void CharterFleetWorldMapContent::ShowExams() { m_exams->SetCount(Fleet().AvailableLicensesNumber()); }

void CharterFleetWorldMapContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    Fleet().AirplanesShown();
    ShowExams();
    Master::ReleaseInGameResources();
    RW_Main::Flight.reset();
    auto& top = TopMenuContent::Of(*uiManager());
    top.SetPageInfoKey("page_home_charter");
    top.SetBackButton({this, &CharterFleetWorldMapContent::ContentBackNavigation});
    top.Show();
    m_flightManager->Show();
    Map().SetState(MapManager::MapState::Charter);
    Map().SetMapMaterial(Map().State());
    Map().SetMyRoutesVisible(false);
    HangarStand::SetVisible(false);
    if (auto airplane = Fleet().SelectedAirplane() ? Fleet().SelectedAirplane() : Fleet().GetFirstAirplaneBought())
        SelectAircraft(airplane->airplaneId);
}
void CharterFleetWorldMapContent::ContentWillDisappear() {
    m_flights->Hide();
    m_selection->Hide();
    m_flightManager->Hide();
    HangarStand::SetVisible(!AirportView::IsLoaded());
}
bool CharterFleetWorldMapContent::ContentBackNavigation() {
    if (AirportView::IsLoaded()) return CloseAirportView(), true;
    const bool hasOpenedOne = m_flights->currentTargetState() == TargetState::VISIBLE && Fleet().SelectedAirport != m_openedUnasked;
    if (hasOpenedOne) return m_flights->Close(), true;
    Hide();
    if (auto home = uiManager()->GetOrLoadContentForCurrentPageFromTemplate("HomeContent")) home->Show();
    return true;
}

void CharterFleetWorldMapContent::SelectAircraft(const std::string& airplaneId) {
    Fleet().SetSelectedAirplane(airplaneId);
    m_airplane->SetInfo(Fleet().SelectedAirplane());
    RefreshPins();
    Fleet().GetCharterAirplaneActivities(airplaneId, {this, &CharterFleetWorldMapContent::OpenFirstAirport});
}
// Where he was, as long as there is something to fly.
void CharterFleetWorldMapContent::OpenFirstAirport() {
    if (currentTargetState() != TargetState::VISIBLE) return;
    auto ready = [](const std::string& ident) { return Fleet().ReadyActivitiesAt(ident) > 0; };
    const auto& all = Fleet().AllAirports();
    m_openedUnasked = Fleet().SelectedAirport;
    if (!m_openedUnasked || !ready(m_openedUnasked->Ident)) {
        const auto first = std::ranges::find_if(all, ready, &CharterFleetAirportData::airportId);
        m_openedUnasked = first == all.end() ? nullptr : RW_Main::GetAirport(first->airportId);
    }
    if (m_openedUnasked) m_flights->ShowAirportActivities(m_openedUnasked);
}

void CharterFleetWorldMapContent::LookAtWay(const CharterActivityData& flight) {
    auto from = RW_Main::GetAirport(flight.departureAirportId), to = RW_Main::GetAirport(flight.destinationAirportId);
    if (from && to) LookAtPlaces({*from, *to});
}
void CharterFleetWorldMapContent::LookAtPlaces(const std::vector<RW_Coordinate>& places) {
    const float unit = float(Screen::height) / 1080;   // pixels; the flight's panel, the airplane's and the top bar keep the rest
    LookAt(places, {{270 * unit, 260 * unit}, {float(Screen::width) - 740 * unit, float(Screen::height) - 190 * unit}});
}

void CharterFleetWorldMapContent::ToggleAirplanes() {
    if (m_selection->currentTargetState() == TargetState::VISIBLE) return m_selection->Close();
    m_flights->Close();
    m_selection->ShowImmediately();
}
void CharterFleetWorldMapContent::GoToHangar() {
    RAnalytics::DesignEvents("MAP", "Hangar", "Small", GAEvents::PlayerLevel());
    CharterFleetAirplanesContent::Open(*this, Fleet().SelectedAirplane() ? Fleet().SelectedAirplane()->airplaneId : "");
}

}  // namespace game
