#pragma once
#include "model/player_records.h"

// Flights, and the slots that offer those for other airlines.
namespace game {

struct SlotRequest { int SlotID = 0; FIELDS(SlotID) };
struct AssignRequest { std::string AssignActivities; FIELDS(AssignActivities) };     // JSON: a list of SlotActivity
struct StartFlightRequest {
    std::string FlightID;
    int SlotID = -1;                                  // -1: an exam, a charter, free or event flight
    std::string LicenseID, CarrierID;
    RW_FlightActivityType ActivityType{};
    std::string DepartureAirport, ArrivalAirport;
    int64_t StartDate = 0;
    bool Simulation = false, IsVCSReward = false;     // without help; paid in soft currency
    int VersionNumber = 0;
    FIELDS(FlightID, SlotID, LicenseID, CarrierID, ActivityType, DepartureAirport, ArrivalAirport, StartDate, Simulation, IsVCSReward,
        VersionNumber)
};
struct EndFlightRequest {
    std::string FlightID;
    int SlotID = -1, PPReward = 0, SoftReward = 0;
    bool CrashResult = false;
    int FlightDuration = 0;                           // seconds
    bool PerfectReward = false;
    std::string FlightParams;                         // JSON: how well each part was flown
    Json Scores;
    FIELDS(FlightID, SlotID, PPReward, SoftReward, CrashResult, FlightDuration, PerfectReward, FlightParams, Scores)
};
struct AdsBonusRequest { std::string FlightID; int Reward = 0, AdsReward = 0; FIELDS(FlightID, Reward, AdsReward) };
struct SlotsResult { std::optional<std::vector<SlotRecord>> Slots; FIELDS(Slots) };
struct EndExamRequest { std::string LicenseID, LicenseFlightResult; FIELDS(LicenseID, LicenseFlightResult) };       // "1": passed
struct EndPracticeRequest { std::string LicenseID; bool WasSuccessful = false; FIELDS(LicenseID, WasSuccessful) };
struct FreeFlightRequest {
    std::string AircraftId, StartAirportId, DestinationAirportId, LicenseId;         // the last is a licence's name
    RW_FlightActivityType ActivityType{};
    FIELDS(AircraftId, StartAirportId, DestinationAirportId, LicenseId, ActivityType)
};
struct EndFreeFlightRequest {
    float FlightDuration = 0;
    bool IsCrash = false, PerfectReward = false;
    FIELDS(FlightDuration, IsCrash, PerfectReward)
};

}  // namespace game
