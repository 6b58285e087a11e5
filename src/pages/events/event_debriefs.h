#pragma once
#include "features/events/live_ops_event_manager.h"
#include "pages/debrief/mission_end_content_activity.h"

namespace game {

// content/ProdConfigs/Scoring/ScoreVisualConfig.json: what a score from 0 to 1 is called, and in which colour.
class ScoreVisualConfig : public DataAsset {
public:
    struct ScoreVisualData {
        float from = 0, to = 0;                        // up to the second, but not that itself
        std::string color, translation;                // "green"; a text key
        FIELDS(from, to, color, translation)
    };
    const ScoreVisualData* GetVisualData(float normalizedScore) const;   // null: no band holds it
private:
    std::vector<ScoreVisualData> m_visualData;
    FIELDS(m_visualData)
};

// After a flight of a live event: how it was flown, and the points that the server gives for it.
class MissionEndContentLiveOps : public MissionEndContentActivity {
protected:
    bool MayFlyAgain() const override { return false; }                  // another try begins at the event: it takes service again
    void OnContinueClick() override;
    int MostReward() const override;
    std::string EarnedIcon() const override { return "trophy"; }
    const char* EarnedWord() const override { return "mission_end_points"; }
    int WithPremium() const override;
    int NewOf(int points) const override;              // of several flights for a task the best one counts
    std::string Total() const override;                // points: those below it, and what the airplane adds
    float MeanMark() const override { return m_grade; }
    void SendEndFlightRequest() override;
    void Calculate() override;
    Node& AddMark(size_t part, float seconds) override;
    virtual void ShowScore(const LiveOpsEventGetScoreResponse& score);

    Ref<Label> m_taskScore;                            // what the flight itself has brought
    float m_grade = 0;                                 // 0 to 1; after a crash 0
private:
    int Record() const;                                // of this task, before; 0: it's new to him
    std::string SharesOfAirplane(const LiveOpsEventGetScoreResponse& score, int forTask) const;         // "20% × 150"
    void ShareAmongMarks(int points);
    void NotCounted();
    int m_withPremium = 0;                             // points
    std::shared_ptr<ScoreVisualConfig> m_visualConfig;
    FIELDS(m_taskScore, m_visualConfig)
};

// After one with a load: how much of it arrived, how well, and how soon.
class MissionEndContentCargo : public MissionEndContentLiveOps {
protected:
    void Calculate() override;
    Node& AddMark(size_t part, float seconds) override;
    void ShowScore(const LiveOpsEventGetScoreResponse& score) override;
};

}  // namespace game
