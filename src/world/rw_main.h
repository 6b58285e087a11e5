#pragma once
#include "model/world_clock.h"
#include "world/airports/rw_zone_hd.h"
#include "world/airports/static_data.h"
#include "world/flights/rw_contract.h"

namespace game {

struct AirplaneAssetResult;
class AirplaneData;
class Replay_Ser;
class UserAirRouteData;

// The world's database: airports, types of airplanes, airlines, weather and all flights of the day; and which flight, airport and activity
// the game is about now. Its clock, TimeUtc, moves the flights.
class RW_Main : public WorldClock {
public:
    INNER_ENUM(ProgressionType, Main, Charter)
    using FlightList = std::vector<std::shared_ptr<RW_Flight>>;
    using AirportList = std::vector<std::shared_ptr<RW_Airport>>;

    // ---- Loading. The boot page starts InitAsync beside the login; a scene that is opened directly calls Init. -------------------------
    static void InitAsync();
    static void Init();                                // all at once, without any download
    static inline Event<> InitializationSuccess, InitializationFailed;   // failed: not one flight
    static inline bool initialized = false;
    static bool IsInitialized() { return initialized; }

    // ---- What the game is about now ----------------------------------------------------------------------------------------------------
    static inline std::shared_ptr<RW_FlightActivity> Activity;           // being briefed or flown
    static inline std::shared_ptr<RW_Flight> Flight;                     // the same
    static inline std::shared_ptr<RW_Airport> Airport;                   // being shown or flown at
    static inline std::shared_ptr<game::AirplaneAssetResult> AirplaneAssetResult;        // the airplane of the coming flight
    static inline std::shared_ptr<Replay_Ser> ReplaySer;                 // a downloaded replay that waits to be shown
    static inline bool IsQuickFlightActivity = false;

    static void UpdateTimeUtc(const DateTime& dateTime) { TimeUtc = dateTime; }
    static void UpdateTimeUtc(float deltaTime) { TimeUtc = TimeUtc.AddSeconds(deltaTime); }

    // ---- The world ----------------------------------------------------------------------------------------------------------------------
    static inline std::shared_ptr<RW_MapStaticData> MapStaticData;
    static inline std::shared_ptr<RW_AirportStaticData> AirportStaticData;
    static inline std::shared_ptr<RW_AircraftStaticData> AircraftStaticData;
    static inline std::shared_ptr<RW_AirlineStaticData> AirlineStaticData;
    static const std::shared_ptr<RW_Airport> EndOfGameAirport;           // no airport: who reaches it has finished the career
    static inline AirportList ManagedAirports;            // the hubs: who has ways in and out in airports.csv
    static inline std::vector<std::shared_ptr<RW_ZoneHD>> ZoneHDs;
    static inline std::vector<std::shared_ptr<RW_Weather>> Weathers;     // of the stations that reported
    static inline std::vector<RW_MapAlert> MapAlerts;

    static AirportList LoadManagedAirports();
    static void LoadZoneHDs();
    static void LoadWeathers();                        // from the stored reports

    static std::shared_ptr<RW_Airport> GetAirport(const std::string& airportIdent);      // logs an unknown one, once
    static std::shared_ptr<RW_Airport> GetAirportWithIata(const std::string& airporIata);
    static std::shared_ptr<RW_Weather> GetNearestWeather(float latitude, float longitude);               // never null
    static std::string GetWorldArea(const std::string& WorldAreaCode);
    static std::vector<std::shared_ptr<RW_Waypoint>> LoadWaypoints(int qx, int qy);      // of a square of the map
    static void LoadAdditionalObjecs(const std::string& AirportIdent, Node& airportTR);  // what the running level wants to stand there

    // Where an airplane can fly to from an airport.
    static AirportList GetReachableAirports(const RW_Aircraft& aircraft, const RW_Airport& mainAirport);
    static AirportList GetReachableAirports(const std::string& aircraftID, const std::string& mainAirportID);
    static std::shared_ptr<RW_Airport> GetCloserReachableAirport(const RW_Aircraft* aircraft, const RW_Airport* mainAirport);
    static std::shared_ptr<RW_Airport> GetCloserReachableAirport(const std::string& aircraftID, const std::string& mainAirportIdent);
    static std::shared_ptr<RW_Airport> GetFartherReachableAirport(const RW_Aircraft& aircraft, const RW_Airport& mainAirport);
    static std::shared_ptr<RW_Airport> GetFartherReachableAirport(const std::string& aircraftID, const std::string& mainAirportIdent);
    static std::shared_ptr<RW_Airport> GetRandomReachableAirport(const RW_Aircraft& aircraft, const RW_Airport& mainAirport,
                                                                 Random* randomizer = nullptr);      // without one, the game's own
    static std::shared_ptr<RW_Airport> GetRandomReachableAirport(const std::string& aircraftID, const std::string& mainAirportIdent,
                                                                 Random* randomizer = nullptr);

    // ---- Flights ------------------------------------------------------------------------------------------------------------------------
    static inline OrderedMap<uint32_t, std::shared_ptr<RW_Flight>> LoadedFlights;        // of the schedule, by their hash codes
    static inline FlightList Flights;                    // the same as a list; missions put their own traffic here
    static inline FlightList ActiveFlights, VisibleFlights;                // moving on the map; drawn around the player
    static inline std::string FlightStatsText, FlightStatsFallbackText;  // schedules to be parsed; the second: of any day
    // What takes off from an airport or lands there between two times, in that order. UNSET: in any state.
    static FlightList FlightsAt(
        const RW_Airport& airport, const DateTime& from, const DateTime& to, RW_FlightState state = RW_FlightState::UNSET);
    static void LoadFlightsAsync();
    static void RestoreFlights();                                        // those of the schedule again, after a mission's own
    static void ParseFlights();
    // null, and a log line, for a bad one
    static std::shared_ptr<RW_Flight> ParseFlight(std::string_view rawFlight, bool fixOffset = false);
    static DateTime parseDateTime(std::string_view value);               // "202403071045"; throws when it is none

    // ---- Offers, and what the flight lists show -----------------------------------------------------------------------------------------
    static inline RW_Contract::List Contracts;
    static inline RW_WorkerContract::List WorkerContracts;
    static inline std::vector<std::shared_ptr<UserAirRouteData>> SelectedAirRoutes;
    static inline std::vector<std::shared_ptr<RW_FlightActivity>> SelectedActivitiesList, ActivitiesList;
    static inline bool FlightlistAllAirplanes = false, FlightlistOnlyShowGrinds = false;
    static std::shared_ptr<AirplaneData> GetFlightAirplane(ProgressionType progressionType);
    static std::shared_ptr<AirplaneData> Chosen() { return GetFlightAirplane(ProgressionType::Main); }   // for the career
    static void SetFlightAirplane(std::shared_ptr<AirplaneData> airplane, ProgressionType progressionType);

private:
    static void LoadStaticData();
    static void StartLoadFlightsThread();
    static void OnInitializatinEnd();
    static inline std::shared_ptr<AirplaneData> m_flightListAirplane, m_charterFlightListAirplane;
};

}  // namespace game
