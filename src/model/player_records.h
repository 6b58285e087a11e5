#pragma once
#include "model/activity.h"
#include "model/career.h"

// What the server keeps of a player, record by record, as it travels. The game's own classes (UserSlotData and its like) derive from
// these and know what to do with them; the backend only stores them.
// Moments are seconds since 1970, durations seconds. An empty text stands for "none".
namespace game {

// ---- Flights -------------------------------------------------------------------------------------------------------------------
ENUM(eFlightType, NONE = -1, REAL, SHIFTED, FAKE)     // scheduled, a scheduled one at another time, made up

// One flight that the player may fly: as the game proposes it to the server.
struct SlotActivity {
    int SlotID = 0;
    eFlightType FlightType = eFlightType::NONE;
    RW_FlightActivityType ActivityType = RW_FlightActivityType(-1);
    RW_ChallengeType ChallengeType = RW_ChallengeType::INVALID;
    int64_t ExpireDate = 0;
    int Duration = 0;
    std::string FlightID, FlightNumber, CarrierID, AirplaneID;
    std::string AirportID, OtherAirportID;            // where it takes place, and the other end
    int LandingRWIndex = 0, TakeOffRWIndex = 0;       // among the active runways
    int AirportTZOffset = 0, OtherAirportTZOffset = 0;                   // whole hours
    FIELDS(SlotID, FlightType, ActivityType, ChallengeType, ExpireDate, Duration, FlightID, FlightNumber, CarrierID, AirplaneID, AirportID,
           OtherAirportID, LandingRWIndex, TakeOffRWIndex, AirportTZOffset, OtherAirportTZOffset)
};

// Read-only "Slots": the same with what has become of it. Slots of contracts have ids below 0.
struct SlotRecord : SlotActivity {
    std::string ContractID;
    bool Completed = false;
    int64_t RefreshFinishDate = 0;                    // until when it recharges; 0: it doesn't
    bool Consoled = false;                            // lost before, which has paid a little
    FIELDS(BASE(SlotActivity), ContractID, Completed, RefreshFinishDate, Consoled)
};

// Read-only "FlightPlan": the flight that was started last.
struct FlightPlanRecord {
    std::string FlightID, LicenseID, AirplaneID;
    RW_FlightActivityType ActivityType = RW_FlightActivityType::TAKEOFF;
    std::string DepartureAirport, ArrivalAirport;
    int64_t StartDate = 0;
    int ApproximateDuration = 0;
    bool Simulation = false;
    FIELDS(FlightID, LicenseID, AirplaneID, ActivityType, DepartureAirport, ArrivalAirport, StartDate, ApproximateDuration, Simulation)
};

// ---- The airline -----------------------------------------------------------------------------------------------------------------
struct AirlineRecord {                                // read-only "Airline"; colours as "RRGGBB"
    std::string Name, C1 = "FFFFFF", C2 = "737B7B", C3 = "3B7D86";
    FIELDS(Name, C1, C2, C3)
    friend bool operator==(const AirlineRecord&, const AirlineRecord&) = default;
};

struct AirRouteRecord {                               // read-only "AirRoutes": one more with each contract, repeats included
    std::string AirRouteID, AirplaneID, AirportHubID, AirportOtherID;    // the first is the other three in a row
    int64_t OpenTS = 0;
    FIELDS(AirRouteID, AirplaneID, AirportHubID, AirportOtherID, OpenTS)
};

struct ContractRecord {                               // read-only "Contracts"
    std::string ContractID, TemplateID, AirplaneID, AirportHubID;
    std::string AirportOtherID;                       // sorted, with commas: "EGLL,LIRF"
    int Duration = 0;
    int Reward = 0, RewardVCP = 0;                    // soft currency before the player's bonuses, or hard currency
    int RewardAD = 0;                                 // on top, for an advertisement
    int Cost = 0;
    int64_t StartTS = 0;
    bool IsADView = false;
    FIELDS(ContractID, TemplateID, AirplaneID, AirportHubID, AirportOtherID, Duration, Reward, RewardVCP, RewardAD, Cost, StartTS, IsADView)
};

struct ContractSituationRecord {                      // read-only "ContractSituation": how many contracts are left to fly
    std::string AirplaneID;
    int AvailableCount = 0;
    FIELDS(AirplaneID, AvailableCount)
};

struct WorkerRecord {                                 // read-only "Workers": a hired pilot, idle without a destination
    int WorkerID = -1;
    std::string AirplaneID, AirportHubID, AirportOtherID, FlightID;
    int FlightDuration = 0, RewardVCS = 0;            // both before the player's bonuses
    int RewardVCSAD = 0, AirportTZOffset = 0, OtherAirportTZOffset = 0;
    int64_t StartTS = 0;
    bool IsADView = false;
    FIELDS(WorkerID, AirplaneID, AirportHubID, AirportOtherID, FlightID, FlightDuration, RewardVCS, RewardVCSAD, AirportTZOffset,
           OtherAirportTZOffset, StartTS, IsADView)
};

// ---- What the player has learned and owns ------------------------------------------------------------------------------------------
struct LicenseRecord {                                // read-only "Patents"; a bought airplane is one, too
    std::string LicenseID, AirplaneID;
    int64_t TimeStatus = 0;                           // since when the player waits for the exam; 0: no wait
    LicenseExamStatus ExamStatus = LicenseExamStatus::NotCompleted;
    int64_t TimeCompleted = 0;
    bool Passed() const { return ExamStatus != LicenseExamStatus::NotCompleted; }
    FIELDS(LicenseID, AirplaneID, TimeStatus, ExamStatus, TimeCompleted)
};

struct StatisticRecord {                              // overall, and read-only "StatAircrafts", "StatAirports"
    std::string StatisticID;                          // an airplane or an airport
    int Route = 0, Crash = 0, FlightTime = 0, Takeoff = 0, TakeoffComplete = 0, Landing = 0, LandingComplete = 0, FlightComplete = 0,
        RewardDaily = 0, SoftCurrencyEarned = 0, PilotPointsEarned = 0, Challenge = 0, PerfectActivity = 0, WorkersActivityComplete = 0;
    bool IsPremium = false;
    float PremiumMultiplier = 2;                      // of contracts and hired pilots, once the airplane has its VIP cabin
    std::string CurrentSkin;
    std::vector<std::string> AvailableSkins;
    FIELDS(StatisticID, Route, Crash, FlightTime, Takeoff, TakeoffComplete, Landing, LandingComplete, FlightComplete, RewardDaily,
           SoftCurrencyEarned, PilotPointsEarned, Challenge, PerfectActivity, WorkersActivityComplete, IsPremium, PremiumMultiplier,
           CurrentSkin, AvailableSkins)
};

// A flight that has ended, as those counters see it.
struct FlownFlight {
    std::string AirplaneID, AirportID;                // the second: what was to be discovered, the other end of the flight
    RW_FlightActivityType Type{};
    int Seconds = 0, Soft = 0, Points = 0;            // what it paid
    bool Crashed = false, Perfect = false;
    std::optional<int> Experience;                    // for the flight pass; none: as for any flight of its kind
};

struct SkillTreeSkillPlayerData {                     // read-only "Skills"
    std::string SkillId;
    game::SkillType SkillType{};
    int64_t StartResearchTimestamp = 0;
    std::optional<int64_t> EndResearchTimestamp;
    int Level = 0;                                    // from 0; the one that is learnt until that moment
    bool IsLearning(int64_t now) const { return EndResearchTimestamp.value_or(0) > now; }
    int GetCurrentLevel(int64_t now) const { return EndResearchTimestamp ? Level - IsLearning(now) : -1; }           // -1: none is finished
    FIELDS(SkillId, SkillType, StartResearchTimestamp, EndResearchTimestamp, Level)
};

struct UserConsumableData {                           // read-only "Consumables"
    std::string Code;
    int Count = 0;
    FIELDS(Code, Count)
};

struct LootboxStateData {                             // read-only "LootBoxes"
    std::string id;
    int64_t acquiredTimestamp = 0;
    std::optional<int64_t> claimedTimestamp;          // none: still closed
    FIELDS(id, acquiredTimestamp, claimedTimestamp)
};

struct ShopPurchaseData {                             // read-only "ShopPurchasedItems"
    std::string ItemId;
    int64_t LastPurchaseTimestamp = 0;
    int PurchaseCount = 0;
    FIELDS(ItemId, LastPurchaseTimestamp, PurchaseCount)
};

struct PremiumAccount {                               // read-only "PremiumAccount"
    int64_t End = 0;
    FIELDS(End)
    friend bool operator==(const PremiumAccount&, const PremiumAccount&) = default;
};

ENUM(BoosterType, None, CargoInsurance, CargoCapacity)
struct BoosterData {                                  // read-only "Boosters": of live events
    int id = 0;
    BoosterType type{};
    std::string ref;                                  // what it is for
    std::optional<int> multiply, add;
    std::optional<int64_t> ends;                      // Unix seconds; who uses it looks
    FIELDS(id, type, ref, multiply, add, ends)
};

// ---- What the player has taken part in ------------------------------------------------------------------------------------------------
struct TournamentSubscriptionRecord {                 // read-only "TournamentSubscription"
    int ChallengeID = 0;
    std::string LeaderboardID;
    int Version = -1, NumberOfTries = 0;              // version -1: none
    int Rank = 0;                                     // the player's when he entered; 0 in older records
    FIELDS(ChallengeID, LeaderboardID, Version, NumberOfTries, Rank)
};

struct TutorialStatus {                               // read-only "TutorialStatuses"; without that key all are done
    std::string TutorialCode;
    std::vector<std::string> CompletedSteps;
    bool IsCompleted = false, IsSkipped = false;
    FIELDS(TutorialCode, CompletedSteps, IsCompleted, IsSkipped)
};

struct TrackedItem {                                  // read-only "Tracker", by item
    int64_t from = 0, last = 0;
    int count = 0;
    std::optional<int64_t> end;
    FIELDS(from, last, count, end)
};

struct UserSegmentData {                              // read-only "Segment": tables of which this player has a version of his own
    std::string Segment;
    std::vector<std::string> Tables;
    FIELDS(Segment, Tables)
};

}  // namespace game
