// --by-hand: "beginner 900" lets somebody play who has never flown, for at most so many seconds of the flight. "beginner 900 7" is another
// one, and the same flight comes again; "beginner 900 7 2" is twice as clumsy, and "beginner 900 7 1 steers" does nothing but steer,
// and "beginner 900 7 1 holds" holds the down arrow until the wheels are down, or up. "beginner 900 7 1 alone" has switched off the co-pilot's
// help in his settings.
// "where" tells which page is on top, over which land the airplane is, where its instruments lead it, and in which weather; "keys" what
// each key and lever moves just now. "tree" names all that the open pages are made of. "jobs" counts the jobs that run beyond those of the
// first time it was asked: who opens a page and leaves it should read 0 again.
// He reads English: "language english" before the flight's briefing, and "language german" after it, lets him fly for a German player.
// "door 5 open" looks at the first door from 5 metres away, and opens it; "shut" closes it, and "bridge" calls the gate's bridge.
#include "devtools/beginner/beginner.h"
#include "app/player_settings.h"
#include "app/texts/localization.h"
#include "career/ga_events.h"
#include "cockpit/keys/joy_binder.h"
#include "cockpit/keys/key_binder.h"
#include "engine/input/input.h"
#include "engine/platform/app.h"
#include "engine/platform/by_hand.h"
#include "engine/platform/window.h"
#include "flight/cameras/level_views.h"
#include "flight/cameras/looking.h"
#include "flight/ground/taxiway_manager.h"
#include "flight/overlay/manager.h"
#include "foundation/jobs/routine_job.h"
#include "foundation/scene/scene_object_extensions.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/navigation/rw_navigation_manager.h"
#include "world/terrain/rw_world_manager.h"
#include "world/terrain/rw_world_part.h"
#include "world/weather/rw_weather_set.h"

#include <istream>
#include <thread>

namespace game {

static bool IsLoading() { return RW_WorldManager::instance && RW_WorldManager::instance->IsLoading(); }

static void PlayOn(Beginner& beginner, float seconds) {
    constexpr float frame = 1 / 30.f, patience = 600;  // seconds: that he waits for a flight
    float played = 0, waited = 0;
    while (played < seconds && waited < patience && !App::Quitting() && !Beginner::IsOver()) {
        beginner.Play(frame);
        World::Get().Step(frame);
        const bool flies = Live() && Live()->Started;
        (flies ? played : waited) += frame;

        // What is loaded beside the game needs its time, too.
        if (!flies || IsLoading() || Time::scale == 0) std::this_thread::sleep_for(std::chrono::milliseconds(3));
        Input::Events::NewFrame();
        Window::Events();
    }
}

static void ChangeLanguage(std::istream& line) {
    std::string language;
    line >> language;
    auto& texts = Localization::Instance();
    texts.ChangeToLanguage(Parse<SystemLanguage>(language, true).value_or(SystemLanguage::English));
    while (!texts.IsInitialized() && !App::Quitting()) {
        World::Get().Step(1 / 30.f);
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
    }
}

static void TellWhere(std::ostream& answers) {
    answers << GAEvents::GetRawCurrentMainView() << '\n';
    const auto& world = RW_WorldManager::instance;
    if (!world || !world->CurrentCoord) { answers << "over no land\n"; return; }
    answers << world->CurrentCoord->ToDecimalGradeString();
    if (const auto& part = world->CurrentWorldPart) answers << ", " << part->WorldArea;
    if (RW_WorldManager::isOverSea(world->WorldPositionFromCoords(*world->CurrentCoord))) answers << ", over water";
    if (const auto& navigation = RW_NavigationManager::instance) answers << ' ' << navigation->NavigationState.ToString();
    answers << '\n';
    const auto& sky = RW_WeatherSet::instance;
    if (sky && sky->currentWeather) answers << sky->currentWeather->ToString() << '\n';
}

static void TellKeys(std::ostream& answers) {
    for (auto& keys : Node::FindAll<KeyBinder>()) for (auto& key : keys->keyMapping) answers << key.ToString() << '\n';
    for (auto& levers : Node::FindAll<JoyBinder>()) for (auto& lever : levers->JoyMappings()) answers << lever.ToString() << '\n';
}

static void TellTree(std::ostream& answers) {
    const auto context = ApplicationContext::current();
    if (!context) return;
    for (auto& page : context->ui()->VisibleFromTop()) answers << GetHierarchy(*page->node);
}

static void TellJobs(std::ostream& answers) {
    static auto* jobs = new RoutineJobRunnerTracker(RoutineJobManager::Instance().GetDefaultPersistentRunner());
    answers << jobs->jobsCount() << " more jobs\n";
}

static void WatchDoor(std::istream& line, std::ostream& answers) {
    float metres = 5;
    std::string what;
    line >> metres >> what;
    if (!Live() || !Live()->ActiveAircraft || Live()->ActiveAircraft->doorTargets.empty()) { answers << "no door\n"; return; }
    Aircraft& plane = *Live()->ActiveAircraft;
    if (what == "bridge" && TaxiwayManager::instance) TaxiwayManager::instance->ExtendArm(plane.doorTargets, Live()->LockedGate, {});
    else plane.OptionA = what == "open";

    // From behind, as it swings ahead. The camera stays there until the next change of view.
    const Vec3 sill = plane.doorTargets.front()->Position(), way = glm::normalize(-plane.node->Right() - 0.8f * plane.node->Forward());
    Node& camera = *Live()->views.MainCamera;
    camera.SetParent(plane.node);
    camera.SetPosition(sill + metres * way + Vec3(0, 1.7f, 0));
    LookAt(camera, sill + Vec3(0, 0.9f, 0));
    Live()->views.MainCameraComponent->nearClip = 0.5f;
}

static bool PlayOrTell(const std::string& what, std::istream& line, std::ostream& answers) {
    if (what == "where") return TellWhere(answers), true;
    if (what == "keys") return TellKeys(answers), true;
    if (what == "tree") return TellTree(answers), true;
    if (what == "jobs") return TellJobs(answers), true;
    if (what == "language") return ChangeLanguage(line), true;
    if (what == "door") return WatchDoor(line, answers), true;
    float seconds = 0;
    if (what != "beginner" || !(line >> seconds)) return false;
    Beginner::Nature nature;
    line >> nature.seed >> nature.clumsy;
    if (!nature.clumsy) nature.clumsy = 1;
    for (std::string manner; line >> manner;) {
        if (manner == "steers") nature.onlySteers = true;
        if (manner == "holds") nature.holds = true;
        if (manner == "alone") RPlayerSettings::FlightSupport = false;
    }
    Manager::nextSeed = nature.seed;

    Beginner beginner(answers, nature);
    PlayOn(beginner, seconds);
    answers << "RESULT " << beginner.Result() << std::endl;
    return true;
}
ENGINE_AT_START(moreByHand = PlayOrTell)

}  // namespace game
