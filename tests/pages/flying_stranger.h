#pragma once
#include "../flight/levels/player.h"
#include "stranger.h"
#include "flight/levels/level_live_base.h"

namespace game {

// He flies, too: from the briefing to the debrief.
struct FlyingStranger : Stranger {
    static bool Flies() {
        auto* level = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
        return level && level->Started;
    }
    void Start(const std::string& words = "Start") {
        Tap(words);
        ASSERT_TRUE(Until(Flies, 20000));
    }
    // With stick and levers.
    void Fly(int minutes = 12) {
        auto* level = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
        ASSERT_TRUE(level);
        Player player(*level);
        for (int i = 0; i < minutes * 60 * 30 && !player.Done(); ++i) player.Fly(), Frames(1, 1 / 30.f);
        EXPECT_EQ(Master::GameState, eGameState::WIN) << player.Report();
    }
    void Land() { Frames(200), Level::ActiveLevel->ShowWinSummary(); }   // as if he had
};

}  // namespace game
