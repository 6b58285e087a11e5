#pragma once
#include "../flight/levels/player.h"
#include "stranger.h"

namespace game {

// He flies, too: from the briefing to the debrief.
struct FlyingStranger : Stranger {
    static bool Flies();
    void Start(const std::string& words = "Start") {
        Tap(words);
        ASSERT_TRUE(Until(Flies, 20000));
    }
    // With stick and levers.
    void Fly(int minutes = 12);
    void Land();                                       // as if he had
};

}  // namespace game
