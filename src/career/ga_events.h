#pragma once
#include "world/flights/rw_flight_activity.h"

namespace game {

// Who did it, for reports of what players do.
struct GAEvents {
    static std::string PlayerLevel(), HubCount();
    static std::string GetCurrentMainView();           // what he looks at: "Map", "Hangar", "Home", "Other"
    static std::string ActivityId(const RW_FlightActivity& activity) { return activity.Flight ? activity.Flight->flightID : ""; }
};

}  // namespace game
