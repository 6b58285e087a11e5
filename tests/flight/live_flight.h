#pragma once
#include "../engine/world_test.h"
#include "app/master.h"
#include "flight/levels/level_live_base.h"
#include "flight/levels/test_flight.h"

#include <chrono>
#include <thread>

namespace game {

// A whole flight, as `./play --fly` starts it, without a picture. With ClientTest as its base there is a player who has an account.
template<class Base> struct LiveFlightOf : Base {
    // Until the pilot has the controls.
    Aircraft& Start(const std::string& words) {
        TestFlight flight;
        EXPECT_EQ(flight.Read(words), "");
        const Ref<Level> before = Level::ActiveLevel;
        auto begun = [&] { return level() && Level::ActiveLevel != before && level()->Started; };
        flight.Begin();
        using Machine = std::chrono::steady_clock;                             // land takes long where others keep the machine busy
        for (const auto since = Machine::now(); !begun() && Machine::now() - since < std::chrono::seconds(90);) {
            this->Frames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));         // the land is made beside the game
        }
        if (!begun()) throw std::runtime_error("the flight \"" + words + "\" never began");
        return *level()->ActiveAircraft;
    }
    static Level_LiveBase* level() { return dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get()); }
    ~LiveFlightOf() override {
        Master::GameState = eGameState::MENU;
        Master::SetPaused(false);
        Time::scale = 1;
    }
};
using LiveFlight = LiveFlightOf<WorldTest>;

}  // namespace game
