#pragma once
#include "model/airline.h"
#include "world/airports/rw_airport.h"
#include "world/flights/rw_aircraft.h"

namespace game {

struct AirlineRecord;

// What never changes while the game runs: the tables of rworld/data.

struct RW_City {                                       // a name on the map
    std::string Name;
    float ZoomFrom = 0;                                // from which its label shows
    float Latitude = 0, Longitude = 0;
    FIELDS(Name, ZoomFrom, Latitude, Longitude)
    static RW_City Parse(std::string_view Value);      // "Milan;45.46;9.19;3"
};
class RW_MapStaticData : public DataAsset {
public:
    std::vector<RW_City> Cities;
    FIELDS(Cities)
};

class RW_AirportStaticData : public DataAsset {
public:
    std::vector<std::shared_ptr<RW_Airport>> Airports;
    FIELDS(Airports)

    using Codes = std::unordered_map<std::string, std::shared_ptr<RW_Airport>>;
    const Codes& AirportsIataDictionary();             // made when first asked for; the first airport of a code counts
    const Codes& AirportsIcaoDictionary();
    void OnLoaded() override;

private:
    Codes m_airportsIataDictionary, m_airportsIcaoDictionary;
};

class RW_AircraftStaticData : public DataAsset {
public:
    std::vector<std::shared_ptr<RW_Aircraft>> AircraftList;
    FIELDS(AircraftList)

    std::shared_ptr<RW_Aircraft> GetAircraftDataFromID(const std::string& ID) const;
    std::shared_ptr<RW_Aircraft> GetAircraftDataFromIataCode(const std::string& iataCode) const;     // "32N" finds the type of "32"
    void OnLoaded() override;
};

class RW_AirlineStaticData : public DataAsset {
public:
    std::vector<std::shared_ptr<AirlineData>> AirlineList;
    FIELDS(AirlineList)

    void InitAirline();
    std::shared_ptr<AirlineData> GetAirline(const std::string& ID);      // any made-up one for an unknown code
    void AddUserAirlineData(const std::string& ID, const AirlineRecord& userAirline);    // or brings it up to date

private:
    std::vector<std::shared_ptr<AirlineData>> m_allAirlineList;
    std::unordered_map<std::string, std::shared_ptr<AirlineData>> m_allAirlineDictionary;
};

// Bad weather at a hub, for the map and the news.
ENUM(RW_MapAlertType, Rain, Storm, Snow, Fog, Wind)
struct RW_MapAlert {
    std::shared_ptr<RW_Airport> Airport;
    RW_MapAlertType MapAlertType{};
};

}  // namespace game
