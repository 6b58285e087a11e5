#pragma once
#include "engine/core/event.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

class HomeContent;

// What the news at home tell: first what waits for the player, then his next goal, then the weather, at his own hubs before others.
// A tap leads there.
struct HomeNews {
    std::string icon, text;
    std::function<void(HomeContent&)> open;
    bool waits = false;                                // for him

    static std::vector<HomeNews> All();
    // A feature that has something waiting adds it:
    //     ENGINE_AT_START((HomeNews::Gathering.Add(nullptr, [](auto& all) { if (...) all.push_back({...}); }), true))
    static inline Event<std::vector<HomeNews>&> Gathering;
};

}  // namespace game
