// What the cockpit's screen costs a frame of flight, with each panel open; "none" is the same flight without it.
#include "../aircraft/test_airfield.h"
#include "aircraft/state_manager.h"
#include "app/master.h"
#include "engine/ui_kit.h"
#include "flight/controls/input_manager.h"
#include "flight/levels/level.h"
#include "flight/overlay/manager.h"

#include <benchmark/benchmark.h>
using namespace game;

namespace {
// Just enough of a flight for the cockpit's screen to run: a level put together by hand, an
// airplane held in the air, and the controls. A panel of -1 means no screen, 0 the one that is
// there from the start, and a higher number is selected.
struct FlightScreen {
    World world;
    TestAirfield field;
    Ref<Level> level;

    explicit FlightScreen(int panel) {
        Screen::width = 1920;                         // no window: our own time, up to what the graphics card would get
        Screen::height = 1080;
        Node::Make("State").Add<StateManager>();
        Node::Make("Input").Add<InputManager>();
        Instantiate("UI/Audio");
        Node& node = Node::Make("Level");
        node.SetActive(false);                         // its own set-up needs a whole flight
        Level::ActiveLevel = level = &node.Add<Level>();
        level->LevelTime = 100;
        level->views.MainCameraComponent = level->views.currentMainCamera = &Node::Make("MainCamera").Add<Camera>();
        LoadTemplate("Hud", R"({"template": "Menu/Manager", "name": "Manager", "components": [{"type": "Manager", "AirportMode": true}]})");
        Instantiate("Hud");
        level->ActiveAircraft = &field.PlaceInTheAir("A320", {0, 2000, 0}, 120);
        field.Hold(8, 120);                            // its altitude changes in nearly every frame
        Master::GameState = eGameState::PLAYING;
        level->InstantiateControls();
        level->loadingCompleted = true;
        if (panel > 0) level->panels.SetCurrentPanelIndex(panel);
        Manager::instance->UIInGame->SetActive(panel >= 0);
        // Without a screen the first control panel is switched off too, as hiding UIInGame is not
        // all there is to hide.
        if (panel < 0) level->panels.ControlPanels[0]->SetActive(false);
        // The first frames, in which the screen is built up, stay out of the figures.
        for (int i = 0; i < 20; ++i) Frame();
    }
    ~FlightScreen() {
        // These are global and would outlast this object; the next panel's benchmark runs in the
        // same process.
        Level::ActiveLevel = nullptr;
        Master::GameState = eGameState::MENU;
        ClearTemplates();
    }
    void Frame() { world.Step(Time::step), UI::Draw(); }
};

void Frame(benchmark::State& state, int panel) {
    FlightScreen screen(panel);
    double rebuilt = 0;
    // The rebuilt widgets are added up after each frame to give an average, while "drawn" below
    // tells of the last frame alone.
    for (auto _ : state) screen.Frame(), rebuilt += UI::counts.rebuilt;
    state.counters["drawn"] = UI::counts.drawn;
    state.counters["rebuilt a frame"] = rebuilt / double(state.iterations());
}
// The initializer registers the benchmarks before main begins. The loop follows
// LevelPanels::Panels, so a new panel gets its own: with 3 panels there would be four, for none,
// 0, 1 and 2.
const bool all = [] {
    for (int panel = -1; panel < LevelPanels::Panels; ++panel)
        benchmark::RegisterBenchmark(
            ("a frame of flight with panel " + (panel < 0 ? std::string("none") : std::to_string(panel)) + " < 80 us").c_str(), Frame, panel)
            ->Unit(benchmark::kMicrosecond);
    return true;
}();
}  // namespace
