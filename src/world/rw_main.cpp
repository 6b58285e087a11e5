/*
 * Loads the world's static tables, answers questions about airports and ranges from them, and
 * lists the flights at an airport. InitAsync loads in stages and hands the flights to a callback,
 * while Init does it all before it returns. The static data must come first, since hubs and
 * distances are worked out from it. State is static and shared by all callers; a handler on the
 * end of a world drops what belonged to that world. Queries by id look up both objects, then call
 * the overloads that take them directly.
 */
#include "world/rw_main.h"

#include "app/player_settings.h"
#include "backend/titledata/airplane_data.h"
#include "foundation/boot_timer.h"
#include "foundation/maths/randomizer.h"
#include "world/map/map_utils.h"
#include "world/places/row.h"
#include "world/schedule/flight_stats_file_manager.h"

#include <set>

namespace game {

// LoadStaticData recognises it by pointer, so there must be just this one object.
const std::shared_ptr<RW_Airport> RW_Main::EndOfGameAirport = std::make_shared<RW_Airport>("*EOG", "EOG");

// GetAirport logs an ident only when its insert is new. Emptied with the world, so the next one
// logs it once more.
static std::set<std::string> unknownAirports;          // pages ask for the same one again and again

// What one world waited for means nothing to the next.
ENGINE_AT_START((World::ended.Add(nullptr, [] {
    // The static tables, LoadedFlights and initialized are not touched here, so a later InitAsync
    // may still succeed at once.
    RW_Main::InitializationSuccess.RemoveAll();
    RW_Main::InitializationFailed.RemoveAll();
    RW_Main::Activity.reset();
    RW_Main::Flight.reset();
    RW_Main::Airport.reset();
    RW_Main::AirplaneAssetResult.reset();
    RW_Main::Contracts.clear();
    RW_Main::WorkerContracts.clear();
    RW_Main::ActivitiesList.clear();
    RW_Main::SelectedActivitiesList.clear();
    unknownAirports.clear();
}), true))

// ---- Loading ---------------------------------------------------------------------------------------------------------------------------
void RW_Main::InitAsync() {
    TimeUtc = DateTime::UtcNow();                      // and not when the game was started: a later load must not turn the clock back
    auto& files = FlightStatsFileManager::Instance();
    // With current flight files nothing is loaded again, and success is reported before InitAsync
    // returns.
    if (initialized && !files.NeedDownloadNewFlightStats()) return InitializationSuccess();
    {
        // The braces end the life of timed, so each stage is measured by itself.
        auto timed = BootTimer::Scope("rw_static_data");
        LoadStaticData();
    }
    {
        auto timed = BootTimer::Scope("rw_managed_airports");
        ManagedAirports = LoadManagedAirports();
    }
    {
        auto timed = BootTimer::Scope("rw_zones_weather");
        LoadZoneHDs();
        LoadWeathers();
    }
    auto timed = BootTimer::Scope("rw_flightstats_check");
    // Not closed in this function, unlike the scopes above.
    BootTimer::BeginSpan("rw_flightstats_download");
    files.CheckFlightStatsFiles(StartLoadFlightsThread);
}
void RW_Main::OnInitializatinEnd() {
    // initialized stays as it was: after a first failure the next Init or InitAsync loads
    // everything again.
    if (LoadedFlights.empty()) return InitializationFailed();
    // Set before the event, so that listeners who ask IsInitialized get true.
    initialized = true;
    InitializationSuccess();
}

void RW_Main::Init() {
    // Unlike InitAsync, a repeated call raises no event and leaves the clock alone.
    if (initialized) return;
    TimeUtc = DateTime::UtcNow();
    LoadStaticData();
    ManagedAirports = LoadManagedAirports();
    LoadZoneHDs();
    LoadWeathers();
    // Has to come before OnInitializatinEnd, which judges success by LoadedFlights.
    ParseFlights();
    OnInitializatinEnd();
}

void RW_Main::LoadStaticData() {
    // T is the class inside the shared_ptr, so one lambda fills four members of different types.
    // The first table that is missing throws, and those after it are not loaded.
    auto load = [](auto& asset, const char* path) {
        using T = typename std::remove_reference_t<decltype(asset)>::element_type;
        asset = Resources::Load<T>(path);
        if (!asset) throw std::runtime_error(std::string(path) + " is missing");
    };
    load(MapStaticData, "rworld/data/mapstaticdata");
    load(AirportStaticData, "rworld/data/airportstaticdata");
    load(AircraftStaticData, "rworld/data/aircraftstaticdata");
    load(AirlineStaticData, "rworld/data/airlinestaticdata");
    auto& airports = AirportStaticData->Airports;
    // A table that was extended before already ends with this entry and must not get it twice. An
    // empty table stays empty.
    if (!airports.empty() && airports.back() != EndOfGameAirport) airports.push_back(EndOfGameAirport);
}

// In this order the news and taps on the map have them. A hub that is new comes last.
static constexpr std::string_view kHubs[] = {"ATL", "PEK", "DXB", "LAX", "ORD", "HND", "LHR", "HKG", "PVG", "CDG", "DFW", "AMS",
    "FRA", "IST", "CAN", "JFK", "SIN", "DEN", "ICN", "BKK", "JNB", "MEL", "SYD", "BNE", "AKL", "CGH", "GIG", "BSB", "BOG", "DME",
    "MAD", "FCO", "JED", "BOM", "DEL"};

RW_Main::AirportList RW_Main::LoadManagedAirports() {
    AirportList managed;
    for (auto& airport : AirportStaticData->Airports) {
        // Done for each airport of the table, not for the hubs alone.
        airport->LoadDetail();
        if (airport->IsManaged) managed.push_back(airport);
    }
    // The key is the place in kHubs: ATL 0, PEK 1, DEL 34. A code that isn't listed gets 35, and
    // the stable sort keeps several of those in the table's order.
    std::ranges::stable_sort(managed, {}, [](auto& hub) { return std::ranges::find(kHubs, hub->IataCode) - std::begin(kHubs); });
    return managed;
}

// ---- Questions --------------------------------------------------------------------------------------------------------------------------
std::shared_ptr<RW_Airport> RW_Main::GetAirport(const std::string& airportIdent) {
    if (!AirportStaticData) LoadStaticData();          // somebody has logged in without a world: a test, the command line
    auto& codes = AirportStaticData->AirportsIcaoDictionary();
    if (auto airport = codes.find(airportIdent); airport != codes.end()) return airport->second;
    if (unknownAirports.insert(airportIdent).second) LogError("Airport " + airportIdent + " no found!");
    return {};
}
std::shared_ptr<RW_Airport> RW_Main::GetAirportWithIata(const std::string& airporIata) {
    // Loads nothing by itself, unlike GetAirport: the static data must be there. Each miss is
    // logged.
    auto& codes = AirportStaticData->AirportsIataDictionary();
    if (auto airport = codes.find(airporIata); airport != codes.end()) return airport->second;
    LogError("Airport with iata " + airporIata + " no found!");
    return {};
}
std::string RW_Main::GetWorldArea(const std::string& WorldAreaCode) { return MapUtils::GetWorldArea(WorldAreaCode); }

std::vector<std::shared_ptr<RW_Waypoint>> RW_Main::LoadWaypoints(int qx, int qy) {
    std::vector<std::shared_ptr<RW_Waypoint>> points;
    // Two digits each: 3 and 12 give waypoint_03_12.
    auto file = Resources::File(Format("rworld/waypoints/waypoint_{0:00}_{1:00}", qx, qy), "txt");
    if (file.empty()) return points;
    // A file that can't be read counts as empty text and gives no points.
    EachLine(Files::ReadText(file).value_or(""), [&](std::string_view line) {
        if (line = Trimmed(line); line.empty()) return;
        if (auto point = RW_Waypoint::Parse(line)) points.push_back(std::make_shared<RW_Waypoint>(std::move(*point)));
    });
    return points;
}

RW_Main::AirportList RW_Main::GetReachableAirports(const RW_Aircraft& aircraft, const RW_Airport& mainAirport) {
    AirportList reachable;
    // The airplane must be able to use the airport it starts from too, or the list is empty.
    if (!aircraft.CanUse(mainAirport.Lenght)) return reachable;
    for (auto& airport : AirportStaticData->Airports) {
        // Compared by address, so mainAirport must be the table's own object: a copy would be
        // listed as its own destination.
        if (airport.get() == &mainAirport || !(airport->IsImplemented || airport->IsManaged) || !aircraft.CanUse(airport->Lenght)) continue;
        if (aircraft.Reaches(*airport - mainAirport)) reachable.push_back(airport);
    }
    return reachable;
}

// The implemented airport that suits best, by its distance.
static std::shared_ptr<RW_Airport> Best(const RW_Airport& from, bool farthest, float below) {
    std::shared_ptr<RW_Airport> best;
    float bestFar = farthest ? 0 : below;
    for (auto& airport : RW_Main::AirportStaticData->Airports) {
        if (airport.get() == &from || !airport->IsImplemented) continue;
        float far = *airport - from;
        // For the farthest, bestFar climbs from 0 but stays under the limit: with 5000 km,
        // airports at 3000, 4800 and 6000 km give the one at 4800. For the nearest it falls from
        // the limit. Of equals the first stays.
        if (far < below && (farthest ? far > bestFar : far < bestFar)) {
            best = airport;
            bestFar = far;
        }
    }
    return best;
}
std::shared_ptr<RW_Airport> RW_Main::GetCloserReachableAirport(const RW_Aircraft*, const RW_Airport* mainAirport) {
    if (mainAirport) return Best(*mainAirport, false, std::numeric_limits<float>::max());
    auto& airports = AirportStaticData->Airports;
    // With nowhere to start from, the first implemented airport of the table is taken, or null if
    // there is none.
    auto first = std::ranges::find(airports, true, [](auto& airport) { return airport->IsImplemented; });
    return first == airports.end() ? nullptr : *first;
}
std::shared_ptr<RW_Airport> RW_Main::GetFartherReachableAirport(const RW_Aircraft& aircraft, const RW_Airport& mainAirport) {
    // Best compares metres.
    return Best(mainAirport, true, aircraft.rangeMaxKm * 1000);
}
std::shared_ptr<RW_Airport> RW_Main::GetRandomReachableAirport(
    const RW_Aircraft& aircraft, const RW_Airport& mainAirport, Random* randomizer) {
    auto reachable = GetReachableAirports(aircraft, mainAirport);
    // Nothing is drawn from an empty list: that case is logged and gives null.
    if (!reachable.empty()) return reachable[size_t((randomizer ? *randomizer : Randomizer::randomizer()).Range(0, int(reachable.size())))];
    LogError("GetRandomReachableAirport no reachable airport found for " + aircraft.ID + " from " + mainAirport.Ident);
    return {};
}

RW_Main::FlightList RW_Main::FlightsAt(const RW_Airport& airport, const DateTime& from, const DateTime& to, RW_FlightState state) {
    std::vector<std::pair<int64_t, std::shared_ptr<RW_Flight>>> found;
    for (auto& [hash, flight] : LoadedFlights) {
        // A flight that leaves here is judged by its departure, any other by its arrival, so none
        // is listed twice.
        const bool leaves = flight->departureAirport().get() == &airport;
        if (!leaves && flight->arrivalAirport().get() != &airport) continue;
        const DateTime& time = leaves ? flight->departureDate : flight->arrivalDate;
        // Both ends belong to the window.
        if (time < from || time > to) continue;
        // The status has to be brought up to date before it is compared with the wanted state.
        flight->RefreshFlightStatus();
        if (state == RW_FlightState::UNSET || flight->status == state) found.emplace_back(time.ticks, flight);
    }
    // Sorted by the time that counted above, so departures and arrivals mix: out at 10:00, in at
    // 10:05, out at 10:10.
    std::ranges::stable_sort(found, {}, [](auto& item) { return item.first; });
    FlightList flights;
    for (auto& [time, flight] : found) flights.push_back(std::move(flight));
    return flights;
}

// The same by their ids. What there is not was logged by who looked it up.
template<class F> static auto ById(const std::string& aircraftID, const std::string& airportIdent, F ask) {
    auto aircraft = RW_Main::AircraftStaticData->GetAircraftDataFromID(aircraftID);
    auto airport = RW_Main::GetAirport(airportIdent);
    // The decltype is not run, it only names the type of the answer: an empty list or a null
    // pointer, whichever ask would return.
    return aircraft && airport ? ask(*aircraft, *airport) : decltype(ask(*aircraft, *airport)){};
}
RW_Main::AirportList RW_Main::GetReachableAirports(const std::string& aircraftID, const std::string& mainAirportID) {
    // The lambda passes objects, not strings, which picks the other overload; with the ids it
    // would call itself for ever.
    return ById(aircraftID, mainAirportID, [](auto& aircraft, auto& airport) { return GetReachableAirports(aircraft, airport); });
}
std::shared_ptr<RW_Airport> RW_Main::GetCloserReachableAirport(const std::string& aircraftID, const std::string& mainAirportIdent) {
    return ById(aircraftID, mainAirportIdent, [](auto& aircraft, auto& airport) { return GetCloserReachableAirport(&aircraft, &airport); });
}
std::shared_ptr<RW_Airport> RW_Main::GetFartherReachableAirport(const std::string& aircraftID, const std::string& mainAirportIdent) {
    return ById(aircraftID, mainAirportIdent, [](auto& aircraft, auto& airport) { return GetFartherReachableAirport(aircraft, airport); });
}
std::shared_ptr<RW_Airport> RW_Main::GetRandomReachableAirport(const std::string& aircraftID, const std::string& mainAirportIdent,
                                                               Random* randomizer) {
    return ById(aircraftID, mainAirportIdent, [&](auto& aircraft, auto& airport) {
        return GetRandomReachableAirport(aircraft, airport, randomizer);
    });
}

// ---- The airplane of the flight lists ---------------------------------------------------------------------------------------------------
std::shared_ptr<AirplaneData> RW_Main::GetFlightAirplane(ProgressionType type) {
    // Whatever is not Main shares the charter's airplane.
    return type == ProgressionType::Main ? m_flightListAirplane : m_charterFlightListAirplane;
}
void RW_Main::SetFlightAirplane(std::shared_ptr<AirplaneData> airplane, ProgressionType type) {
    // Must read airplane before the next statement moves it away. None stores index 0; the
    // charter's choice isn't stored in the settings.
    if (type == ProgressionType::Main) RPlayerSettings::SelectedAirplaneIndex = airplane ? airplane->Index : 0;
    (type == ProgressionType::Main ? m_flightListAirplane : m_charterFlightListAirplane) = std::move(airplane);
}

}  // namespace game
