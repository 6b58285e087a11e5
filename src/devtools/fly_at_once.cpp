#include "app/texts/localization.h"
#include "devtools/test_flight.h"
#include "engine/platform/options.h"
#include "flight/levels/level.h"
#include "ui/application_context.h"
#include "world/terrain/rw_world_manager.h"

// ./play --fly WORDS, --airport WORDS
namespace game {

static TestFlight wanted;
static bool onlyLook = false;

// At a hub nobody flies: it is there as soon as its land is.
static bool HasBegun() {
    const auto world = RW_WorldManager::instance;
    return onlyLook ? Level::ActiveLevel && world && !world->IsLoading() : Level::UnderWay();
}

static bool Begin(const std::string& wrong) {
    if (!wrong.empty()) return LogError(wrong), true;
    App::firstScene = "fly";
    Options::loading = [] { return !HasBegun() && !LoggedErrors(); };
    return false;
}
static bool Fly(const std::vector<std::string>& words) {
    if (words[0] == "help") return std::printf("%s", TestFlight::Help().c_str()), true;

    const std::string wrong = wanted.Read(words[0]);
    if (wrong.empty() && words[0].find("any ") != words[0].npos) std::printf("%s\n", wanted.Words().c_str()), std::fflush(stdout);
    return Begin(wrong);
}
static bool Look(const std::vector<std::string>& words) { return onlyLook = true, Begin(wanted.ReadPlace(words[0])); }
ENGINE_AT_START(Options::Add({"--fly", "WORDS", "fly at once: \"EGLL LFPG A320 landing 19:30 storm\"; \"help\" lists the words", Fly}))
ENGINE_AT_START(Options::Add({"--airport", "WORDS", "look at a hub and its traffic: \"EGLL 19:30 storm\"", Look}))

// The texts are read beside the game. What is shown before would show bare keys.
static Task<> BeginWithTexts() {
    ApplicationContext::MakeSureOfCurrent();
    co_await Localization::Instance().Settled();
    if (onlyLook) wanted.LookAtPlace(); else wanted.Begin();
}

// In the scene "fly".
class TestFlightStart : public Component {
    void OnStart() override { BeginWithTexts(); }
};
COMPONENT(TestFlightStart)

}  // namespace game
