#pragma once
#include "model/career.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

struct LeaderboardEntry;

// Who did what, for reports of what players do.
struct GAEvents {
    static std::string PlayerLevel(), HubCount();
    static std::string GetCurrentMainView();           // what he looks at: "Map", "Hangar", "Home", "Other"
    static std::string GetRawCurrentMainView();        // the page or popup on top
    static const char* GetEventFromStatus(LicenseStatus status);         // he goes from the map to that licence
    static std::string ActivityId(const RW_FlightActivity& activity);    // its kind
    static std::string GrindType(const RW_FlightActivity& activity);     // "Soft" or "FP"; "NONE" for a contract's
    static std::string DistanceStep(float metres);     // still to go to the runway: "1000_2000"; beyond its threshold "-0_1000"
    static std::string TemplateId(const RW_FlightActivity& activity);    // of its contract; "NONE" for others
    static std::string TournamentPos(const LeaderboardEntry& entry);     // "ME", "1" to "3", "OTHER"
    // The player chose it, skipped it...: "ContractFlightChoose", or "OtherFlightChoose".
    static void ReportFlight(const RW_FlightActivity& activity, const std::string& what);
    // of a contract, by its template; of a hired pilot, by his airplane
    static void Report(const std::string& event, const std::string& item);
};

}  // namespace game
