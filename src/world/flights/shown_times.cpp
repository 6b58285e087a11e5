/*
 * Gives the departure and arrival of the flown flight as local dates and as text, with charter
 * arrivals taken from the activity's plan instead of from the flight.
 */
#include "world/flights/shown_times.h"

#include "foundation/date_time_extensions.h"
#include "world/rw_main.h"

namespace game {

// The activity's flight wins over the main one; with neither set there is nothing to dereference.
static const RW_Flight& Flown() { return RW_Main::Activity ? *RW_Main::Activity->Flight : *RW_Main::Flight; }
static bool IsCharter() { return RW_Main::Activity && RW_Main::Activity->IsCharterActivity; }

DateTime ShownDeparture() { return Flown().departureTerminalDateLocal(); }
DateTime ShownArrival() {
    const RW_Flight& flight = Flown();
    if (IsCharter()) return flight.arrivalAirport()->GetLocalDateTime(RW_Main::Activity->PlannedArrival);
    return flight.arrivalTerminalDateLocal();
}

std::string ReadDeparture() { return IsCharter() ? ToUtcString(Flown().departureDate) : ToTimeZoneString(ShownDeparture()); }
std::string ReadArrival() { return IsCharter() ? ToUtcString(RW_Main::Activity->PlannedArrival) : ToTimeZoneString(ShownArrival()); }
// Needs a current activity, because its type decides which date is read.
std::string ReadOwnPart() { return RW_FlightActivityEnum::HasLanding(RW_Main::Activity->Type) ? ReadArrival() : ReadDeparture(); }

}  // namespace game
