/*
 * Answers what a player can choose for a free flight, builds the activity from his choice and
 * tells the server of its start and end. The lists depend on each other: an airplane is offered if
 * it has a hub, and a hub if it has a destination, so Airplanes and Hubs both rest on
 * Destinations. Compose turns a Choice into a playable activity without asking the server.
 * StartFreeFlight and EndFreeFlight then read what they send from that activity. Nothing is kept
 * here between calls except the table of kinds.
 */
#include "features/free_flight/free_flight_manager.h"

#include "app/texts/localization.h"
#include "backend/client/server_api.h"
#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "backend/client/server_wait.h"
#include "backend/requests/flights.h"
#include "career/player_data.h"
#include "features/charter/charter_fleet_manager.h"
#include "world/flights/mission_helper.h"
#include "world/rw_main.h"

namespace game {

namespace {
struct Kind {
    RW_FlightActivityType type{};
    std::string name, requiredLicenseId;
    FIELDS(type, name, requiredLicenseId)
};
// Read once, at the first call, and kept from then on, so references and iterators into it stay
// valid.
const std::vector<Kind>& AllKinds() {
    static const auto kinds = [] {
        std::vector<Kind> all;
        Resources::Read("FreeFlight", all);
        return all;
    }();
    return kinds;
}
// Skips null as well as what is in the list already. Shared pointers are compared by address, so
// two objects for one airport would count as two.
template<class T> void AddNew(std::vector<T>& all, const T& one) {
    if (one && std::ranges::find(all, one) == all.end()) all.push_back(one);
}
}  // namespace

// ---- What there is to choose ------------------------------------------------------------------------------------------------------------

// His hubs from which it can fly somewhere, as far as so many of them are asked for.
static std::vector<FreeFlightManager::Airport> HubsFor(const std::string& airplane, size_t most) {
    // seen also holds the hubs that lead nowhere, so a hub with ten routes has its destinations
    // looked up once and not ten times.
    std::vector<FreeFlightManager::Airport> seen, hubs;
    auto player = PlayerData::Current();
    for (auto& route : player ? player->userAirRoutes : std::vector<UserAirRouteData>()) {
        auto hub = RW_Main::GetAirport(route.AirportHubID);
        if (!hub || std::ranges::find(seen, hub) != seen.end()) continue;
        seen.push_back(hub);
        if (!FreeFlightManager::Destinations(airplane, *hub).empty()) hubs.push_back(hub);
        // With most at 1 the search ends at the first usable hub; SIZE_MAX lets it go through all
        // the routes.
        if (hubs.size() == most) break;
    }
    return hubs;
}
auto FreeFlightManager::Hubs(const std::string& airplane) -> std::vector<Airport> { return HubsFor(airplane, SIZE_MAX); }

// One that can't take off from any of his hubs isn't there.
std::vector<std::string> FreeFlightManager::Airplanes() {
    std::vector<std::string> airplanes;
    auto player = PlayerData::Current();
    auto add = [&](const std::string& id) {
        // One hub is enough to offer the airplane. The cheap look for a duplicate comes first, as
        // HubsFor goes through routes and reachable airports.
        if (std::ranges::find(airplanes, id) == airplanes.end() && !HubsFor(id, 1).empty()) airplanes.push_back(id);
    };
    if (player && player->HasPacc())                   // the pass comes with it
        for (auto& airplane : Datasets::current()->GetAllAirplanes())
            if (player->IsAirplaneAvailable(airplane->AirplaneID) && !player->IsAway(airplane->AirplaneID)) add(airplane->AirplaneID);
    // These come after his own, so an id that is in both is listed once, at its earlier place.
    // Cargo airplanes and those without a license are left out.
    for (auto& airplane : Fleet().GetAllCharterAirplanes())
        if (airplane->IsBought() && !airplane->isCargo && airplane->LastLicense() >= 0) add(airplane->airplaneId);
    return airplanes;
}
// Needs a current player; HubsFor calls it while going through that player's routes.
auto FreeFlightManager::Destinations(const std::string& airplane, const RW_Airport& hub) -> std::vector<Airport> {
    std::vector<Airport> destinations;
    const auto reachable = RW_Main::GetReachableAirports(airplane, hub.Ident);
    // Reachable alone is not enough: he must also have a route there from this very hub. The
    // result follows the order of his routes, and two routes to one airport give one entry.
    for (auto& route : PlayerData::Current()->userAirRoutes)
        if (route.AirportHubID == hub.Ident)
            if (auto other = std::ranges::find(reachable, route.AirportOtherID, &RW_Airport::Ident); other != reachable.end())
                AddNew(destinations, *other);
    return destinations;
}
auto FreeFlightManager::Kinds(const RW_Airport& destination) -> std::vector<Type> {
    std::vector<Type> kinds;
    auto player = PlayerData::Current();
    for (auto& kind : AllKinds()) {
        auto* license = player ? player->FindLicense(kind.requiredLicenseId) : nullptr;
        // A complete flight is offered to managed airports alone; the other kinds need just the
        // passed license. Without a player the list is empty.
        if (license && license->Passed() && (destination.IsManaged || kind.type != Type::FLIGHT_COMPLETE)) kinds.push_back(kind.type);
    }
    return kinds;
}
// A type that the table doesn't have gives an empty name.
std::string FreeFlightManager::NameOf(Type type) {
    auto kind = std::ranges::find(AllKinds(), type, &Kind::type);
    return kind == AllKinds().end() ? "" : Localization::Get(kind->name);
}
// A landing at an airport that isn't managed is flown the other way round, so that it ends at the
// hub. Other kinds keep their direction.
bool FreeFlightManager::EndsAtHub(const Choice& choice) {
    return RW_FlightActivityEnum::IsLanding(choice.type) && !choice.other->IsManaged;
}

int FreeFlightManager::Cost(const std::string& airplane) {
    auto tables = Datasets::current();
    auto player = PlayerData::Current();
    auto own = tables ? tables->GetAirplane(airplane) : nullptr;
    // The fleet is asked when the datasets don't know the id, so an airplane found there never
    // gets the charter price.
    if (auto charter = own ? nullptr : Fleet().GetCharterAirplane(airplane)) return charter->freeFlightPP;
    auto license = own && player ? player->GetLastLicenseCompleted(airplane) : nullptr;
    // 0 also stands for an unknown airplane or one without a completed license, so it doesn't by
    // itself mean that the flight is free.
    return license ? Rules::PriceOfFreeFlight(*own, *license) : 0;
}
int FreeFlightManager::Experience(Type type) {
    auto player = PlayerData::Current();
    return player ? Datasets::current()->GetFlightPassXpForFreeFlightActivity(type, player->Level()) : 0;
}

// ---- The flight -------------------------------------------------------------------------------------------------------------------------

std::shared_ptr<RW_FlightActivity> FreeFlightManager::Compose(const Choice& choice) {
    const bool back = EndsAtHub(choice);
    // Its time draws its runways. The page asks each second, and would show another arrival each time: so they are those of midnight.
    const DateTime now = RW_Main::TimeUtc, midnight{now.ticks - now.ticks % DateTime::PerDay, now.kind};
    // Departure comes first: normally the hub, but the other airport when the flight ends at the
    // hub. Destinations was asked from the hub in both cases.
    auto flight = MissionHelper::CreateFlight(
        choice.airplane, back ? choice.other : choice.hub, back ? choice.hub : choice.other, midnight, false);
    auto player = PlayerData::Current();
    if (!flight || !player) return {};
    // Midnight was for the creation alone; from here on the flight gets the present time.
    MissionHelper::LeaveGateAt(*flight, now);
    if (player->userAirlineData) flight->carrierFsCode = player->userAirlineData->ID();
    auto activity = RW_FlightActivity::Create(flight, choice.type, nullptr, GrindRewardType::FlightPassXP);
    activity->IsFreeFlightActivity = true;
    activity->LicenseData = player->GetLastLicenseCompleted(choice.airplane);
    // The player's own license goes first, then the fleet's. It may still be null, and
    // StartFreeFlight then sends an empty name.
    if (!activity->LicenseData) activity->LicenseData = Fleet().GetLastLicenseCompleted(choice.airplane);
    activity->FlightPassXPRewardAmount = Experience(choice.type);
    activity->NormalizedDifficulty = 0;
    activity->SetEmergencySkill({});
    activity->State = RW_FlightActivityState::PLAYABLE;
    return activity;
}

// A feature that is off is logged; a missing server is answered with a silent false.
static bool CanAsk() {
    if (!FreeFlightManager::IsActive()) LogWarning("[FreeFlight] Free flight feature is not active");
    return FreeFlightManager::IsActive() && ServerPlayFab::current();
}
void FreeFlightManager::StartFreeFlight(const RW_FlightActivity& activity, Callback<> started, Callback<> failed) {
    if (!CanAsk()) return failed();
    const RW_Flight& flight = *activity.Flight;
    // The values are filled in by position, so their order has to match the fields of
    // FreeFlightRequest.
    const FreeFlightRequest request{flight.AircraftID(), flight.departureAirport()->Ident, flight.arrivalAirport()->Ident,
                                    activity.LicenseData ? activity.LicenseData->LicenseName : "", activity.Type};
    const ServerWait wait(failed);
    // The callbacks are captured by copy, because the answer comes after this method has returned.
    ServerRequest<NoResult>(*ServerPlayFab::current()).Request("FreeFlightStart", Json(request),
        wait.Then(Callback<const NoResult&>(nullptr, [started](auto&) { started(); })),
        wait.Then(Callback<const BackendError&>(nullptr, [failed](auto&) { failed(); })));
}
void FreeFlightManager::EndFreeFlight(const RW_FlightActivity& activity, bool crashed, bool isPerfect) {
    // When the server can't be asked, the statistics are left alone too.
    if (!CanAsk()) return;
    const RW_Flight& flight = *activity.Flight;
    if (auto player = PlayerData::Current())
        player->UpdateStatistics({.AirplaneID = flight.AircraftID(), .AirportID = flight.arrivalAirport()->Ident, .Type = activity.Type,
                                  .Seconds = activity.FlightDuration(), .Crashed = crashed, .Perfect = isPerfect});
    const EndFreeFlightRequest request{float(activity.FlightDuration()), crashed, isPerfect};
    // Nobody waits for the answer: the progress is announced as soon as the request is on its way.
    ServerRequest<NoResult>(*ServerPlayFab::current()).Request("FreeFlightEnd", Json(request), {});
    CareerEvents::ProgressMade();
}

}  // namespace game
