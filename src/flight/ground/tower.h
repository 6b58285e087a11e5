#pragma once
#include "flight/overlay/text_message_entity.h"

namespace game {

// What the player hears from the tower on the ground: his airline and number come first. Nothing in challenges.
struct Tower {
    static void Say(const char* key, MessageOptions options, const std::vector<Arg>& more);

    // As the briefing has it: what blows this moment is a little more or less.
    struct Wind {
        float knots = 1, from = 0;                     // degrees
    };
    static Wind ReportedWind();
};

std::string CallSign();                                                  // the flight as the tower calls it: "Blue Heron 82215"

}  // namespace game
