// What the backend may ask about the world. It needs no loaded database for that, only the tables.
#include "backend/world_lookup.h"

#include "world/airports/static_data.h"
#include "world/weather/rw_weather.h"
#include "world/weather/rw_weather_set.h"

namespace game {

static const std::vector<WorldLookup::Place>& Places() {
    static const std::vector<WorldLookup::Place> places = [] {
        std::vector<WorldLookup::Place> all;
        auto data = Resources::Load<RW_AirportStaticData>("rworld/data/airportstaticdata");
        for (auto& a : data ? data->Airports : std::vector<std::shared_ptr<RW_Airport>>())
            if (a->IsImplemented)
                all.push_back(
                    {a->Ident, a->IataCode, a->Name, a->Continent, a->Country, a->City, a->Latitude, a->Longitude, a->Elevation, true});
        return all;
    }();
    return places;
}

static const WorldLookup::Place* Airport(const std::string& ident) {
    auto place = std::ranges::find(Places(), ident, &WorldLookup::Place::Ident);
    return place == Places().end() ? nullptr : &*place;
}
static std::vector<const WorldLookup::Place*> Airports() {
    std::vector<const WorldLookup::Place*> all;
    for (auto& place : Places()) all.push_back(&place);
    return all;
}
static std::shared_ptr<RW_Aircraft> Aircraft(const std::string& id) {
    auto data = Resources::Load<RW_AircraftStaticData>("rworld/data/aircraftstaticdata");
    return data ? data->GetAircraftDataFromID(id) : nullptr;
}
static std::vector<const WorldLookup::Place*> Reachable(const std::string& airplaneID, const std::string& from) {
    std::vector<const WorldLookup::Place*> reachable;
    auto airplane = Aircraft(airplaneID);
    auto airports = Resources::Load<RW_AirportStaticData>("rworld/data/airportstaticdata");
    auto* place = Airport(from);
    if (!airplane || !place) return reachable;
    auto& all = airports->AirportsIcaoDictionary();
    auto suits = [&](const std::string& ident) { return airplane->CanUse(all.at(ident)->Lenght); };
    if (!suits(from)) return reachable;
    for (auto& other : Places()) if (airplane->Reaches(place->DistanceTo(other)) && suits(other.Ident)) reachable.push_back(&other);
    return reachable;
}
static bool IsStormy() {
    auto sky = RW_WeatherSet::instance;
    return sky && sky->currentWeather && sky->currentWeather->WeatherType == RW_WeatherType::Storm;
}
ENGINE_AT_START((WorldLookup::IsStormy = IsStormy, WorldLookup::Airport = Airport, WorldLookup::Airports = Airports,
    WorldLookup::Aircraft = Aircraft, WorldLookup::Reachable = Reachable, true))

}  // namespace game
