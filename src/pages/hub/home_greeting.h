#pragma once

namespace game {

class UIManager;

// Whoever comes on another evening is greeted at home, and hears what comes next: by a letter if there is one, else by a colleague.
struct HomeGreeting {
    static constexpr int UntilNextEvening = 8 * 3600;                    // seconds
    static constexpr int NextObjectiveHintDelaySec = 129600;             // a day and a half
    static void AfterLongBreak(UIManager& ui);         // before any letter
};

}  // namespace game
