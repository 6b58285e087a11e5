#include "flight/scoring/score_manager.h"

namespace game {

ScoreManager::ScoreManager() : m_config(Resources::Load<ScoreConfig>(SCORE_CONFIG_PATH)) {
    ClearScore();
    if (!m_config) {
        LogError(std::string(SCORE_CONFIG_PATH) + " is missing: no flight loses a point");
        m_config = std::make_shared<ScoreConfig>();
    }
    auto take = [](Measure& measure, std::vector<Threshold> thresholds) {
        std::ranges::stable_sort(thresholds, {}, &Threshold::ThresholdValue);
        measure.thresholds = std::move(thresholds);
    };
    take(m_angle, m_config->DegreeThresholds);
    take(m_distance, m_config->DistanceThresholds);
    take(m_altitude, m_config->AltitudeThresholds);
    take(m_acceleration, m_config->AccelerationThresholds);
    take(m_roll, m_config->RollThresholds);
}

const Threshold* ScoreManager::GetThreshold(float currentValue, const std::vector<Threshold>& thresholds) {
    for (size_t i = thresholds.size(); i--;) if (thresholds[i].ThresholdValue < currentValue) return &thresholds[i];
    return nullptr;
}
void ScoreManager::Note(Measure& measure, float value, float& score) {
    measure.last = value;
    measure.current = GetThreshold(value, measure.thresholds);
    if (measure.current) score = GetNormalizedScore(score, measure.current->PenaltyAmount);
}
void ScoreManager::SetLandingVerticalSpeed(float value) {
    m_landingVerticalSpeed = value;
    PlayerScore->LandingScore = glm::clamp(m_config->LandingCoefficient * value * value + 100, 0.f, 100.f);
}

}  // namespace game
