#pragma once
#include "model/player_records.h"
#include "model/reward.h"

// What the game sends along with its calls, and what the embedded host reads and answers. Members carry the names of the wire.
namespace game {

struct NoParameters { FIELDS() };
struct Success { bool Success = true; FIELDS(Success) };                 // what functions answer that have nothing else to say

// ---- The start, the player, tutorials, tracking ---------------------------------------------------------------------------------------
struct HandlerRequest { std::string Name; Json Parameters; FIELDS(Name, Parameters) };
struct RequestMany { std::vector<HandlerRequest> Handlers; bool SerializeResults = true; FIELDS(Handlers, SerializeResults) };
struct HandlerResult { std::string Name; std::optional<std::string> Result; FIELDS(Name, Result) };      // JSON; none: it refused
struct RequestManyResults { std::vector<HandlerResult> Results; FIELDS(Results) };

struct InitPilotRequest { bool IgnoreLicenses = false; FIELDS(IgnoreLicenses) };
struct RecoverPilotRequest { bool CreateEmptyPilot = false; FIELDS(CreateEmptyPilot) };
struct StatisticValue { std::string StatisticName; int Value = 0; FIELDS(StatisticName, Value) };
struct KeysRequest { std::vector<std::string> Keys; FIELDS(Keys) };
struct VersionRequest { int VersionNumber = 0; FIELDS(VersionNumber) };
struct AchievementRequest { std::string AchievementID; FIELDS(AchievementID) };
struct ReplayRequest { std::string PlayFabId; FIELDS(PlayFabId) };
struct ReplayFile { std::string DownloadUrl; FIELDS(DownloadUrl) };
struct ReplayResult { OrderedMap<std::string, ReplayFile> Metadata; FIELDS(Metadata) };
struct SwitchPlayerRequest { std::string SourcePlayfabID; FIELDS(SourcePlayfabID) };
struct TutorialRequest { std::string TutorialCode, StepCode; FIELDS(TutorialCode, StepCode) };
struct TrackRequest { std::string Key; std::optional<int64_t> End; FIELDS(Key, End) };
struct ClickRequest { std::string ItemId, Scenario; std::optional<std::string> ReferenceCode; FIELDS(ItemId, Scenario, ReferenceCode) };
struct NavigationRequest { std::string FromScreen, ToScreen; FIELDS(FromScreen, ToScreen) };

// ---- Flights and slots -------------------------------------------------------------------------------------------------------------------
struct SlotRequest { int SlotID = 0; FIELDS(SlotID) };
struct AssignRequest { std::string AssignActivities; FIELDS(AssignActivities) };     // JSON: a list of SlotActivity
struct StartFlightRequest {
    std::string FlightID;
    int SlotID = -1;                                  // -1: an exam, a charter, free or event flight
    std::string LicenseID, CarrierID;
    RW_FlightActivityType ActivityType{};
    std::string DepartureAirport, ArrivalAirport;
    int StartDate = 0;
    bool Simulation = false, IsVCSReward = false;     // without help; paid in soft currency
    int VersionNumber = 0;
    FIELDS(FlightID, SlotID, LicenseID, CarrierID, ActivityType, DepartureAirport, ArrivalAirport, StartDate, Simulation, IsVCSReward, VersionNumber)
};
struct EndFlightRequest {
    std::string FlightID;
    int SlotID = -1, PPReward = 0, SoftReward = 0;
    bool CrashResult = false;
    int FlightDuration = 0;                           // seconds
    bool PerfectReward = false;
    std::string FlightParams;                         // JSON: how well each part was flown
    Json Scores;
    FIELDS(FlightID, SlotID, PPReward, SoftReward, CrashResult, FlightDuration, PerfectReward, FlightParams, Scores)
};
struct AdsBonusRequest { std::string FlightID; int Reward = 0, AdsReward = 0; FIELDS(FlightID, Reward, AdsReward) };
struct SlotsResult { std::optional<std::vector<SlotRecord>> Slots; FIELDS(Slots) };
struct EndExamRequest { std::string LicenseID, LicenseFlightResult; FIELDS(LicenseID, LicenseFlightResult) };       // "1": passed
struct EndPracticeRequest { std::string LicenseID; bool WasSuccessful = false; FIELDS(LicenseID, WasSuccessful) };
struct FreeFlightRequest {
    std::string AircraftId, StartAirportId, DestinationAirportId, LicenseId;         // the last is a licence's name
    RW_FlightActivityType ActivityType{};
    FIELDS(AircraftId, StartAirportId, DestinationAirportId, LicenseId, ActivityType)
};
struct EndFreeFlightRequest { float FlightDuration = 0; bool IsCrash = false; FIELDS(FlightDuration, IsCrash) };

// ---- Contracts and hired pilots --------------------------------------------------------------------------------------------------------------
struct AcceptContractRequest {
    std::string ContractID, TemplateID, AirplaneID, AirportHubID, AirportOtherID;    // the last with commas
    int Duration = 0, Reward = 0, RewardAD = 0, RewardVCP = 0, Revenue = 0, Cost = 0;
    std::optional<int> SkipActivities;                // only to skip it: the price that was shown
    std::string AssignActivities;
    int VersionNumber = 0;
    FIELDS(ContractID, TemplateID, AirplaneID, AirportHubID, AirportOtherID, Duration, Reward, RewardAD, RewardVCP, Revenue, Cost,
           SkipActivities, AssignActivities, VersionNumber)
};
struct CollectContractRequest { std::string ContractID; bool IsADView = false, NeedPilots = true; FIELDS(ContractID, IsADView, NeedPilots) };
struct ContractRequest { std::string ContractID; FIELDS(ContractID) };
// Only what has changed.
struct CareerResult {
    std::optional<std::vector<WorkerRecord>> Workers;
    std::optional<std::vector<ContractSituationRecord>> ContractSituation;
    std::optional<std::vector<SlotRecord>> Slots;
    FIELDS(Workers, ContractSituation, Slots)
};
struct AssignWorkerRequest {
    int WorkerID = -1;                                // -1: the first idle one
    std::string AirplaneID, AirportHubID, AirportOtherID;
    int FlightDuration = 0, RewardVCS = 0, RewardVCSAD = 0, StartTS = 0, AirportTZOffset = 0, OtherAirportTZOffset = 0;
    std::string LicenseID;
    FIELDS(WorkerID, AirplaneID, AirportHubID, AirportOtherID, FlightDuration, RewardVCS, RewardVCSAD, StartTS, AirportTZOffset,
           OtherAirportTZOffset, LicenseID)
};
struct SkipWorkerRequest { int WorkerID = -1, SkipWorkerAct = 0; FIELDS(WorkerID, SkipWorkerAct) };
struct CollectWorkerRequest { int WorkerID = -1; bool IsADView = false; FIELDS(WorkerID, IsADView) };
struct WorkerRequest { int WorkerID = -1; FIELDS(WorkerID) };
struct DailyRewardRequest { int Reward = 0; bool ResetReward = true; FIELDS(Reward, ResetReward) };

// ---- Challenges --------------------------------------------------------------------------------------------------------------------------------
struct ActivateChallengeRequest { int Rank = 0, TournamentID = 0, VersionNumber = 0; FIELDS(Rank, TournamentID, VersionNumber) };
struct SubscriptionResult { TournamentSubscriptionRecord TournamentSubscription; FIELDS(TournamentSubscription) };
struct StartChallengeRequest { int TournamentID = 0, TryCost = 0; FIELDS(TournamentID, TryCost) };
struct EndChallengeRequest { int TournamentID = 0, LeaderboardVersion = 0, Score = 0; FIELDS(TournamentID, LeaderboardVersion, Score) };
struct CollectChallengeRequest {
    int TournamentID = 0, LeaderboardVersion = 0, RewardVCS = 0, RewardPP = 0, RewardVCP = 0;
    bool Expired = false;
    FIELDS(TournamentID, LeaderboardVersion, RewardVCS, RewardPP, RewardVCP, Expired)
};

// ---- Licences and airplanes ----------------------------------------------------------------------------------------------------------------------
struct LicenseRequest { std::string LicenseID; FIELDS(LicenseID) };
struct FinishLicenseRequest {
    std::string LicenseID;
    bool UsePremiumCurrency = false, ForceUnlock = false;                // force: with the exam
    FIELDS(LicenseID, UsePremiumCurrency, ForceUnlock)
};
struct EnableLicenseRequest {
    std::string LicenseID;
    LicenseExamStatus ExamResult = LicenseExamStatus::Completed;
    bool UsePremiumCurrency = false;
    FIELDS(LicenseID, ExamResult, UsePremiumCurrency)
};
struct ReduceLicenseRequest {
    std::string LicenseID;
    std::optional<std::vector<UserConsumableData>> Consumables;          // none: an advertisement was watched
    FIELDS(LicenseID, Consumables)
};
struct BuyAircraftRequest {
    std::string LicenseID;
    bool UsePremiumCurrency = false, UseConsumable = false;
    FIELDS(LicenseID, UsePremiumCurrency, UseConsumable)
};

// ---- Advertisements ------------------------------------------------------------------------------------------------------------------------------------
struct AdPlacementData {                              // where one may come
    std::string PlacementID;
    int AdType = 0;                                   // 1 by itself, 2 when the player chooses it
    bool IsEnabled = false;
    int TimeBetweenAds = 0, DailyLimit = 0;           // seconds; a limit of 0: none
    int ButtonLocation = -1;
    game::RewardType RewardType = game::RewardType::None;
    std::optional<float> RewardValue;
    int DailyLimitLeft = 0, NextAdTsSec = 0;          // for this player
    FIELDS(PlacementID, AdType, IsEnabled, TimeBetweenAds, DailyLimit, ButtonLocation, RewardType, RewardValue, DailyLimitLeft, NextAdTsSec)
};
struct PlacementRequest { std::string PlacementID; FIELDS(PlacementID) };
struct AdRewardData {
    int NextAdTsSec = 0, DailyLimitLeft = 0, ClaimStatus = 0;
    std::vector<Reward> Rewards;
    FIELDS(NextAdTsSec, DailyLimitLeft, ClaimStatus, Rewards)
};
struct SeenAds { int Today = 0, Count = 0, Last = 0; FIELDS(Today, Count, Last) };   // the day as a number

// ---- Money, things to use up, skills ---------------------------------------------------------------------------------------------------------------
struct ExchangeRequest { std::string CurrencyCodeFrom, CurrencyCodeTo; int Amount = 0; FIELDS(CurrencyCodeFrom, CurrencyCodeTo, Amount) };   // received
struct PackRequest { std::string PackId; FIELDS(PackId) };
struct ConsumableRequest { std::string Code; int Count = 0; bool UseImmediately = false; FIELDS(Code, Count, UseImmediately) };
struct ShopRequest { std::string Id, CategoryId; bool AdShown = false; FIELDS(Id, CategoryId, AdShown) };
struct ResearchRequest { std::string SkillId; int Level = 0, SecondsToSkip = 0; FIELDS(SkillId, Level, SecondsToSkip) };

// ---- The charter fleet ---------------------------------------------------------------------------------------------------------------------------------
struct CharterAirplaneRequest { std::string AirplaneId; int RefillType = 0, Amount = 0; FIELDS(AirplaneId, RefillType, Amount) };
struct CharterOptionRequest { std::string OptionId; FIELDS(OptionId) };
struct CharterAirportRequest { std::string AirportId, AirplaneId; FIELDS(AirportId, AirplaneId) };
struct CharterFlightRequest { std::string FlightId; float FlightDuration = 0, Grade = 0; FIELDS(FlightId, FlightDuration, Grade) };      // grade 0: crashed
struct CharterLicenseRequest { std::string LicenseId; bool IsSuccess = false; FIELDS(LicenseId, IsSuccess) };

}  // namespace game
