#pragma once
#include "../engine/world_test.h"
#include "world/rw_main.h"

// The world's database, loaded with a day's flights around noon on 7 March 2024.
struct Database : WorldTest {
    Database() {
        engine::Time::utc = engine::DateTime::Of(2024, 3, 7, 12, 0, 0, engine::DateTime::Utc);
        game::RW_Main::initialized = false;
        game::RW_Main::Init();
    }
    static void Clock(int hour, int minute = 0, int second = 0) {
        game::RW_Main::TimeUtc = engine::DateTime::Of(2024, 3, 7, hour, minute, second, engine::DateTime::Utc);
    }
};
