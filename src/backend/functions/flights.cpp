#include "backend/host/function.h"
#include "backend/requests/flights.h"
#include "backend/rules.h"
#include "backend/world_lookup.h"

// Flights: begun, ended and paid, and the slots that offer those for other airlines.
namespace game {

// ---- Slots ------------------------------------------------------------------------------------------------------------------------------
static std::vector<SlotActivity> Activities(const HostPlayer& player, const AssignRequest& in) {
    if (in.AssignActivities.size() > 100'000) player.Refuse("too many slots");
    return in.AssignActivities.empty() ? std::vector<SlotActivity>() : ParseJson<std::vector<SlotActivity>>(in.AssignActivities);
}
static std::vector<SlotRecord> GrindSlots(HostPlayer& player) {
    auto slots = *player.Slots;
    std::erase_if(slots, [](auto& slot) { return slot.SlotID <= 0; });   // the game keeps those of contracts with them
    return slots;
}

// The game chooses what there is to fly.
SERVE("AssignActivities")(HostPlayer& player, const AssignRequest& in) {
    for (auto& activity : Activities(player, in)) {
        auto* slot = activity.SlotID > 0 ? FindIn(*player.Slots, &SlotRecord::SlotID, activity.SlotID) : nullptr;
        if (!slot) continue;
        static_cast<SlotActivity&>(*slot) = activity;
        slot->Completed = false;
    }
};
SERVE("General.Pilots.RefreshSlots")(HostPlayer& player, const NoParameters&) {
    player.SettleSlots();
    return SlotsResult{GrindSlots(player)};
};
// Another flight at once, instead of waiting for the slot.
SERVE("ForceRefreshSlot", ElseReload)(HostPlayer& player, const AssignRequest& in) {
    const auto activities = Activities(player, in);
    if (activities.size() != 1) player.Refuse("one slot at a time");
    SlotRecord& slot = player.GrindSlot(activities[0].SlotID);
    if (const int price = Rules::PriceOfWait(player.titles.configData, ToInt(slot.RefreshFinishDate - player.now))) {
        player.Charge(CurrencyType::HC, price);
        player.Give(CurrencyType::GQ, player.titles.configData.RechargeIncrease);
    }
    static_cast<SlotActivity&>(slot) = activities[0];
    slot.Completed = false;
    slot.RefreshFinishDate = 0;
};
// An advertisement was watched: the slot is ready sooner.
SERVE("ReduceRefreshTimeSlot")(HostPlayer& player, const SlotRequest& in) {
    SlotRecord& slot = player.GrindSlot(in.SlotID);
    if (slot.RefreshFinishDate <= player.now) return;
    if (!player.SeeAd("OtherFlightsTime")) player.Refuse("no more advertisements for today");
    slot.RefreshFinishDate -= player.titles.configData.AdsToTime;
};

// Seconds that no flight between these airports takes longer than: an hour, and 100 m/s on the straight way. Where one is unknown, a day.
static int LongestFlight(const std::string& from, const std::string& to) {
    const auto *here = WorldLookup::Find(from), *there = WorldLookup::Find(to);
    return here && there ? std::min(3600 + int(here->DistanceTo(*there) / 100), day) : day;
}

// ---- A flight ---------------------------------------------------------------------------------------------------------------------------
SERVE("StartFlightActivity")(HostPlayer& player, const StartFlightRequest& in) {
    OpenFlight flight{.FlightID = in.FlightID,
        .LicenseID = in.LicenseID,
        .SlotID = in.SlotID,
        .Started = player.now,
        .Type = in.ActivityType,
        .IsOpen = true};
    const bool landing = in.ActivityType >= RW_FlightActivityType::LANDING;
    flight.Airport = landing ? in.DepartureAirport : in.ArrivalAirport;  // the other end is the one that was discovered
    if (in.SlotID > 0) {
        const SlotRecord& slot = player.GrindSlot(in.SlotID);
        if (slot.RefreshFinishDate > player.now) player.Refuse("the slot is recharging");
        flight.InSoft = in.IsVCSReward;
        flight.AirplaneID = slot.AirplaneID;
        if (in.IsVCSReward) {
            flight.Price = std::min(player.Has(CurrencyType::GQ), player.titles.configData.RechargeDecrease);
            flight.PriceIn = CurrencyType::GQ;
            player.Charge(flight.PriceIn, flight.Price);
        }
    } else if (auto* slot = FindIn(*player.Slots, &SlotRecord::SlotID, in.SlotID)) {
        // The tutorial leads him to it, whatever happened to his computer since he has accepted it.
        if (slot->ExpireDate <= player.now && !player.IsInTutorial()) player.Refuse("the contract has expired");
        flight.AirplaneID = slot->AirplaneID;
    }
    if (!flight.AirplaneID.empty()) player.LastLicense(flight.AirplaneID);           // it is his, and he may fly it
    player.Flight = flight;
    player.FlightPlan = {in.FlightID, in.LicenseID, flight.AirplaneID, in.ActivityType, in.DepartureAirport, in.ArrivalAirport,
        in.StartDate, 0, in.Simulation};
};

// Counts for the player, the airplane and the airport.
void HostHooks::Fly(HostPlayer& player, const FlownFlight& flight) {
    static constexpr const char* kinds[] = {"Takeoff", "TakeoffComplete", "FlightComplete", "Landing", "LandingComplete"};
    auto& overall = *player.Statistics;
    overall["FlightTime"] += flight.Seconds;
    if (flight.Crashed) ++overall["Crash"];
    else if (size_t(flight.Type) < std::size(kinds)) ++overall[kinds[size_t(flight.Type)]];
    if (!flight.Crashed && flight.Perfect) ++overall["PerfectActivity"];
    if (!flight.AirplaneID.empty()) {
        Rules::Count(player.StatisticsOf(player.StatAircrafts, flight.AirplaneID), flight);
        Rules::Count(player.StatisticsOf(player.StatAirports, flight.AirportID), flight);
    }
    flown(player, flight);
}

SERVE("EndFlightActivity")(HostPlayer& player, const EndFlightRequest& in) {
    OpenFlight& flight = *player.Flight;
    auto* slot = in.SlotID == -1 ? nullptr : FindIn(*player.Slots, &SlotRecord::SlotID, in.SlotID);
    const bool grind = slot && slot->SlotID > 0;
    // A flight that nobody has begun pays nothing, nor does one that has ended already.
    if (flight.IsOpen && flight.FlightID == in.FlightID && flight.SlotID == in.SlotID) {
        flight.IsOpen = false;
        flight.Price = 0;
        int soft = 0, points = 0;
        if (slot) {
            const LicenseData& license = player.LastLicense(flight.AirplaneID);
            if (grind && flight.InSoft) {
                const int seconds = std::clamp(slot->Duration, 0, LongestFlight(slot->AirportID, slot->OtherAirportID));
                const int most = in.CrashResult ? std::max(1, Rules::BonusOfFlight(flight.Type, player).fixed)
                                                : Rules::MaxFlightReward(player.titles, license, flight.Type, float(seconds), player);
                soft = std::clamp(in.SoftReward, int(in.CrashResult), most);
            } else {
                auto hub = player.titles.GetSlotDistributionByHubCount(player.Hub().HubCount);
                points = std::clamp(in.PPReward, int(in.CrashResult),
                    in.CrashResult ? 1
                        : grind    ? Rules::GrindPoints(*hub, license)
                                   : license.PPReward);
            }
        }
        flight.Paid = grind ? soft + points : 0;
        // Even a lost flight pays a little, but only once: a contract's can be begun again at once, and given up before it has moved.
        if (in.CrashResult && slot && std::exchange(slot->Consoled, true)) soft = points = 0;
        player.Give(CurrencyType::SC, soft);
        player.Give(CurrencyType::PP, points);
        // The world's clock runs ahead of ours by what was skipped of the way, or flown in fast time.
        const FlightPlanRecord& plan = *player.FlightPlan;
        const int longest = LongestFlight(plan.DepartureAirport, plan.ArrivalAirport) + std::max(ToInt(player.now - flight.Started), 0);
        HostHooks::Fly(player,
            {flight.AirplaneID, flight.Airport, flight.Type, std::clamp(in.FlightDuration, 0, std::min(longest, 86400)), soft, points,
                in.CrashResult, in.PerfectReward});
        if (grind) {                                  // it rests, and stays with its airplane
            SlotRecord rest;
            rest.SlotID = slot->SlotID;
            rest.AirplaneID = slot->AirplaneID;
            rest.RefreshFinishDate = flight.Started + Rules::SlotRechargeSeconds;
            *slot = rest;
        } else if (slot) slot->Completed |= !in.CrashResult;
    }
    return grind ? SlotsResult{{{*slot}}} : SlotsResult();
};
// An advertisement after a flight for another airline: more of what it paid.
SERVE("GetAdsBonusReward")(HostPlayer& player, const AdsBonusRequest& in) {
    OpenFlight& flight = *player.Flight;
    if (flight.IsOpen || flight.FlightID != in.FlightID || !flight.Paid) return;
    if (!player.SeeAd("OtherFlightsBonus")) player.Refuse("no more advertisements for today");
    player.Give(flight.InSoft ? CurrencyType::SC : CurrencyType::PP,
        Rules::AdBonusOfFlight(player.titles.configData, std::exchange(flight.Paid, 0)));
};

// Exams are passed by "EnableLicense"; these only tell how it went.
SERVE("EndLicenseActivity")(HostPlayer&, const EndExamRequest&) {};
SERVE("EndPracticeActivity")(HostPlayer&, const EndPracticeRequest&) {};

// ---- Free flights: they cost pilot points, and bring experience -------------------------------------------------------------------------
static constexpr const char* freeFlight = "free";
SERVE("FreeFlightStart")(HostPlayer& player, const FreeFlightRequest& in) {
    int price = 0;
    if (auto airplane = player.titles.GetAirplane(in.AircraftId)) {
        if (player.PremiumAccount->End <= player.now) player.Refuse("that takes the flight pass");
        price = Rules::PriceOfFreeFlight(*airplane, player.LastLicense(in.AircraftId));
    } else {
        auto charter = player.titles.charterFleet.airplanes.find(in.AircraftId);
        if (charter == player.titles.charterFleet.airplanes.end() || !player.CharterFleetAirplanes->contains(in.AircraftId))
            player.Refuse("the airplane is not the player's");
        price = charter->second.freeFlightPP;
    }
    player.Charge(CurrencyType::PP, price);
    player.Flight = OpenFlight{.FlightID = freeFlight,
        .AirplaneID = in.AircraftId,
        .Airport = in.DestinationAirportId,
        .Started = player.now,
        .Type = in.ActivityType,
        .IsOpen = true,
        .Price = price};
    return Success();
};
SERVE("FreeFlightEnd")(HostPlayer& player, const EndFreeFlightRequest& in) {
    const OpenFlight flight = *player.Flight;
    if (flight.FlightID != freeFlight || !std::exchange(player.Flight->IsOpen, false)) return Success();
    player.Flight->Price = 0;
    const int experience = in.IsCrash ? 0 : player.titles.GetFlightPassXpForFreeFlightActivity(flight.Type, player.Level());
    HostHooks::Fly(player,
        {.AirplaneID = flight.AirplaneID,
            .AirportID = flight.Airport,
            .Type = flight.Type,
            .Seconds = int(std::clamp(in.FlightDuration, 0.f, 86400.f)),
            .Crashed = in.IsCrash,
            .Perfect = in.PerfectReward && !in.IsCrash,
            .Experience = experience});
    return Success();
};

// ---- His game has ended in the air: what a flight has cost is his again -----------------------------------------------------------------
ENGINE_AT_START((HostHooks::loggedIn.Add(nullptr, [](HostPlayer& player) {
    const int price = std::exchange(player.Flight->Price, 0);
    if (price > 0 && player.TakesFlightBack()) player.Give(player.Flight->PriceIn, price);
}), true))

}  // namespace game
