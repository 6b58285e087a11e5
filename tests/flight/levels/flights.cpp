#include "../../engine/world_test.h"
#include "flight/levels/test_flight.h"
#include "player.h"

#include <chrono>
#include <thread>

namespace game {

// Whole flights, in a scene of their own.
struct WholeFlights : WorldTest {
    ~WholeFlights() override {
        Time::scale = 1;
        Master::SetPaused(false);
        Master::GameState = eGameState::MENU;
        while (Logged("/Terrain01")) {}                                  // ways over the airport that nobody reads yet
    }

    Level_Live* Start(const std::string& words) {
        TestFlight flight;
        if (const std::string wrong = flight.Read(words); !wrong.empty()) return ADD_FAILURE() << wrong, nullptr;
        flight.Begin();
        // The land comes from other threads.
        for (const auto start = std::chrono::steady_clock::now(); std::chrono::steady_clock::now() - start < std::chrono::minutes(2);) {
            Frames(1, 1 / 60.f);
            auto* level = dynamic_cast<Level_Live*>(Level::ActiveLevel.Get());
            if (level && level->Started) return level;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return ADD_FAILURE() << "it never begins", nullptr;
    }
    // True when it is won.
    bool Fly(const std::string& words, float minutes = 12) {
        Level_Live* level = Start(words);
        if (!level) return false;
        Player player(*level);
        const bool tells = std::getenv("FLIGHT_REPORT");
        const int most = int(minutes * 60 * 30);
        for (int i = 0; i < most && !player.Done(); ++i) {
            player.Fly();
            Frames(1, 1 / 30.f);
            if (tells && i % 150 == 0) std::printf("%s\n", player.Report().c_str()), std::fflush(stdout);
        }
        if (Master::GameState == eGameState::WIN) return true;
        ADD_FAILURE() << words << ": " << player.Report();
        return false;
    }
};

// From the gate to the gate: everything that a flight has.
TEST_F(WholeFlights, ATakeOffIsWon) { Fly("EGLL LFPG A320 takeoff"); }
TEST_F(WholeFlights, ALandingIsWon) { Fly("EGLL LFPG A320 landing"); }

// tools/fly-everywhere sends him to all places, in all weathers.
TEST_F(WholeFlights, DISABLED_AsTold) {
    const char* words = std::getenv("FLIGHT");
    ASSERT_TRUE(words) << "FLIGHT says which: \"EGLL LFPG A320 landing storm\"";
    Fly(words, 40);
}

}  // namespace game
