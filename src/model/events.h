#pragma once
#include "model/reward.h"

// Live events as they travel between server and game. Moments are seconds since 1970. Points count for an event's ranking, service points
// are what an airplane can still do in it.
namespace game {

ENUM(EventType, Flight_Activities, Spendings)
ENUM(DifficultyLevel, EASY, MEDIUM, HARD)
ENUM(CargoType, DangerousMaterials, HighVolumeGoods, Electronics, AutoParts, Textiles, Food, Medicines, Mail)
ENUM(ThresholdAchieveType, Tasks, Points)             // what a goal counts: tasks that were flown, or points
ENUM(FeeType, Airplanes, FlightPass, Level)
ENUM(EntryConditionType, None, PremiumFlightPass, Airplane, Spender)

// ---- The list of events -----------------------------------------------------------------------------------------------------------------
struct EntryFeeData { FeeType Type{}; int Value = 0; std::string ItemId; FIELDS(Type, Value, ItemId) };
struct EntryCondition {
    EntryConditionType Type{};
    std::string Code;                                 // airplanes, any of which will do: "A320,B737"
    bool IsMet = false;
    FIELDS(Type, Code, IsMet)
};
struct AllowedPlaneData {
    std::string Code;
    int RentCost = 0;                                 // hard currency; 0: it is lent
    bool CanRent = false;
    std::optional<int> StartEventPoints;              // service points when it is full; none: as usual in this event
    int CardCost = 0, CardCount = 0;                  // cards that it takes to win it, and those that the player has
    std::string OptionCode;                           // the way by which the charter fleet sells it for them
    bool IsOwned = false;
    std::optional<bool> Promoted;
    FIELDS(Code, RentCost, CanRent, StartEventPoints, CardCost, CardCount, OptionCode, IsOwned, Promoted)
};
struct PlaneStateData {
    std::string AirplaneCode;
    int64_t CurrentServicePoints = 0;
    bool Rented = false;
    FIELDS(AirplaneCode, CurrentServicePoints, Rented)
};
struct EventSummaryData {
    int64_t Id = 0;
    std::optional<int64_t> EventAssignmentId;         // there once the player has entered
    std::string Code;
    EventType Type{};
    std::string Name, Picture;                        // a text key; of content/Pictures/Events/
    int64_t StartTimestamp = 0, EndTimestamp = 0;
    std::string VariantGroup, VariantCode;
    std::optional<int> OverallCurrentScore, Position; // the player's place, from 1
    int BucketSize = 0;                               // so many compete with each other
    int64_t AllThresholds = 0;
    std::optional<int64_t> AchievedThresholds;
    int64_t UnclaimedThresholds = 0;                  // of those achieved: what they bring waits for the player
    int PlayerGroupPriority = 0, Priority = 0;        // the highest is shown first
    std::vector<Reward> VisibleRewards;
    std::vector<EntryFeeData> EntryFees;
    std::vector<EntryCondition> EntryConditions;
    std::vector<AllowedPlaneData> AllowedPlanes;
    std::vector<PlaneStateData> PlaneServicePoints;
    bool ShowPopup = false;                           // worth telling at the start
    FIELDS(Id, EventAssignmentId, Code, Type, Name, Picture, StartTimestamp, EndTimestamp, VariantGroup, VariantCode, OverallCurrentScore,
        Position, BucketSize, AllThresholds, AchievedThresholds, UnclaimedThresholds, PlayerGroupPriority, Priority, VisibleRewards,
        EntryFees, EntryConditions, AllowedPlanes, PlaneServicePoints, ShowPopup)
};
struct OverdueEventData {                             // it has ended, and the player has not had what he won
    int64_t eventId = 0;
    std::string eventName;                            // a text key
    std::vector<Reward> rewardTotals;
    int64_t eventAssignmentId = 0;
    int place = 0, bucketSize = 0;
    FIELDS(eventId, eventName, rewardTotals, eventAssignmentId, place, bucketSize)
};
struct AllEventSummaries {                            // the answer to "Events.GetPlayerEvents"
    std::optional<std::vector<EventSummaryData>> Current;
    std::vector<OverdueEventData> Unfinished;
    FIELDS(Current, Unfinished)
};
struct CurrentEventSummaries {                        // the answer to "Events.GetList"
    std::optional<std::vector<EventSummaryData>> List;
    FIELDS(List)
};

// ---- One event --------------------------------------------------------------------------------------------------------------------------
struct BonusConditionData {
    std::vector<std::string> ActivityPlanes;          // whoever flies one of them
    int BonusPoints = 0;
    FIELDS(ActivityPlanes, BonusPoints)
};
struct TaskCargoData {                                // a load to be dropped on the way
    CargoType Type{};
    int Sensitivity = 0;
    int Time = 0;                                     // seconds for all of it
    std::vector<Vec3> DropPoints;                     // latitude, longitude, feet. At the first one the flight begins
    int CapacityBoost = 0, CapacityBoostHC = 0;       // more room for this flight, and its price
    int InsuranceHC = 0;
    FIELDS(Type, Sensitivity, Time, DropPoints, CapacityBoost, CapacityBoostHC, InsuranceHC)
};
struct EventTaskData {
    int64_t Id = 0;
    int AvailablePoints = 0;
    int Cost = 0;                                     // service points that the flight takes from the airplane
    std::string Description;                          // a text key
    int TaskType = 0;                                 // an RW_FlightActivityType
    std::string DifficultySet;                        // a DifficultyLevel: "EASY"
    std::string StartAirportId, EndAirportId;         // IATA codes
    std::string WeatherCondition;                     // trouble that it brings: a skill's id; empty: none
    std::string WeatherValue;                         // wind in m/s, where it comes from, weather, clouds: "5,270,rain,overcast"
    std::string EmergencyCondition, EmergencyValue;   // what may happen, and how likely it is: "0.4"
    float DayTime = 0;                                // seconds after midnight
    BonusConditionData BonusCondition;
    std::string AllowedPlanes;                        // with the level that they need: "A320.2,B737"; empty: all of the event
    std::optional<TaskCargoData> Cargo;               // none: an ordinary flight
    FIELDS(Id, AvailablePoints, Cost, Description, TaskType, DifficultySet, StartAirportId, EndAirportId, WeatherCondition, WeatherValue,
           EmergencyCondition, EmergencyValue, DayTime, BonusCondition, AllowedPlanes, Cargo)
};
struct ThresholdRewardData {                          // a goal
    std::optional<int64_t> Id;
    int Value = 0;                                    // points or tasks that it takes
    std::vector<Reward> Rewards;
    ThresholdAchieveType AchieveType{};
    bool Claimed = false;                             // reached, and paid
    FIELDS(Id, Value, Rewards, AchieveType, Claimed)
};
struct RankingRewardData {                            // for this place, and for those after the row before
    int64_t Id = 0;
    int Place = 0;
    std::vector<Reward> Rewards;
    FIELDS(Id, Place, Rewards)
};
struct EventSpendingData {                            // what brings points in a spending event
    int64_t id = 0, event = 0;
    RewardType type = RewardType::None;               // what is spent
    int value = 0;                                    // points for each of it
    std::string code, reason;                         // the second: what for; nobody asks yet, and all of it counts
    FIELDS(id, event, type, value, code, reason)
};

struct LeaderboardPlayerData {
    int64_t Id = 0;
    std::string PlayFabId;
    int64_t Score = 0;
    std::string DisplayName, AvatarUrl;
    FIELDS(Id, PlayFabId, Score, DisplayName, AvatarUrl)
};
struct LeaderboardData {
    std::vector<LeaderboardPlayerData> PlayersInfo;   // the best first
    std::string EventName;
    std::optional<int> From;                          // the first one's place, from 1
    FIELDS(PlayersInfo, EventName, From)
};

struct EventTaskScoreData { int64_t TaskId = 0, CurrentScore = 0; FIELDS(TaskId, CurrentScore) };
struct EventSpendingScoreData {
    int64_t spending = 0, eventAssignment = 0;
    int currentScore = 0;
    FIELDS(spending, eventAssignment, currentScore)
};
struct EventAssignmentData {                          // the player in it
    int64_t Id = 0, PlayerId = 0, EventAssignmentId = 0, EventId = 0;
    std::optional<int64_t> OverallCurrentScore;
    int64_t FromTimestamp = 0, ToTimestamp = 0;
    std::optional<int64_t> UpdatedAt;
    int64_t CreatedAt = 0;
    std::vector<EventTaskScoreData> TaskScores;       // of every task, 0 at first
    std::vector<EventSpendingScoreData> EventSpendingScores;
    std::vector<PlaneStateData> PlaneServicePoints;
    FIELDS(Id, PlayerId, EventAssignmentId, EventId, OverallCurrentScore, FromTimestamp, ToTimestamp, UpdatedAt, CreatedAt, TaskScores,
           EventSpendingScores, PlaneServicePoints)
};
struct EventDetailsData {                             // the answer to "Events.Assignment.Enter"
    int64_t Id = 0;
    EventAssignmentData EventPlayerData;
    std::vector<EventTaskData> Tasks;
    std::vector<ThresholdRewardData> ThresholdRewards;                   // the lowest first
    std::vector<RankingRewardData> RankingRewards;
    std::vector<AllowedPlaneData> AllowedPlanes;
    std::vector<EventSpendingData> Spendings;
    LeaderboardData Leaderboard;                      // its first places
    int Position = 0;
    int MaxServicePoints = 0;                         // of an airplane that is full
    EventType Type{};
    FIELDS(Id, EventPlayerData, Tasks, ThresholdRewards, RankingRewards, AllowedPlanes, Spendings, Leaderboard, Position, MaxServicePoints,
        Type)
};

// ---- What flights, service and money do in it -------------------------------------------------------------------------------------------
struct CargoScoreCompounds { int Capacity = 0, TimeLeft = 0, CargoCondition = 0; FIELDS(Capacity, TimeLeft, CargoCondition) };
struct LiveOpsEventGetScoreResponse {
    int64_t BaseScore = 0, UpgradeBonus = 0, TaskBonus = 0;
    int64_t TaskScore = 0;                            // their sum
    float Account = 1;                                // what a premium account makes of each point: the one that he began this flight with
    int64_t CurrentScore = 0;                         // the player's in this event, from now on
    std::vector<int64_t> ThresholdRewardIds;          // goals that this flight has reached, and what they brought: it is paid
    std::vector<Reward> RewardTotals;
    std::optional<CargoScoreCompounds> Cargo;
    FIELDS(BaseScore, UpgradeBonus, TaskBonus, TaskScore, Account, CurrentScore, ThresholdRewardIds, RewardTotals, Cargo)
};
struct LiveOpsEventsServicePointsStateResponse {
    int64_t EventAssignmentId = 0;
    std::string AirplaneId;
    int64_t CurrentEventPoints = 0;                   // its service points from now on
    FIELDS(EventAssignmentId, AirplaneId, CurrentEventPoints)
};
struct SpendingThresholdDetails {
    int64_t EventId = 0, Id = 0;
    int Index = 0;                                    // from 0
    int64_t Value = 0;
    FIELDS(EventId, Id, Index, Value)
};
struct LiveOpsEventProcessSpendingResponse {
    std::vector<int64_t> ThresholdRewardIds;          // what was paid, when that was asked for
    std::vector<Reward> RewardTotals;
    std::vector<SpendingThresholdDetails> ThresholdRewards;              // goals that were reached just now
    FIELDS(ThresholdRewardIds, RewardTotals, ThresholdRewards)
};

// ---- Cards that are good for one event --------------------------------------------------------------------------------------------------
struct EventCardsData {                               // read-only "EventCards", under "e:" and the event's code
    OrderedMap<std::string, int> plane;               // by airplane
    OrderedMap<std::string, int> toolbox;             // by what each adds to an airplane's service points: "25%" or "200"
    FIELDS(plane, toolbox)
};

}  // namespace game
