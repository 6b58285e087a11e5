#pragma once
#include "world/airports/local_clock.h"
#include "world/airports/rw_airport_detail.h"

namespace game {

class RW_Aircraft;
class RW_ILS;
class RW_Weather;

// An airport of the world. Managed ones, the hubs, also know how one gets in and out.
class RW_Airport : public RW_Waypoint {
public:
    std::string Name, IataCode, Continent, City;
    std::string Country;                               // its code, "br"
    float Lenght = 0;                                  // of the longest runway, metres
    float Orientation = 0;                             // of its pin on the map, degrees
    float Elevation = 0;                               // metres
    bool IsImplemented = false;                        // ready to be flown at
    bool IsManaged = false;                            // its detail is there
    LocalClock Clock;
    FIELDS(BASE(RW_Waypoint), Name, IataCode, Continent, Country, City, Lenght, Orientation, Elevation, IsImplemented, Clock)

    RW_Airport() = default;
    RW_Airport(std::string ident, std::string iata) : IataCode(std::move(iata)) { Ident = std::move(ident); }

    std::shared_ptr<RW_AirportDetail> AirportDetail;
    std::vector<std::string> LandingExclusions, TakeoffExclusions;
    void LoadDetail();

    const std::shared_ptr<RW_Weather>& CurrentWeather();                // of the nearest station; never null
    void SetCurrentWeather(std::shared_ptr<RW_Weather> weather) { m_currentWeather = std::move(weather); }      // null: asks anew

    // How a flight whose last (or first) point outside is there comes in (or leaves).
    RW_Route GetLandingRoute(const RW_Coordinate& coords, const std::string& assignedRunway) const;
    RW_Route GetTakeoffRoute(const RW_Coordinate& coords, const std::string& assignedRunway) const;
    RW_Route GetLandingRoute(const std::string& entrypoint, const std::string& assignedRunway) const;
    RW_Route GetTakeoffRoute(const std::string& exitpoint, const std::string& assignedRunway) const;

    // The runway end in the loaded scene on which the player lands, and the one where others take off. None where there is no runway.
    Ref<RW_ILS> GetruntimeILS();
    Ref<RW_ILS> GetruntimeILSTakeoffAI();
    static float LongEnough(const RW_Aircraft* type);                    // metres: a longer runway is no better

    float GetLocalDateTimeOffset() const;              // hours from UTC
    float GetLocalDateTimeOffset(const DateTime& utcTime) const;
    DateTime GetLocalDateTime(const DateTime& utcTime) const;
    std::string MenuDescription() const;               // "Heathrow <b>LHR/EGLL</b>"
    std::string ToString() const;
    uint32_t GetHashCode() const;

private:
    void evaluateRuntimeIls();
    std::shared_ptr<RW_Weather> m_currentWeather;
    Ref<RW_ILS> m_runtimeIls, m_runtimeIlsTakeoffAI;
};

}  // namespace game
