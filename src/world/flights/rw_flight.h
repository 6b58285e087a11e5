#pragma once
#include "model/activity.h"
#include "model/airline.h"
#include "world/airports/rw_airport.h"
#include "world/flights/rw_aircraft.h"

namespace game {

class RW_FlightActivity;

ENUM(RW_FlightState, UNSET, GROUND, TAXI_START, INFLIGHT, TAXI_END, LANDED)

// A point of a flight's path, and how the flight passes it.
class RW_FlightPoint : public RW_Waypoint {
public:
    float FlightDistance = 0, FlightTime = 0;          // metres along the path, seconds after take-off
    float Altitude = 0, Speed = 0;                     // metres, m/s
    bool IsProcedure = false;                          // of a way into or out of an airport,
    std::shared_ptr<RW_Airport> Airport;               // of this one

    RW_FlightPoint() = default;
    RW_FlightPoint(float Longitude, float Latitude) : RW_FlightPoint(RW_Coordinate(Longitude, Latitude)) {}
    explicit RW_FlightPoint(const RW_Coordinate& at) : RW_Waypoint({}, {}, "D", at) {}
    explicit RW_FlightPoint(const RW_Waypoint& waypoint) : RW_Waypoint(waypoint) {}
};

// An airline's flight from gate to gate. The world's clock alone decides where it is. Its own coordinate is where it is now, and its route
// the ways out and in that it follows.
class RW_Flight : public RW_Coordinate, public RW_Route {
public:
    std::string flightID;                              // the same id: the same flight, also when it was copied to another time
    std::string carrierFsCode, flightNumber;           // the number without the airline's code
    std::string departureAirportFsCode, arrivalAirportFsCode;            // IATA codes
    DateTime departureTerminalDate, arrivalTerminalDate;                 // leaves the gate, reaches the gate; UTC
    DateTime departureDate, arrivalDate;               // take-off and touchdown; UTC. Tick 0: not known
    std::string departureTerminal, arrivalTerminal, scheduledEquipmentIataCode, tailNumber;
    int landingRunwayIndex = 0, takeoffRunwayIndex = 0;                  // among the airport's active runways
    std::string assignedTakeoffRunway, assignedLandingRunway;            // where the airport is not managed

    RW_FlightState status = RW_FlightState::UNSET;     // at the last refresh
    RW_FlightState updatedStatus = RW_FlightState::UNSET;                // the last one that the traffic around the player has seen
    int ManagedTag = 0;                                // the traffic's own note
    float TimeOffset = 0;                              // seconds that this flight is ahead of the world's clock
    float ElapsedSeconds = 0;                          // since take-off
    int NextFlightPointIndex = 0;                      // of the path
    DateTime lastUpdateDatetime;
    float speed = 0, altitude = 0, heading = 0;        // m/s; metres; degrees from north, -180 to 180

    bool Initialized = false;                          // the path was built
    std::vector<RW_FlightPoint> FlightPath;            // from the departure's end on
    int flightPathCruiseIndexStart = 0, flightPathCruiseIndexEnd = 0;    // the last point of the way out, the first of the way in
    float flightTime = 0, cruiseTime = 0;              // seconds from take-off to touchdown; without the ways out and in
    float cruiseSpeed = 0, cruiseDistance = 0, cruiseAltitude = 0, totalDistance = 0;
    float MinimumOrthodromicKmDistance = 700;          // longer legs are halved

    std::weak_ptr<RW_FlightActivity> FlightActivity;   // what the player may fly of it

    RW_Flight() = default;
    RW_Flight(std::string flightID, const std::string& aircraftID);

    // Looked up by their codes when first asked for. Null for an unknown code.
    const std::shared_ptr<RW_Airport>& departureAirport() const;
    const std::shared_ptr<RW_Airport>& arrivalAirport() const;
    const std::shared_ptr<RW_Aircraft>& Aircraft() const;
    const std::shared_ptr<AirlineData>& airlineData() const;
    void FlyFor(const std::string& airline);           // its code, from now on
    void SetDepartureAirport(std::shared_ptr<RW_Airport> airport) { m_departureAirport = std::move(airport); }
    void SetArrivalAirport(std::shared_ptr<RW_Airport> airport) { m_arrivalAirport = std::move(airport); }
    void SetAircraft(std::shared_ptr<RW_Aircraft> type) { m_aircraft = std::move(type); }
    std::string AircraftID() const { return Aircraft() ? Aircraft()->ID : ""; }
    // When it leaves the gate and reaches it by the clock of that airport, as boards and tickets have it.
    DateTime departureTerminalDateLocal() const;
    DateTime arrivalTerminalDateLocal() const;
    const std::string& AssignedTakeoffRunway() const;
    const std::string& AssignedLandingRunway() const;
    // Pilots count heights from the airport: metres above the sea where it lies, and evenly from one to the other on the way between both.
    float GroundLevel(const RW_Coordinate& at) const;
    float HeightOf(const RW_FlightPoint& point) const { return point.Altitude - GroundLevel(point); }
    std::string CarrierAndNumber() const;              // "XOWL312": a player's own code is from his name, once he has one

    void Initialize();                                 // builds the path once, a little off the others' lines
    void InitializeForGame();                          // builds it anew and exactly
    void RefreshFlightStatus();
    void ComeNear();                                   // to an airport that has to be in sight now, though by the clock it is far away
    void SetLanded() { status = RW_FlightState::LANDED; }                // for good
    DateTime GetActivityDateFromType(RW_FlightActivityType type) const;  // when that part of it begins

    void CalculateFlightPath(bool AddRandomOffset);
    void RecalculatePath(bool AddRandomOffset);        // heights, speeds and times of the points that there are
    void RecalculareDistanceProgression();
    float CalculateEstimatedFlightDuration();          // seconds in the air. Leaves a path without heights and times

    std::string GetOriginMetar() const;                // "EGLL 251220Z ..."; empty when there is none
    std::string GetDestinationMetar() const;
    std::shared_ptr<RW_Weather> GetOriginWeather() const;                // never null
    std::shared_ptr<RW_Weather> GetDestinationWeather() const;

    void SetID(std::string id) { flightID = std::move(id), m_flightIDHC = 0; }
    uint32_t GetHashCode() const;                      // of the id
    friend bool operator==(const RW_Flight& a, const RW_Flight& b) { return a.GetHashCode() == b.GetHashCode(); }
    int CompareTo(const RW_Flight* other) const;       // flights with an activity first, then by id
    static bool StateAscending(const std::shared_ptr<RW_Flight>& a, const std::shared_ptr<RW_Flight>& b);    // for the map; nulls last
    std::string ToString() const;

    // The point d metres from P towards Q is pointFromDistanceAndBearing(P, bearing(Q, P), d): both turn against the clock.
    static float bearing(const RW_Coordinate& p1, const RW_Coordinate& p2);
    static Vec2 pointFromDistanceAndBearing(const RW_Coordinate& origin, float bearing, float distance);     // longitude, latitude

private:
    void BuildPath();
    void KeepFlyable(float& up, float& down);                            // seconds of its climb and descent
    void addTargetToFlightPath(const RW_FlightPoint& target);
    void addTakeoffProcedure();
    void addLandingProcedure();
    void StandAt(const std::shared_ptr<RW_Airport>& airport);

    mutable std::shared_ptr<RW_Airport> m_departureAirport, m_arrivalAirport;
    mutable std::shared_ptr<RW_Aircraft> m_aircraft;
    mutable bool m_aircraftSought = false;             // an unknown code is told once
    mutable std::shared_ptr<AirlineData> m_airlineData;
    mutable uint32_t m_flightIDHC = 0;                 // 0: not yet worked out
};

}  // namespace game
