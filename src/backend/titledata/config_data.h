#pragma once
#include "engine/engine.h"

namespace game {

struct EventsConfig {
    float EnergyCostHC = 0;                       // for each missing service point of an event's airplane
    int AirplaneRentalHC = 0;
    bool AllowGeneralPlanes = false, AllowCharterPlanes = false, AutoClaimEventPlanes = false, AutoClaimOptionPlanes = false,
        ProgressMissions = false;
    FIELDS(EnergyCostHC, AirplaneRentalHC, AllowGeneralPlanes, AllowCharterPlanes, AutoClaimEventPlanes, AutoClaimOptionPlanes,
           ProgressMissions)
};

// The dials that belong to no table. Title data "Config", of which the first row counts.
struct ConfigData {
    int VCPToVCS = 0;                                 // what one of the hard currency buys: soft currency,
    float VCPToTime = 0;                              // seconds of waiting,
    int VCPToPP = 0;                                  // pilot points
    int AdsToTime = 0;                                // seconds that an advertisement takes off a wait
    std::string AdsTimeFrequency, AdsPrizeFrequency;
    int AdsRewardBonusGrind = 0, AdsRewardBonusContract = 0;             // per cent for watching one
    int CloudScriptRetryInterval = 0, CloudScriptWorkInterval = 0;       // milliseconds, of the request queue
    int CloudScriptMaxRetryNumber = 0;
    int ParkingTime = 0, EngineAlert1 = 0, EngineAlert2 = 0;             // seconds at the gate, with engines running
    int TDCurrentVersion = 0;
    int FirstIdleAlertTime = 0, SecondIdleAlertTime = 0;                 // seconds of standing on the taxi way
    int RechargeRate = 0;                             // grind quality a day
    int RechargeDecrease = 0, RechargeIncrease = 0;   // of it, for a flight paid in soft currency, and for a slot refreshed
    int GrindQualitySteps = 0;
    int PeriodRewardMin = 0, PeriodRewardMax = 0;     // minutes of the daily reward
    int LevelGrindThreshold = 0;
    int TurnamentInactiveDelta = 0;                   // seconds before its end during which nobody may start a challenge any more
    int64_t TournamentPivotDate = 0;                  // when the first challenge began
    float WMLeaderboardFetchSecsInterval = 0, OpenLeaderboardFetchSecsInterval = 0;
    int ChallengeReplay = 0, SimulatorLevelUnlock = 0, FailureCountReplay = 0, GeneratePlayStreamEvent_int = 0, MaxPositionForReplay = 0;
    std::string PricingItemClass;
    std::optional<EventsConfig> Events;
    int ThrobberTimeout = -1;                         // seconds after which an activity indicator hides by itself; below 0: never

    bool GeneratePlayStreamEvent() const { return GeneratePlayStreamEvent_int > 0; }
    FIELDS(VCPToVCS, VCPToTime, VCPToPP, AdsToTime, AdsTimeFrequency, AdsPrizeFrequency, AdsRewardBonusGrind, AdsRewardBonusContract,
           CloudScriptRetryInterval, CloudScriptWorkInterval, CloudScriptMaxRetryNumber, ParkingTime, EngineAlert1, EngineAlert2,
           TDCurrentVersion, FirstIdleAlertTime, SecondIdleAlertTime, RechargeRate, RechargeDecrease, RechargeIncrease, GrindQualitySteps,
           PeriodRewardMin, PeriodRewardMax, LevelGrindThreshold, TurnamentInactiveDelta, TournamentPivotDate,
           WMLeaderboardFetchSecsInterval, OpenLeaderboardFetchSecsInterval, ChallengeReplay, SimulatorLevelUnlock, FailureCountReplay,
           GeneratePlayStreamEvent_int, MaxPositionForReplay, PricingItemClass, Events, ThrobberTimeout)
};

}  // namespace game
