#pragma once
#include "flight/scoring/score_config.h"
#include "foundation/singleton.h"

namespace game {

// Judges how steadily and exactly a flight is flown. Whoever watches the flight reports what he sees, once a second; each sample that is
// too large costs points.
class ScoreManager : public Singleton<ScoreManager> {
public:
    static constexpr const char* SCORE_CONFIG_PATH = "ProdConfigs/Scoring/ScoreConfig";
    ScoreManager();

    // of this flight; who keeps it has it also after the next one began
    std::shared_ptr<game::PlayerScore> PlayerScore;
    void ClearScore() { PlayerScore = std::make_shared<game::PlayerScore>(); }       // a new flight

    // Off the planned path: degrees, metres, metres of height.
    void SetAngle(float value) { Note(m_angle, value, PlayerScore->AngleScore); }
    void SetDistance(float value) { Note(m_distance, value, PlayerScore->DistanceScore); }
    void SetAltitude(float value) { Note(m_altitude, value, PlayerScore->AltitudeScore); }
    // Comfort: m/s2 up or down, degrees of bank.
    void SetAcceleration(float value) { Note(m_acceleration, value, PlayerScore->AccelerationScore); }
    void SetRoll(float value) { Note(m_roll, value, PlayerScore->RollScore); }
    void SetLandingVerticalSpeed(float value);                           // m/s at touchdown; the latest one counts

    // The last sample of each measure, and what it cost.
    struct Measure {
        float last = 0;
        const Threshold* current = nullptr;                              // null: nothing
        std::vector<Threshold> thresholds;                               // the lowest first
    };
    const Measure& Angle() const { return m_angle; }
    const Measure& Distance() const { return m_distance; }
    const Measure& Altitude() const { return m_altitude; }
    const Measure& Acceleration() const { return m_acceleration; }
    const Measure& Roll() const { return m_roll; }
    float LandingVerticalSpeed() const { return m_landingVerticalSpeed; }

    const game::FlightLimits& FlightLimits() const { return m_config->FlightLimits; }
    const ScoreFactorContainer& ScoreFactors() const { return m_config->ScoreFactors; }

    static const Threshold* GetThreshold(float currentValue, const std::vector<Threshold>& thresholds);      // the highest below it
    static float GetNormalizedScore(float currentScore, float penaltyAmount) {
        return glm::clamp(currentScore - penaltyAmount, 0.f, 100.f);
    }

private:
    static void Note(Measure& measure, float value, float& score);
    std::shared_ptr<ScoreConfig> m_config;
    Measure m_angle, m_distance, m_altitude, m_acceleration, m_roll;
    float m_landingVerticalSpeed = 0;
};

}  // namespace game
