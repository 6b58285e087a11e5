#include "flying_stranger.h"

#include "flight/levels/level_live_base.h"

namespace game {

bool FlyingStranger::Flies() { return Live() && Live()->Started; }
void FlyingStranger::Fly(int minutes) {
    ASSERT_TRUE(Live());
    Player player(*Level::ActiveLevel);
    for (int i = 0; i < minutes * 60 * 30 && !player.Done(); ++i) player.Fly(), Frames(1, 1 / 30.f);
    EXPECT_EQ(Master::GameState, eGameState::WIN) << player.Report();
}
void FlyingStranger::Land() { Frames(200), Level::ActiveLevel->ShowWinSummary(); }

}  // namespace game
