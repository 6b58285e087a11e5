#pragma once
#include "../engine/background_work.h"
#include "../engine/world_test.h"
#include "app/master.h"
#include "devtools/test_flight.h"
#include "engine/core/spare_time.h"
#include "flight/levels/level_replay.h"
#include "world/rw_main.h"

#include <chrono>

namespace game {

// A whole flight, as `./play --fly` starts it, without a picture. With ClientTest as its base there is a player who has an account.
// It is the same in each run, gust by gust: no frame hangs on how busy the machine is.
template<class Base> struct LiveFlightOf : Base {
    LiveFlightOf() { SpareTime::isEndless = true; }
    // What is made beside the game comes in the frame after the one that has asked for it.
    void Frames(int count, float dt = Time::step) { while (count--) detail::WaitForBackground(), this->world.Step(dt); }
    // Until the pilot has the controls.
    Aircraft& Start(const std::string& words) {
        TestFlight flight;
        EXPECT_EQ(flight.Read(words), "");
        return Start(words, [&] { flight.Begin(); });
    }
    Aircraft& Start(std::shared_ptr<RW_FlightActivity> activity) {
        return Start(activity->Flight->flightID, [&] { TestFlight::Begin(activity); });
    }
    // Noon of another day, with its own traffic.
    static void On(int month, int day) {
        Time::utc = DateTime::Of(2026, month, day, 12, 0, 0, DateTime::Utc);
        RW_Main::initialized = false;
    }
    template<class F> bool Until(F done) {
        const auto late = std::chrono::steady_clock::now() + std::chrono::minutes(3);
        while (!done() && std::chrono::steady_clock::now() < late) Frames(1);
        return done();
    }
    // Who asks for the way through the air or over the airport has Live().
    static Level_Replay* level() { return dynamic_cast<Level_Replay*>(Level::ActiveLevel.Get()); }
    ~LiveFlightOf() override {
        SpareTime::isEndless = false;
        Master::GameState = eGameState::MENU;
        Master::SimulationMode = false;
        Master::SetPaused(false);
        Time::scale = 1;
    }

private:
    Aircraft& Start(const std::string& name, const std::function<void()>& begin) {
        const Ref<Level> before = Level::ActiveLevel;
        auto begun = [&] { return level() && Level::ActiveLevel != before && level()->Started; };
        begin();
        if (!Until(begun)) throw std::runtime_error("the flight \"" + name + "\" never began");
        return *level()->ActiveAircraft;
    }
};
using LiveFlight = LiveFlightOf<WorldTest>;

}  // namespace game
