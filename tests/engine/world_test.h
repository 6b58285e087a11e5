#pragma once
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/files/files.h"
#include "engine/platform/app.h"
#include "engine/platform/graphics.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/text/format.h"
#include "foundation/maths/randomizer.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <mutex>
#include <optional>
#include <unistd.h>

namespace game { extern std::optional<engine::Random> idDice; }              // of the embedded backend

// What every test of the house stands on: a world and a home folder of its own. An error line fails the test, unless the
// test says that it belongs there:
//     struct Fuel : WorldTest {};
//     TEST_F(Fuel, RefusesAHalfWrittenFile) { ...; EXPECT_TRUE(Logged("fuel.json")); }
class WorldTest : public testing::Test {
    struct Errors {
        std::mutex lock;
        std::vector<std::string> lines;
        Errors() {
            engine::logSink = [this](engine::Severity severity, const std::string& line) {
                if (severity == engine::Severity::Error) { std::lock_guard hold(lock); lines.push_back(line); }
            };
        }
        ~Errors() {
            engine::logSink = nullptr;
            for (auto& line : lines) ADD_FAILURE() << "unexpected error line: " << line;
        }
    };
    struct Home {
        static inline int made = 0;                    // what one test stored, the next one doesn't find
        std::string folder =
            (std::filesystem::temp_directory_path() / ("flight-test-" + std::to_string(getpid()) + '-' + std::to_string(++made))).string();
        Home() {
            Remove();                                  // a run that was killed may have had the same number, and left its player there
            engine::Files::SetHome(folder);
        }
        ~Home() {
            engine::Files::SetHome(folder);
            engine::Preferences::DeleteAll();         // they live on in memory
            engine::Preferences::Save();
            Remove();
        }
        void Remove() {
            std::error_code error;
            std::filesystem::remove_all(folder, error);
        }
    };
    struct Display {                                  // as wide as the design and in its language, whatever another test had
        Display() {
            engine::Culture::SetDevice("en-US");
            engine::Screen::width = 1920;
            engine::Screen::height = 1080;
            engine::Screen::safeArea = {{0, 0}, {1920, 1080}};
            engine::Graphics::preset = 3;
            engine::Graphics::lines = 0;
            engine::Graphics::shadowDistance = 10'000;
        }
    };
    Home home_;
    Display display_;
    Errors errors_;                                   // outlives the world, whose end may go wrong, too

protected:
    // The same noon and the same dice in every run: events, offers and the day's gifts come and go with the clock, gusts by chance.
    WorldTest() {
        engine::Time::utc = engine::DateTime::Of(2026, 12, 25, 12, 0, 0, engine::DateTime::Utc);
        engine::Random::Shared() = engine::Random(7);
        game::Randomizer::InitState(7);
        game::idDice = engine::Random(7);
    }
    ~WorldTest() override { engine::ClearTemplates(); }

    // Was there an error line with this text in it? Then it was expected, and is forgotten.
    bool Logged(std::string_view text) {
        std::lock_guard hold(errors_.lock);
        auto& lines = errors_.lines;
        for (auto line = lines.begin(); line != lines.end(); ++line) if (line->find(text) != line->npos) return lines.erase(line), true;
        return false;
    }
    void Frames(int count, float dt = engine::Time::step) { while (count--) world.Step(dt); }

    engine::World world;
};
