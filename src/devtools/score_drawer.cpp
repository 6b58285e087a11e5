#include "devtools/score_drawer.h"

#include "engine/platform/options.h"
#include "flight/levels/level.h"
#include "flight/scoring/score_manager.h"

namespace game {

COMPONENT(ScoreDrawer)
ENGINE_AT_START(Options::Add({"--scores", "", "with --fly: show how the flight is judged", [](const std::vector<std::string>&) {
                                  ScoreDrawer::wanted = true;
                                  return false;
                              }}))

std::string ScoreDrawer::ScoreSummary(const PlayerScore& s) {
    std::string text;
    for (auto& [name, score] : {std::pair("Altitude", s.AltitudeScore), {"Angle", s.AngleScore}, {"Distance", s.DistanceScore},
             {"Acceleration", s.AccelerationScore}, {"Roll", s.RollScore}, {"Landing", s.LandingScore}})
        text += Format("{0} Score : {1}\n", name, score);
    return text;
}
std::string ScoreDrawer::Debug(const ScoreManager& judge) {
    const PlayerScore& s = *judge.PlayerScore;
    std::string text;
    float sum = s.LandingScore;
    const struct { const char *name, *brief; const ScoreManager::Measure& measure; float score;
    } rows[] = {{"Direction", "Ang", judge.Angle(), s.AngleScore}, {"Distance", "Dist", judge.Distance(), s.DistanceScore},
        {"Altitude", "Alt", judge.Altitude(), s.AltitudeScore}, {"Acceleration", "Acc", judge.Acceleration(), s.AccelerationScore},
        {"Roll diff", "Roll", judge.Roll(), s.RollScore}};
    for (auto& row : rows) {
        text += Format("{0} | {1:0.0}   Score {2} | {3:0.0}", row.name, row.measure.last, row.brief, row.score);
        if (auto* limit = row.measure.current) text += Format(" / Penalty {0} / {1}", limit->ThresholdValue, limit->PenaltyAmount);
        text += '\n';
        sum += row.score;
    }
    return text +
        Format("Landing | {0:0.0}   Score Land | {1:0.0}\nScore Avg | {2:0.0}", judge.LandingVerticalSpeed(), s.LandingScore, sum / 6);
}

void ScoreDrawer::OnStart() { if (wanted) node->KeepAcrossLoads(); else node->Destroy(); }
void ScoreDrawer::OnUpdate() { if (m_label && Level::ActiveLevel) m_label->SetText(Debug(ScoreManager::Instance())); }

}  // namespace game
