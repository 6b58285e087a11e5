#pragma once
#include "../engine/world_test.h"
#include "world/rw_main.h"

// The world's database with a day's flights, around noon on 7 March 2024. Loaded once for all tests: who changes the loaded flights
// says Reload().
struct Database : WorldTest {
    Database() {
        using game::RW_Main;
        engine::Time::utc = engine::DateTime::Of(2024, 3, 7, 12, 0, 0, engine::DateTime::Utc);
        static std::weak_ptr<game::RW_Flight> ours;    // gone: another test has loaded its own day
        if (ours.expired()) Reload();
        RW_Main::Init();
        if (!RW_Main::LoadedFlights.empty()) ours = RW_Main::LoadedFlights.begin()->second;
        Clock(12);
        RW_Main::Flights.clear();
        RW_Main::Activity.reset();
    }
    static void Reload() { game::RW_Main::initialized = false; }
    static void Clock(int hour, int minute = 0, int second = 0) {
        game::RW_Main::TimeUtc = engine::DateTime::Of(2024, 3, 7, hour, minute, second, engine::DateTime::Utc);
    }
};
