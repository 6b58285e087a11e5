#pragma once
#include "model/player_records.h"

// The charter fleet.
namespace game {

struct CharterAirplaneRequest { std::string AirplaneId; int RefillType = 0, Amount = 0; FIELDS(AirplaneId, RefillType, Amount) };
struct CharterOptionRequest { std::string OptionId; FIELDS(OptionId) };
struct CharterAirportRequest { std::string AirportId, AirplaneId; FIELDS(AirportId, AirplaneId) };
// grade 0: crashed
struct CharterFlightRequest {
    std::string FlightId;
    float FlightDuration = 0, Grade = 0;
    bool Perfect = false;                              // with help, too, which never has the full grade
    FIELDS(FlightId, FlightDuration, Grade, Perfect)
};
struct CharterLicenseRequest {
    std::string LicenseId;
    bool IsSuccess = false;
    std::optional<std::vector<UserConsumableData>> Consumables;          // for a shorter wait; none: an advertisement was watched
    FIELDS(LicenseId, IsSuccess, Consumables)
};

}  // namespace game
