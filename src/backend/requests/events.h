#pragma once
#include "model/events.h"
#include "model/player_records.h"

// Live events. An assignment is the player's part in one.
namespace game {

struct EventsRequest { std::vector<int64_t> EventIds; FIELDS(EventIds) };            // none: all
struct EventRequest { int64_t EventId = 0; FIELDS(EventId) };
struct EventAssignmentRequest { int64_t EventAssignmentId = 0; FIELDS(EventAssignmentId) };
struct EventLeaderboardRequest {
    int64_t EventAssignmentId = 0;
    int Offset = 0, Limit = 0;                        // from which place, from 0, and how many
    FIELDS(EventAssignmentId, Offset, Limit)
};
struct EventNeighboursRequest {
    int64_t EventAssignmentId = 0;
    int Above = 4, Below = 5;                         // so many before and after the player
    FIELDS(EventAssignmentId, Above, Below)
};
struct EventAirplaneRequest { int64_t EventAssignmentId = 0; std::string AirplaneId; FIELDS(EventAssignmentId, AirplaneId) };
struct EventRefillRequest {
    int64_t EventAssignmentId = 0;
    std::string AirplaneId;
    int64_t Amount = 0;                               // service points
    FIELDS(EventAssignmentId, AirplaneId, Amount)
};
struct EventToolboxesRequest {
    int64_t EventAssignmentId = 0;
    std::string AirplaneId;
    std::vector<UserConsumableData> Toolboxes;
    FIELDS(EventAssignmentId, AirplaneId, Toolboxes)
};
struct EventTaskRequest {
    int64_t EventAssignmentId = 0, TaskId = 0;
    std::string AirplaneId;
    FIELDS(EventAssignmentId, TaskId, AirplaneId)
};
struct EventScoreRequest {
    struct Flight {
        float FlightDuration = 0;                     // seconds
        Json FlightParams, FlightScores;              // how it was flown, in detail
        FIELDS(FlightDuration, FlightParams, FlightScores)
    };
    int64_t EventAssignmentId = 0;
    std::string AirplaneId;
    int64_t TaskId = 0;
    float Grade = 0;                                  // 0 to 1; 0: it failed
    Flight FlightData;
    FIELDS(EventAssignmentId, AirplaneId, TaskId, Grade, FlightData)
};
struct EventBoostersRequest {
    int64_t EventAssignmentId = 0, TaskId = 0;
    bool Insurance = false, Capacity = false;
    FIELDS(EventAssignmentId, TaskId, Insurance, Capacity)
};
struct EventSpendingsRequest {
    std::optional<std::string> EventCode;             // none: all of them
    bool ClaimRewards = false;
    FIELDS(EventCode, ClaimRewards)
};

}  // namespace game
