#pragma once
#include "engine/engine.h"

namespace game {

// A load to be dropped on the way.
struct TaskCargoData {
    int Time = 0;                                      // seconds for all of it
    std::vector<Vec3> DropPoints;                      // latitude, longitude, feet. At the first one the flight begins
    FIELDS(Time, DropPoints)
};

// What a live event asks of a flight.
class EventTaskModel {
public:
    int64_t Id = 0;
    std::shared_ptr<TaskCargoData> Cargo;              // none: an ordinary flight
    FIELDS(Id, Cargo)
};

}  // namespace game
