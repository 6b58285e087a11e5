#pragma once
#include "model/player_records.h"

// The charter fleet.
namespace game {

struct CharterAirplaneRequest { std::string AirplaneId; FIELDS(AirplaneId) };
struct CharterOptionRequest { std::string OptionId; FIELDS(OptionId) };
struct CharterRefillRequest { std::string AirplaneId; int RefillType = 0; FIELDS(AirplaneId, RefillType) };
struct CharterFuelRequest { std::string AirplaneId; int Amount = 0; FIELDS(AirplaneId, Amount) };

struct CharterAirportRequest { std::string AirportId, AirplaneId; FIELDS(AirportId, AirplaneId) };
struct CharterCooldownRequest { std::string AirplaneId, AirportId; FIELDS(AirplaneId, AirportId) };
struct CharterFlightRequest { std::string FlightId; FIELDS(FlightId) };
struct FlownCharterRequest {
    std::string FlightId;
    float FlightDuration = 0, Grade = 0;               // seconds; 0: crashed
    bool Perfect = false;                              // with help, too, which never has the full grade
    FIELDS(FlightId, FlightDuration, Grade, Perfect)
};

struct CharterLicenseRequest { std::string LicenseId; FIELDS(LicenseId) };
struct CharterExamRequest { std::string LicenseId; bool IsSuccess = false; FIELDS(LicenseId, IsSuccess) };
struct CharterWaitRequest {
    std::string LicenseId;
    std::optional<std::vector<UserConsumableData>> Consumables;          // none: an advertisement was watched
    FIELDS(LicenseId, Consumables)
};

}  // namespace game
