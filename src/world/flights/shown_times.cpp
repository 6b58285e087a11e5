#include "world/flights/shown_times.h"

#include "world/rw_main.h"

namespace game {

static bool IsFree() { return RW_Main::Activity && RW_Main::Activity->IsFreeFlightActivity; }

DateTime ShownDeparture() {
    const RW_Flight& flight = *RW_Main::Flight;
    return IsFree() ? flight.departureAirport()->GetLocalDateTime(flight.departureDate) : flight.departureTerminalDateLocal;
}
DateTime ShownArrival() {
    const RW_Flight& flight = *RW_Main::Flight;
    return IsFree() ? flight.arrivalAirport()->GetLocalDateTime(flight.arrivalDate) : flight.arrivalTerminalDateLocal;
}

}  // namespace game
