#include "features/world_map/pin_selected_info.h"

#include "aircraft/aircraft.h"
#include "backend/titledata/datasets.h"
#include "foundation/date_time_extensions.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(PinSelectedInfo)

void PinSelectedInfo::Show(bool on) {
    if (m_canvasgroup) m_canvasgroup->SetAlpha(on), m_canvasgroup->SetBlocksRaycasts(on);
}

void PinSelectedInfo::Repaint() {
    const auto flight = RW_Main::Flight;
    const auto activity = flight ? flight->FlightActivity.lock() : nullptr;
    const auto from = flight ? flight->departureAirport() : nullptr, to = flight ? flight->arrivalAirport() : nullptr;
    const bool shown = from && to && flight->Aircraft() && !(activity && activity->isSelectable());
    Show(shown);
    if (!shown || !m_mapManager) return;
    node->SetLocalPosition(m_mapManager->CalculatePinPosition360(flight->Latitude, flight->Longitude));
    m_speed->SetText(Format("{0:0}\u00a0kn", flight->speed / Knot));
    m_altitude->SetText(Format(Culture::Device(), "{0:N0}\u00a0ft", flight->altitude / Foot));
    const std::string type = flight->AircraftID();
    const auto titles = Datasets::current();
    const auto sold = titles ? titles->GetAirplane(type) : nullptr;
    m_airplaneImage->SetSprite(Aircraft::Drawing(flight->Aircraft()->ID, *flight->airlineData()));
    m_airplaneName->SetText(sold ? sold->AirplaneName : flight->Aircraft()->title);
    m_flightNumber->SetText(flight->CarrierAndNumber());
    auto city = [](const RW_Airport& airport) { return airport.City.empty() ? airport.Name : airport.City; };
    const DateTime leaves = flight->departureTerminalDateLocal(), arrives = flight->arrivalTerminalDateLocal();
    m_departureAirportCode->SetText(from->IataCode);
    m_departureAirportLocation->SetText(city(*from));
    m_departureAirportTime->SetText(ToTimeZoneString(leaves));
    m_arrivalAirportCode->SetText(to->IataCode);
    m_arrivalAirportLocation->SetText(city(*to));
    m_arrivalAirportTime->SetText(ToTimeZoneString(arrives, leaves));
}

}  // namespace game
