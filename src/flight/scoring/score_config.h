#pragma once
#include "engine/engine.h"

namespace game {

class BaseLevel;

ENUM(PlayerScoreType, Altitude, Angle, Distance, Acceleration, Roll, Landing, Engines, TaxiwayAccuracy, Gate)      // what is measured
ENUM(ActivityScoreType, FlightPath, PassengerComfort, TouchdownSoftness, DockAtFinger, Engines, TaxiwayAccuracy)   // what the debrief shows

// How a flight was flown, 0 to 100 each. The backend gets it.
struct PlayerScore {
    float AltitudeScore = 100, AngleScore = 100, DistanceScore = 100, AccelerationScore = 100, RollScore = 100, LandingScore = 0;
    FIELDS(AltitudeScore, AngleScore, DistanceScore, AccelerationScore, RollScore, LandingScore)

    float NormalizedAltitude() const { return AltitudeScore / 100; }
    float NormalizedAngle() const { return AngleScore / 100; }
    float NormalizedDistance() const { return DistanceScore / 100; }
    float NormalizedAcceleration() const { return AccelerationScore / 100; }
    float NormalizedRoll() const { return RollScore / 100; }
    float NormalizedLanding() const { return LandingScore / 100; }
};

// A sample above the value costs so many points.
struct Threshold {
    float ThresholdValue = 0, PenaltyAmount = 0;
    FIELDS(ThresholdValue, PenaltyAmount)
};

// How far from the planned path an event's flight may stray: metres, degrees.
struct FlightLimits {
    float Distance = 0, Angle = 0;
    FIELDS(Distance, Angle)
};

// ---- What the measures count for --------------------------------------------------------------------------------------------------------
struct PlayerScoreFactor {
    PlayerScoreType Type{};
    float Factor = 0;
    FIELDS(Type, Factor)
    float CalculateScore(const PlayerScore& score, const BaseLevel& level) const;
};
// A line of the debrief, 0 to 1, and what it is made of.
struct ScoreActivityFactors {
    ActivityScoreType ActivityType{};
    float ActivityFactor = 0;                                            // its weight in a total
    std::vector<PlayerScoreFactor> Factors;
    FIELDS(ActivityType, ActivityFactor, Factors)
    float GetFactor(PlayerScoreType type) const;
    float FactorSize() const;
    float CalculateScore(const PlayerScore& score, const BaseLevel& level) const;
};
struct ScorePackage {
    std::vector<std::pair<ActivityScoreType, float>> Scores;             // in the order in which they were asked for
    float TotalScore = 0, FactorSize = 0;
};
struct ScoreFactorContainer {
    std::vector<ScoreActivityFactors> Factors;
    FIELDS(Factors)
    const ScoreActivityFactors* GetFactors(ActivityScoreType type) const;            // null: nothing counts for it
    float GetFactor(ActivityScoreType flightType, PlayerScoreType scoreType) const;
    // The sum of the lines over the sum of their weights: what a cargo flight pays by.
    float CalculateScore(const PlayerScore& score, const BaseLevel& level, const std::vector<ActivityScoreType>& types) const;
    // Each line by its weight: what an event's flight pays by.
    ScorePackage CalculateScoreDetails(const PlayerScore& score, const BaseLevel& level, const std::vector<ActivityScoreType>& types) const;
};

// content/ProdConfigs/Scoring/ScoreConfig.json: what a mistake costs.
class ScoreConfig : public DataAsset {
public:
    std::vector<Threshold> DegreeThresholds, DistanceThresholds, AltitudeThresholds;     // off the path: degrees, metres, metres
    std::vector<Threshold> AccelerationThresholds, RollThresholds;                       // m/s2 up and down, degrees
    float LandingCoefficient = 0;                                        // points for each (m/s)2 at touchdown; negative
    game::FlightLimits FlightLimits;
    ScoreFactorContainer ScoreFactors;
    FIELDS(DegreeThresholds, DistanceThresholds, AltitudeThresholds, AccelerationThresholds, RollThresholds, LandingCoefficient,
        FlightLimits, ScoreFactors)
};

}  // namespace game
