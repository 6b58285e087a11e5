/*
 * Works out a flight's score as a mean weighted twice: the factors weigh single values within an
 * activity, and ActivityFactor weighs the activities against each other. ScoreFactorContainer
 * looks up the line of each wanted type and joins the results. CalculateScoreDetails goes the same
 * way as CalculateScore but also keeps the score of each activity it finds.
 */
#include "flight/scoring/score_config.h"

#include "flight/base_level.h"
#include "flight/scoring/level_marks.h"

namespace game {

DATA_ASSET(ScoreConfig)

float PlayerScoreFactor::CalculateScore(const PlayerScore& score, const BaseLevel& level) const {
    // Engines, TaxiwayAccuracy and Gate come from the marks of the level, the other cases from
    // score. A type with no case adds 0, while its Factor still counts in FactorSize.
    switch (Type) {
        case PlayerScoreType::Altitude: return Factor * score.NormalizedAltitude();
        case PlayerScoreType::Angle: return Factor * score.NormalizedAngle();
        case PlayerScoreType::Distance: return Factor * score.NormalizedDistance();
        case PlayerScoreType::Acceleration: return Factor * score.NormalizedAcceleration();
        case PlayerScoreType::Roll: return Factor * score.NormalizedRoll();
        case PlayerScoreType::Landing: return Factor * score.NormalizedLanding();
        case PlayerScoreType::Engines: return Factor * level.marks.Engines;
        case PlayerScoreType::TaxiwayAccuracy: return Factor * level.marks.TaxiwayPath;
        case PlayerScoreType::Gate: return Factor * level.marks.Gate;
    }
    return 0;
}

// Weights of nothing are no reason to answer with no number.
static float Share(float sum, float weights) { return weights != 0 ? sum / weights : 0; }

float ScoreActivityFactors::GetFactor(PlayerScoreType type) const {
    auto found = std::ranges::find(Factors, type, &PlayerScoreFactor::Type);
    // The first entry of a type wins. This is the bare product, not divided by the sum of the
    // weights.
    return found == Factors.end() ? 0 : found->Factor * ActivityFactor;
}
float ScoreActivityFactors::FactorSize() const {
    float sum = 0;
    for (auto& factor : Factors) sum += factor.Factor;
    return sum;
}
float ScoreActivityFactors::CalculateScore(const PlayerScore& score, const BaseLevel& level) const {
    float sum = 0;
    for (auto& factor : Factors) sum += factor.CalculateScore(score, level);
    // Factors 2 and 1 with values 1 and 0.4 give 2.4 / 3 = 0.8. ActivityFactor is left to the
    // container.
    return Share(sum, FactorSize());
}

const ScoreActivityFactors* ScoreFactorContainer::GetFactors(ActivityScoreType type) const {
    auto found = std::ranges::find(Factors, type, &ScoreActivityFactors::ActivityType);
    return found == Factors.end() ? nullptr : &*found;
}
float ScoreFactorContainer::GetFactor(ActivityScoreType flightType, PlayerScoreType scoreType) const {
    auto* factors = GetFactors(flightType);
    return factors ? factors->GetFactor(scoreType) : 0;
}
float ScoreFactorContainer::CalculateScore(
    const PlayerScore& score, const BaseLevel& level, const std::vector<ActivityScoreType>& types) const {
    float sum = 0, weights = 0;
    // A type without a line adds neither score nor weight, so the mean isn't pulled down; one
    // named twice counts twice. Scores of 0.8 with weight 3 and 0.4 with weight 1 give 2.8 / 4 =
    // 0.7.
    for (auto type : types)
        if (auto* line = GetFactors(type)) {
            sum += line->CalculateScore(score, level);
            weights += line->ActivityFactor;
        }
    return Share(sum, weights);
}
ScorePackage ScoreFactorContainer::CalculateScoreDetails(
    const PlayerScore& score, const BaseLevel& level, const std::vector<ActivityScoreType>& types) const {
    ScorePackage package;
    float sum = 0;
    for (auto type : types) {
        auto* line = GetFactors(type);
        if (!line) continue;
        package.Scores.emplace_back(type, line->CalculateScore(score, level));
        // Takes the score just stored, so it is worked out once and the total matches the details.
        sum += package.Scores.back().second * line->ActivityFactor;
        package.FactorSize += line->ActivityFactor;
    }
    package.TotalScore = Share(sum, package.FactorSize);
    return package;
}

}  // namespace game
