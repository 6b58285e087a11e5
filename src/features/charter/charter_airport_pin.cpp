#include "features/charter/charter_airport_pin.h"

#include "career/ga_events.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/world_map/rw_flight_manager.h"
#include "services/r_analytics.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(CharterAirportPin, PinBase)

MapCharterAirportPin::MapCharterAirportPin(const std::shared_ptr<RW_Airport>& airport) : airport(airport) {
    pinType = Type::CHARTER_AIRPORT;
    Id = MANAGED_AIRPORT_ID_PREFIX + airport->Ident;
    SetCoordinate(airport->Coordinate());
    ZoomFrom = 1000;
    Title = airport->IataCode;                         // as hubs that are seen from afar
    ResourceName = "PinCharterAirport";
    Waypoint = airport;
}
std::vector<std::shared_ptr<MapCharterAirportPin>> MapCharterAirportPin::OfFleet() {
    std::vector<std::shared_ptr<MapCharterAirportPin>> pins;
    auto& fleet = CharterFleetManager::Instance();
    for (auto& one : fleet.AllAirports())
        if (auto airport = fleet.ActivitiesAt(one.airportId) ? RW_Main::GetAirport(one.airportId) : nullptr)
            pins.push_back(std::make_shared<MapCharterAirportPin>(airport));
    return pins;
}

void CharterAirportPin::SetData(const MapPinRef& pin) {
    PinBase::SetData(pin);
    auto* place = dynamic_cast<MapCharterAirportPin*>(pin.get());
    if (!place) return;
    auto& fleet = CharterFleetManager::Instance();
    const bool ready = fleet.ReadyActivitiesAt(place->airport->Ident) > 0, chosen = fleet.SelectedAirport == place->airport;
    m_dot->SetLook(ready ? "map.hub.offer" : "map.hub");
    m_animation->node->Get<Box>()->SetLook(chosen ? "map.ring" : "map.target");
    const std::string airplane = fleet.SelectedAirplane() ? fleet.SelectedAirplane()->airplaneId : "";
    if (chosen) {
        m_animation->Kill();
        m_animation->node->Get<CanvasGroup>()->SetAlpha(1);
        m_animation->node->SetLocalScale(Vec3(1));
    } else if (ready && std::exchange(m_airplaneID, airplane) != airplane) m_animation->Play();
    else if (!m_animation->Playing()) m_animation->node->Get<CanvasGroup>()->SetAlpha(0);
}

// A drag that begins here moves the map all the same, and its end is no tap on the map.
void CharterAirportPin::OnPointerDown(PointerEvent&) { if (mapManager) mapManager->mapMove->InputStartedOnAirport = true; }

void CharterAirportPin::OnButtonClicked() {
    auto* place = dynamic_cast<MapCharterAirportPin*>(m_mapPin.get());
    if (!place || mapManager->mapMove->IsDragging()) return;
    RW_Main::Flight.reset();
    if (auto flights = mapManager->node->Get<RW_FlightManager>(); flights && flights->MapListManager)
        flights->MapListManager->ShowAirportActivities(place->airport);
    const std::string& ident = place->airport->Ident;
    const bool open = CharterFleetManager::Instance().ReadyActivitiesAt(ident) > 0;      // else it rests for some hours
    RAnalytics::DesignEvents("MAP", open ? "HubChoose" : "HubChooseClosed", ident, GAEvents::PlayerLevel());
}

}  // namespace game
