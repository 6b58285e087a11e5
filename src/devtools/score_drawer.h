#pragma once
#include "engine/ui_kit.h"

namespace game {

class ScoreManager;
struct PlayerScore;

// How a flight is judged, over its picture: what was measured last, the points that are left, and which limit the sample was above.
class ScoreDrawer : public Component {
public:
    static inline bool wanted = false;
    static std::string ScoreSummary(const PlayerScore& score);           // "Altitude Score : 100" and so on
    static std::string Debug(const ScoreManager& judge);
protected:
    void OnStart() override;
    void OnUpdate() override;
private:
    Ref<Label> m_label;
    FIELDS(m_label)
};

}  // namespace game
