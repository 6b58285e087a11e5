#pragma once
#include "world/flights/rw_flight_activity.h"

namespace game {

struct EventFlight {
    // The flight that a task of a live event asks for. None when the world has no such airports.
    static std::shared_ptr<RW_FlightActivity> Compose(const std::string& airplaneId, const std::shared_ptr<EventTaskModel>& task);

    // What it is like where one flies, and whether the sun shines there then.
    static std::shared_ptr<RW_Weather> Weather(const EventTaskModel& task);
};

}  // namespace game
