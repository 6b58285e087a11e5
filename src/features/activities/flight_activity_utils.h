#pragma once
#include "world/flights/rw_flight_activity.h"

namespace game {

class AirplaneData;
class PlayerData;

// Whether a part of a flight can be played now: from some time before its moment (take-off, leaving the gate, landing) until then.
struct FlightActivityUtils {
    static int GetActivityTimePlayableSeconds() { return RW_FlightActivity::PlayableSeconds(); }         // 0 before the login
    static int GetActivityTimePlayableMinute() { return GetActivityTimePlayableSeconds() / 60; }
    static Ref<PlayerData> Player();                   // once the tables are there, too
    static std::vector<std::shared_ptr<RW_Airport>> HubsFor(const AirplaneData& airplane);   // of his: a large one needs a longer runway
    static RW_FlightActivityState GetActivityState(const RW_Flight& flight, RW_FlightActivityType type); // UNUSABLE: not yet
    static int GetPlayableOffset(const RW_Flight& flight, RW_FlightActivityType type);       // seconds; below 0: until then; 0: now
};

ENUM(FlightActivityFilterDataSorting, DATE, REWARD)

// What a flight list shows, and in which order.
struct FlightActivityFilterData {
    bool activityLanding = true, activityCompleteLanding = true, activityTakeOff = true, activityCompleteTakeOff = true;
    // Only those that take no longer: landings and whole flights in the air, take-offs until they leave. 0 minutes: as long as they like.
    bool activityCustomLanding = false, activityCustomTakeOff = false, activityCustomFlight = false;
    int activityCustomLandingMaxDurationMins = 0, activityCustomTakeOffMaxDurationMins = 0, activityCustomFlightMaxDurationMins = 0;
    std::vector<int> filtersSelectedAirplanesIdxs;     // among the airplanes of the title data
    bool filtersAvailableFlights = true, filtersBookableFlights = true;  // can start now; will be there later
    FlightActivityFilterDataSorting sorting = FlightActivityFilterDataSorting::DATE;

    void InitWithDefaults();                           // everything, with the airplanes that the player may fly
    const std::vector<int>& GetDefaultAirplanesSelection();
    void LoadStoredDataOrDefault();
    void StoreData() const;
    bool operator==(const FlightActivityFilterData& other) const;        // in whichever order the airplanes stand

    using Activity = std::shared_ptr<RW_FlightActivity>;
    bool Shows(const RW_FlightActivity& activity) const;
    std::vector<Activity> Apply(std::vector<Activity> activities) const; // in the chosen order; places that wait for a flight come last
};

}  // namespace game
