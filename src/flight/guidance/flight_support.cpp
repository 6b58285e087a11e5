#include "flight/guidance/flight_support.h"

#include "aircraft/state_manager.h"
#include "flight/controls/input_manager.h"
#include "flight/controls/single_control_manager.h"
#include "flight/guidance/flight_path_ribbon.h"
#include "flight/levels/level_live.h"
#include "flight/levels/manager.h"
#include "flight/steps/gear_steps.h"
#include "flight/steps/system_steps.h"
#include "foundation/collections/list_extensions.h"
#include "model/server.h"
#include "world/flights/tutorial_configs.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(FlightSupport)

using Type = RW_FlightActivityType;
using Tutorial = TutorialConfigs::Tutorial;
static InputManager& Hands() { return *InputManager::ActiveInputManager; }
static bool Knows(Tutorial tutorial) { return !IServer::current || TutorialConfigs::CheckTutorial(tutorial); }
static bool IsLoaded(const std::shared_ptr<RW_Airport>& airport) { return RW_WorldManager::instance && Contains(RW_WorldManager::instance->LoadedAirports, airport); }
static bool GearUp() { return Hands().statoLandingGear() == eGearState::UP || Hands().statoLandingGear() == eGearState::TOUP; }
static bool GearDown() { return Hands().statoLandingGear() == eGearState::DOWN || Hands().statoLandingGear() == eGearState::TODOWN; }
static bool Flaps() { return Hands().Flaps() > 0; }

void FlightSupport::OnCreate() {
    const auto& activity = RW_Main::Activity;
    flightPathRibbon = node->Get<FlightPathRibbon>();
    if (!activity) return;
    character = activity->isExam() ? TextMessageEntity::Character::License : TextMessageEntity::Character::CoPilot;
    LoadCurrentSupportMessages();
    if (auto* live = dynamic_cast<Level_Live*>(Level::ActiveLevel.Get())) live->FailureHappened.Add(this, &FlightSupport::StopHelp);
    if (activity->isExam()) return;
    if (RW_FlightActivityEnum::IsTakeoff(activity->Type) && RW_WorldManager::instance) RW_WorldManager::instance->OnLoadWorldEnded.Add(this, &FlightSupport::LoadTakeoffFlapsMessage);
    if (RW_FlightActivityEnum::IsTakeoff(activity->Type)) LoadRunwayMessages();
    Every(2, 1, &FlightSupport::Check);
}

// ---- What he says -----------------------------------------------------------------------------------------------------------------------------------
void FlightSupport::LoadCurrentSupportMessages() {
    const auto& activity = *RW_Main::Activity;
    const bool whole = activity.Type == Type::FLIGHT_COMPLETE;
    const bool departs = whole ? IsLoaded(activity.Flight->departureAirport()) : RW_FlightActivityEnum::IsTakeoff(activity.Type);
    const bool lands = whole ? IsLoaded(activity.Flight->arrivalAirport()) : RW_FlightActivityEnum::IsLanding(activity.Type);
    auto call = [this](auto method, auto... a) { return [=, this] { (this->*method)(a...); }; };
    auto always = [] { return true; };
    messages.clear();
    if (departs) {
        messages.push_back({0, 5000, "com_support_to_gear", [] { return !GearUp(); }, call(&FlightSupport::RaiseGear)});
        if (Knows(Tutorial::TAKEOFF_ADVANCED)) messages.push_back({5000, 7000, "com_support_to_flaps", Flaps, call(&FlightSupport::MoveFlaps, false)});
    }
    if (!lands) return;
    const bool advanced = Knows(Tutorial::LANDING_ADVANCED), acts = !Master::SimulationMode;
    if (advanced) messages.push_back({8000, 10'000, "com_support_la_flaps", [] { return !Flaps(); }, {}});
    if (advanced && acts) messages.push_back({0, 9000, nullptr, always, call(&FlightSupport::MoveFlaps, true)});
    messages.push_back({1000, 8000, "com_support_la_gear", [] { return !GearDown(); }, {}});
    if (acts) {
        messages.push_back({0, 7000, nullptr, [advanced] { return !advanced || Flaps(); }, call(&FlightSupport::ManageSpeedAndGear)});
        messages.push_back({0, 3000, nullptr, [] { return Hands().isAutoPilot_SPD_On(); }, [this] {
            if (Helps()) Hands().setAutoPilot_SPD_Value(Level::ActiveLevel->AircraftModel->landingSpeed), Hands().setAutoPilot_SPD_On(true);
        }});
    }
    // Beyond the runway nobody guides him any more.
    auto above = [this] { return StateManager::ActiveStateManager->AircraftPosition.y - flightPathRibbon->nearestPointOnPath.y; };               // metres
    messages.push_back({500, 4000, "msg_mss_00_landing_sol_tooalt", [above] { return above() > 50; }, {}});
    messages.push_back({500, 4000, "msg_mss_00_landing_sol_lowalt", [above] { return above() < -35; }, {}});
    if (Knows(Tutorial::AIRBRAKE)) messages.push_back({0, 0, "com_support_la_brake", [] { return Hands().Airbrake() < 0.1f; }, {}});
}

// Which flaps suit a heavy airplane on a short runway.
void FlightSupport::LoadTakeoffFlapsMessage() {
    RW_WorldManager::instance->OnLoadWorldEnded.Remove(this, &FlightSupport::LoadTakeoffFlapsMessage);
    const auto& flight = *RW_Main::Activity->Flight;
    const auto ends = RW_ILS::AllILSs;
    auto at = std::ranges::find_if(ends, [&](auto& end) { return end && (!flight.departureAirport()->IsManaged || end->runwayIdent == flight.AssignedTakeoffRunway()); });
    if (at == ends.end()) at = std::ranges::find_if(ends, [](auto& end) { return bool(end); });
    if (at == ends.end() || !Knows(Tutorial::TAKEOFF_ADVANCED)) return;
    std::vector<Vec3> both;
    for (auto& end : ends) if (end && end->runwayIndex == (*at)->runwayIndex && end->AirportIdent() == (*at)->AirportIdent()) both.push_back(end->node->Position());
    const float length = both.size() == 2 ? glm::distance(both[0], both[1]) : 0, mass = Level::ActiveLevel->ActiveAircraft->RigidBody->mass;
    const bool plenty = (mass > 40'000 && mass < 90'000 && length < 1800) || (mass > 90'000 && length < 2440);
    takeoffFlapsSupportMessage = FlightSupportMessage{-1, 2000, plenty ? "com_support_runway_flaps4" : "com_support_runway_flaps2", [] {
        const Aircraft& plane = *Level::ActiveLevel->ActiveAircraft;
        return plane.Stato != eAereoState::INVOLO && plane.fattoreAerodinamicoTerreno <= 1 && !Flaps() && plane.Velocita > 2;
    }, {}};
}

// Said only to who stands there, or rolls on though the airplane could fly.
void FlightSupport::LoadRunwayMessages() {
    constexpr int patience = 8;                        // seconds
    constexpr float late = 4;                          // m/s beyond the speed at which the nose goes up
    auto rolls = [](const Aircraft& plane) { return plane.Stato != eAereoState::INVOLO && plane.fattoreAerodinamicoTerreno <= 1 && plane.AtterratoIn != RW_Main::Flight->arrivalAirport()->Ident; };
    auto waits = [this, rolls] {
        const Aircraft& plane = *Level::ActiveLevel->ActiveAircraft;
        stands = rolls(plane) && plane.Velocita < 2 ? stands + 1 : 0;
        return stands > patience;
    };
    auto couldFly = [rolls] {
        const Aircraft& plane = *Level::ActiveLevel->ActiveAircraft;
        return rolls(plane) && plane.Potenza() > 0.5f && plane.Velocita > plane.VR + late;
    };
    auto pointAtThrust = [this] {
        const Ref<SingleControlManager> lever = Manager::instance->getControl("0_Throttle");
        if (!lever) return;
        lever->Evidence("up");
        World::Get().After(DelayAfterHint, this, [lever] { if (lever) lever->StopEvidence(); });
    };
    runwayMessages = {{-1, -1, "com_support_runway_thrust", waits, pointAtThrust}, {-1, -1, "com_support_runway_rotate", couldFly, {}}};
}

std::optional<float> FlightSupport::Progress() const {
    const auto& activity = *RW_Main::Activity;
    const auto& ribbon = *flightPathRibbon;
    const Aircraft& plane = *Level::ActiveLevel->ActiveAircraft;
    const float left = ribbon.totalRun - ribbon.currentRun;
    if (ribbon.IsActive && ribbon.onPath) {
        if (activity.Type == Type::FLIGHT_COMPLETE) {
            if (IsLoaded(activity.Flight->departureAirport())) return ribbon.currentRun;
            if (IsLoaded(activity.Flight->arrivalAirport())) return left;
        } else return RW_FlightActivityEnum::IsTakeoff(activity.Type) ? ribbon.currentRun : left;
    } else if (ribbon.accomplished && RW_FlightActivityEnum::IsLanding(activity.Type) && plane.Stato == eAereoState::ATERRA && plane.AtterratoIn == activity.Flight->arrivalAirport()->Ident) return 0;
    return {};
}
void FlightSupport::CheckSupport(FlightSupportMessage& m, float progress) {
    if (m.showed || progress < m.rangeStart || progress > m.rangeEnd || !m.condition()) return;
    m.showed = true;
    if (m.message) {
        auto message = TextMessageEntity::CreateLocalized(m.message, {.character = character, .duration = 6});
        message->stillTrue = [self = Ref<FlightSupport>(this), needed = m.condition] { return self && needed(); };
        message->Show();
    }
    if (m.messageAction) m.messageAction();
}

// To who lands for the first time, before all else.
void FlightSupport::TellOfPath() {
    constexpr const char* told = "told_path";
    const auto& activity = *RW_Main::Activity;
    const bool lands = activity.Type == Type::FLIGHT_COMPLETE ? !IsLoaded(activity.Flight->departureAirport()) : RW_FlightActivityEnum::IsLanding(activity.Type);
    if (!lands || Master::SimulationMode || !flightPathRibbon->IsActive || Level::ActiveLevel->ActiveAircraft->Stato != eAereoState::INVOLO || Preferences::GetInt(told)) return;
    Preferences::SetInt(told, 1);
    TextMessageEntity::CreateLocalized(Master::InputKeyboard ? "com_support_la_path_keys" : "com_support_la_path", {.character = character, .duration = 6})->Show();
}

void FlightSupport::Check() {
    if (!Level::ActiveLevel || !flightPathRibbon || !RW_Main::Activity) return;
    const auto& activity = *RW_Main::Activity;
    if (activity.Type == Type::FLIGHT_COMPLETE && !arrivalAirportLoaded && IsLoaded(activity.Flight->arrivalAirport())) {
        arrivalAirportLoaded = true;
        LoadCurrentSupportMessages();
    }
    if (Master::GameState == eGameState::PLAYING && !Master::Replay) {
        TellOfPath();
        const auto progress = Progress();
        if (progress) for (auto& message : messages) CheckSupport(message, *progress);
        if (takeoffFlapsSupportMessage) CheckSupport(*takeoffFlapsSupportMessage, progress.value_or(-1));
        for (auto& message : runwayMessages) CheckSupport(message, progress.value_or(-1));
    }
    for (auto* step : {&flapsTutorial, &gearTutorial}) if (*step && (*step)->isAccomplished()) (*step)->StopTutorial(), *step = nullptr;
}

// ---- What he does ------------------------------------------------------------------------------------------------------------------------------------------
bool FlightSupport::Helps() const { return !failureHappened && !Master::SimulationMode; }
void FlightSupport::StopPointing() {
    for (auto* step : {&flapsTutorial, &gearTutorial}) if (*step) (*step)->StopTutorial(), *step = nullptr;
}
void FlightSupport::PointAtGear(bool down) {
    if (gearTutorial) gearTutorial->StopTutorial();
    if (down) gearTutorial = std::make_shared<LevelStep_GearDown>(nullptr, "0_Gear_And_AirBrakeBR", "gear", false);
    else gearTutorial = std::make_shared<LevelStep_GearUp>(nullptr, "0_Gear_And_AirBrakeBR", "gear", false);
    gearTutorial->DisplayStartMessage();
}

void FlightSupport::RaiseGear() {
    if (!Helps() || GearUp()) return;
    PointAtGear(false);
    World::Get().After(DelayAfterHint, this, [this] {
        if (gearTutorial) gearTutorial->StopTutorial(), gearTutorial = nullptr;
        if (Helps() && !GearUp()) Hands().AnimLandingGearUp();
    });
}
void FlightSupport::MoveFlaps(bool down) {
    if (!Helps() || Flaps() == down) return;
    flapsTutorial = std::make_shared<LevelStep_QrChangePanel>(nullptr, 2);
    flapsTutorial->DisplayStartMessage();
    World::Get().After(DelayAfterHint, this, [this, down] {
        if (flapsTutorial) flapsTutorial->StopTutorial(), flapsTutorial = nullptr;
        if (Helps() && Flaps() != down) Hands().SetFlapTo(down ? 40 : 0);
    });
}
void FlightSupport::ManageSpeedAndGear() {
    if (!Helps()) return;
    const float limit = Level::ActiveLevel->AircraftModel->VLO - GearSpeedOffset, target = std::min(limit, StateManager::ActiveStateManager->Speed());       // only ever slower
    if (std::abs(Hands().autoPilot_SPD_Value() - target) > 0.1f)
        World::Get().After(DelayAfterHint, this, [this, target] { if (Helps()) Hands().setAutoPilot_SPD_Value(target), Hands().setAutoPilot_SPD_On(true); });
    if (GearDown()) return;
    PointAtGear(true);
    After(DelayAfterHint, &FlightSupport::LowerGear);
}
void FlightSupport::LowerGear() {
    if (gearTutorial) gearTutorial->StopTutorial(), gearTutorial = nullptr;
    if (!Helps() || GearDown()) return;
    if (StateManager::ActiveStateManager->Speed() < Level::ActiveLevel->AircraftModel->VLO) return Hands().AnimLandingGearDown();
    PointAtGear(true);                                 // still too fast
    After(DelayAfterHint, &FlightSupport::LowerGear);
}

void FlightSupport::StopHelp(const std::shared_ptr<SkillData>&) {
    if (std::exchange(failureHappened, true)) return;
    StopPointing();
    Hands().setAutoPilot_SPD_On(false);
}

}  // namespace game
