#pragma once
#include "engine/engine.h"
#include "model/activity.h"

namespace game {

struct LevelData {                                    // title data "Livello"; row n is level n
    int Level = 0, Route = 0;                         // with how many air routes it is reached
    float FlightXpFactor = 0;
    FIELDS(Level, Route, FlightXpFactor)
};
struct RankData {                                     // title data "Rank"; row n is rank n
    int Rank = 0, Level = 0;                          // the first level of it
    FIELDS(Rank, Level)
};
struct AchievementData {                              // title data "Achievements": three goals, one after the other
    std::string AchievementID;
    int Value1 = 0, Value2 = 0, Value3 = 0;
    int Reward1 = 0, Reward2 = 0, Reward3 = 0;        // hard currency
    std::string Function;                             // what is counted: "STATS,Landing,LandingComplete"
    std::string Label;                                // how it reads: GENERIC, CURRENCY, TIME_HOUR
    int Value(int level) const { return std::array{Value1, Value2, Value3}.at(level); }              // levels from 0
    int Reward(int level) const { return std::array{Reward1, Reward2, Reward3}.at(level); }
    FIELDS(AchievementID, Value1, Value2, Value3, Reward1, Reward2, Reward3, Function, Label)
};
struct WorkersData {                                  // title data "Workers"
    int Worker = 0, Route = 0;                        // so many hired pilots from so many air routes on
    float RewMult = 0, MaxSkip = 0, MinSkip = 0;      // shares: of a flight's pay; of that, to skip a flight at its start and at its end
    FIELDS(Worker, Route, RewMult, MaxSkip, MinSkip)
};

// How much each part of a flight counts for its score. Title data "ActivityMultiplier".
struct ActivityMultiplierData {
    int Level = 0;
    float FlightPath = 0, GForce = 0, Landing = 0, TaxiPath = 0, Gate = 0, Engine = 0;
    FIELDS(Level, FlightPath, GForce, Landing, TaxiPath, Gate, Engine)
};
struct FlightsMultiplierData {                        // title data "FlightsMultiplier"
    int Difficulty = 0;
    float VCSMultiplier = 0;                          // how much more an emergency pays: 0.1 is 10 %
    FIELDS(Difficulty, VCSMultiplier)
};
struct ArcadeMalusData {                              // title data "ArcadeMalus"
    int Level = 0;
    float ArcadeMalus = 0;                            // share of the reward that help with flying costs
    FIELDS(Level, ArcadeMalus)
};
struct FlightPassFlightXpData {                       // title data "FlightPassFlightXp"
    RW_FlightActivityType ActivityType{};
    float FlightDuration = 0;                         // seconds, from which on it counts
    int Xp = 0;
    float FreeFlightXp = 0;
    FIELDS(ActivityType, FlightDuration, Xp, FreeFlightXp)
};

// How strong emergencies are. Title data "EmergencyDistribution"; row n is level n.
struct EmergencyDistributionData {
    int Level = 0;
    float Step0 = 0, Step1 = 0, Step2 = 0, Step3 = 0, Step4 = 0, Step5 = 0;          // weights: none, then ever harder ones
    FIELDS(Level, Step0, Step1, Step2, Step3, Step4, Step5)
    float GetRandomEmergency(Random& randomizer) const;                  // 0 to 1
};

}  // namespace game
