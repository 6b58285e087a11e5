#include "features/world_map/hub_pins.h"

#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "career/ga_events.h"
#include "career/player_data.h"
#include "features/world_map/rw_flight_manager.h"
#include "services/r_analytics.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(PinAirport, PinBase)

MapAirportPin::MapAirportPin(AirportForAircraftData data, float zoomFrom, float zoomTo, std::string resourceName, bool showAlways)
    : airportForAircraftData(std::move(data)) {
    auto& airport = *airportForAircraftData.airport;
    pinType = Type::MANAGED_AIRPORT;
    Id = MANAGED_AIRPORT_ID_PREFIX + airport.Ident;
    SetCoordinate(airport.Coordinate());
    Angle = float(airport.Orientation);
    ZoomFrom = zoomFrom;
    ZoomTo = zoomTo;
    Title = airport.Name + " " + airport.IataCode + "/" + airport.Ident;
    ResourceName = std::move(resourceName);
    Waypoint = airportForAircraftData.airport;
    ShowAlways = showAlways;
}

std::vector<std::shared_ptr<MapAirportPin>> MapAirportPin::OfHubs() {
    std::vector<std::shared_ptr<MapAirportPin>> pins;
    auto player = PlayerData::Current();
    auto airplane = RW_Main::Chosen();
    if (!player || !airplane) return pins;
    for (auto& airport : RW_Main::ManagedAirports)
        if (auto data = player->GetAirportForAircraftData(airplane->AirplaneID, airport->Ident); data.airport)
            pins.push_back(std::make_shared<MapAirportPin>(std::move(data), 1000.f, 0.f, "PinMGAirport", false));
    return pins;
}

// ---- The view ---------------------------------------------------------------------------------------------------------------------------

void PinAirport::SetData(const MapPinRef& pin) {
    PinBase::SetData(pin);
    auto* hub = dynamic_cast<MapAirportPin*>(pin.get());
    if (!hub) return;
    const auto airplane = RW_Main::Chosen();
    if (airplane && std::exchange(m_airplaneID, airplane->AirplaneID) != airplane->AirplaneID) m_animation->StartAnimation();
    auto& airport = *hub->airportForAircraftData.airport;
    m_titleSmall = airport.IataCode;                   // a second code for the same place would only take the room of others
    m_titleBig = Format("{0} {1}/{2}", airport.Name, airport.IataCode, airport.Ident);
    const AirportState state = hub->airportForAircraftData.airportState;
    node->SetActive(state >= AirportState::ACTIVITY_AVAILABLE);
    float alpha = 1;
    const Chip chip = Describe(hub->airportForAircraftData, alpha);
    m_hasWords = !chip.words.empty();
    m_canvasGroup->SetAlpha(alpha);
    m_dot->SetLook(chip.look && state == AirportState::ACTIVITY_AVAILABLE ? "map.hub.offer" : "map.hub");
    m_chip->node->SetActive(chip.look != nullptr);
    if (!chip.look) return;
    m_chip->SetLook(chip.look);
    m_chipIcon->node->SetActive(chip.icon != nullptr);
    if (chip.icon) m_chipIcon->SetName(chip.icon);
    m_chipText->node->SetActive(!chip.text.empty());
    m_chipText->SetText(m_hasWords ? chip.words : chip.text);
}

PinAirport::Chip PinAirport::Describe(const AirportForAircraftData& data, float& alpha) {
    const bool free = !data.activeContract && !data.activeWorker;
    m_isClickable = true;
    switch (data.airportState) {
    case AirportState::ACTIVITY_AVAILABLE: {
        const size_t offers = data.availableContracts.size() + data.availableActivities.size();
        if (RW_Main::FlightlistOnlyShowGrinds) return offers ? Chip{"chip.amber", nullptr, std::to_string(offers)} : Chip{};
        m_isClickable = free;
        if (!free) alpha = 0.5f;
        if (!offers) return {};
        auto player = PlayerData::Current();
        auto airplane = RW_Main::Chosen();
        if (!player || !airplane || !player->CanOpenAirRouteWithAirplane(airplane->AirplaneID)) alpha = 0.5f;
        return {"chip.amber", nullptr, std::to_string(offers)};
    }
    case AirportState::CONTRACT_IN_PROGRESS: {
        if (!data.activeContract) return {};
        const UserContractData& contract = *data.activeContract;
        if (contract.IsCompleted()) return {"chip.green", "gift", {}};
        const std::string done = Format("{0}/{1}", contract.GetActivitiesCompletedCount(), int(contract.SlotActivities().size()));
        return contract.IsExpired() ? Chip{"chip.red", "clock-alert", done} : Chip{"chip.cyan", "airplane", done};
    }
    case AirportState::WORKER_AVAILABLE:
        m_isClickable = !data.activeContract;
        if (!m_isClickable) alpha = 0.5f;
        return {"chip.blue", "account-plus", {}, Localization::Get(LocalizationKeys::Worldmap::AssignWorker)};
    case AirportState::WORKER_IN_PROGRESS:
        if (data.activeWorker && data.activeWorker->IsCollectable()) return {"chip.green", "gift", {}};
        return {"chip.blue", "account", {}, Localization::Get(LocalizationKeys::Worldmap::WorkerInProgress)};
    default: return {};
    }
}

void PinAirport::RefreshLabel(float refSize) {
    const bool near = refSize < ZOOM_SIZE_THRESHOLD;
    Title->SetText(near ? m_titleBig : m_titleSmall);
    if (m_hasWords) m_chipText->node->SetActive(near);
}

// A drag that begins here moves the map all the same, and its end is no tap on the map.
void PinAirport::OnPointerDown(PointerEvent&) { if (mapManager) mapManager->mapMove->InputStartedOnAirport = true; }

void PinAirport::OnButtonClicked() {
    auto* hub = dynamic_cast<MapAirportPin*>(m_mapPin.get());
    if (!hub || mapManager->mapMove->IsDragging()) return;
    if (!m_isClickable)                                // the chosen airplane is under way from another one
        return ApplicationContext::current()->ui()->ShowToastMessage("timer-sand", Localization::Get("flightlist_others_wait"));
    auto& airport = hub->airportForAircraftData.airport;
    RW_Main::Airport = airport;
    RW_Main::Flight = nullptr;
    auto flights = mapManager->node->Get<RW_FlightManager>();
    if (flights && flights->MapListManager) flights->MapListManager->ShowAirportActivities(airport);
    RAnalytics::DesignEvents("MAP", "HubChoose", airport->Ident, GAEvents::PlayerLevel());           // a closed hub has no key
}

}  // namespace game
