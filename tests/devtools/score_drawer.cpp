#include "../flight/steps/script_test.h"

#include "devtools/score_drawer.h"
#include "flight/scoring/score_manager.h"

namespace game {

TEST_F(ScriptTest, DevelopersSeeWhatASampleCosts) {
    auto& judge = ScoreManager::Instance();
    judge.SetRoll(50);
    EXPECT_NE(ScoreDrawer::Debug(judge).find("Roll diff | 50.0   Score Roll | 90.0 / Penalty 47 / 10"), std::string::npos)
        << ScoreDrawer::Debug(judge);
    EXPECT_NE(ScoreDrawer::ScoreSummary(*judge.PlayerScore).find("Roll Score : 90"), std::string::npos);
}

}  // namespace game
