#include "world/flights/shown_times.h"

#include "foundation/date_time_extensions.h"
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

static bool IsCharter() { return RW_Main::Activity && RW_Main::Activity->IsCharterActivity; }
std::string ReadDeparture() { return IsCharter() ? ToUtcString(RW_Main::Flight->departureDate) : ToTimeZoneString(ShownDeparture()); }
std::string ReadArrival() { return IsCharter() ? ToUtcString(RW_Main::Activity->PlannedArrival) : ToTimeZoneString(ShownArrival()); }

}  // namespace game
