/*
 * Lets a developer break, repair and move the airplane in flight. The list registers static
 * functions, so the panel needs no object for them. The actions work directly on Aircraft::Active
 * and check Flies() themselves, as it can turn false between drawing a button and pressing it. The
 * two that move the airplane share NextRunway to choose where.
 */
#include "devtools/cheats/airplane_cheats.h"

#include "aircraft/aircraft.h"
#include "aircraft/state_manager.h"
#include "aircraft/systems/damages_manager.h"
#include "aircraft/systems/engines_manager.h"
#include "aircraft/systems/wheel.h"
#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/cheats/cheat_manager.h"
#include "devtools/cheats/flight_activity_cheats.h"
#include "flight/levels/level_live_base.h"
#include "world/navigation/rw_ils.h"

namespace game {

CHEATS(AirplaneCheats, "Game") {
    Group({.Id = Self::GROUP_ID, .SortOrder = 1, .CategoryId = FlightActivityCheats::CATEGORY_ID});
    Value(MEMBER(Failure), {.GroupId = Self::GROUP_ID, .GetValuesFunctionName = "GetFailures"});
    // MEMBER expands to a name and a pointer, which fill the first two parameters here. The
    // attribute names Flies as a string, so a rename must change that string too.
    auto button = [&](const char* member, void (*does)(), const char* name, float order) {
        Button(member, does,
            {.Name = name, .GroupId = Self::GROUP_ID, .SortOrder = order, .CloseAfterApply = true, .AutoUpdate = true,
                .ActivityFunctionName = "Flies"});
    };
    button(MEMBER(LetFail), "Let It Fail", 1);
    button(MEMBER(ShowFire), "Show A Fire", 2);
    button(MEMBER(Repair), "Repair All", 3);
    button(MEMBER(ComeIn), "Before The Runway", 4);
    button(MEMBER(StandOnRunway), "Onto The First Runway", 5);
    Info(MEMBER(Place), {.GroupId = Self::GROUP_ID, .SortOrder = 6, .AutoUpdate = true, .AutoUpdatePeriod = 0.2f});
    Function(MEMBER(GetFailures));
    Function(MEMBER(Flies));
}

// The functions below dereference Aircraft::Active right after this check, so the null test has to
// stay in it.
bool AirplaneCheats::Flies() { return FlightActivityCheats::IsFlying() && Aircraft::Active; }

// ---- What fails -------------------------------------------------------------------------------------------------------------------------
std::vector<Boxed> AirplaneCheats::GetFailures() {
    std::vector<Boxed> all;
    for (auto& skill : DamagesManager::Failures()) all.push_back(skill);
    return all;
}
void AirplaneCheats::LetFail() { if (Flies()) Aircraft::Active->damageManager.SetFailure(Failure); }
void AirplaneCheats::ShowFire() { if (Flies()) Aircraft::Active->goEngineManager->engines.front()->FakeFireEngine(); }

void AirplaneCheats::Repair() {
    if (!Flies()) return;
    Aircraft& plane = *Aircraft::Active;
    DamagesManager& all = plane.damageManager;
    // The kinds of damage are listed by hand: one that is added to DamagesManager stays unrepaired
    // until it stands here too.
    for (Damage* one : {&all.gear, &all.leftTank, &all.rightTank, &all.speedSensor, &all.altitudeSensor, &all.asm_, &all.airBrake,
             &all.brake, &all.flaps, &all.inversor, &all.turn, &all.control, &all.wheelDeflated, &all.radar})
        one->DamageInit(false);
    all.rudder.isCurrentyDamaged = all.IceCondition = false;             // it hangs until the airplane sees that
    for (auto& engine : plane.goEngineManager->engines) {
        engine->FakeRepairEngine();
        engine->SetEfficency(1);
        // An engine that already runs is not initialised again.
        if (engine->CurrentEngineState() != Engine::EngineState::Started) engine->initFromState(Engine::EngineState::Started);
    }
    // Wheels that are null or broken are passed over.
    for (auto& wheel : {plane.wheelFrontScript, plane.wheelLeftScript, plane.wheelRightScript, plane.wheelBackScript})
        if (wheel && !wheel->broken) wheel->SetHealth(wheel->healt * Wheel::Durability);
}

// ---- Where it is ------------------------------------------------------------------------------------------------------------------------
std::string AirplaneCheats::Place() {
    if (!Flies()) return "-";
    const Vec3 at = StateManager::ActiveStateManager->getAircraftWorldPosition();
    return Format("{0:0}  {1:0}  {2:0}", at.x, at.y, at.z);
}
// Prefers the landing runway of a live level; the cast gives null for other levels. Failing that,
// it takes the last of AllILSs, so the result is null only if there is neither.
static Ref<RW_ILS> NextRunway() {
    const auto* level = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
    const auto next = level ? level->LandingRunway() : Ref<RW_ILS>();
    return next || RW_ILS::AllILSs.empty() ? next : RW_ILS::AllILSs.back();
}
void AirplaneCheats::ComeIn() {
    constexpr float distance = 8000;                   // metres
    const auto runway = Flies() ? NextRunway() : Ref<RW_ILS>();
    if (!runway) return CheatManager::ShowError("ComeIn", "No runway is near");
    Level& level = *Level::ActiveLevel;
    level.StartSpeed = Aircraft::Active->VRef;
    // The minus puts the airplane before the runway. The last argument grows with the distance: a
    // slope of 0.05 would give 8000 * 0.05 = 400.
    level.setForFly(runway, -distance, true, distance * runway->GlideSlope(distance));
}
void AirplaneCheats::StandOnRunway() {
    const auto runway = Flies() ? NextRunway() : Ref<RW_ILS>();
    if (!runway) return CheatManager::ShowError("StandOnRunway", "No runway is near");
    // Takes away the speed of the flight before the airplane is put down. The runway found serves
    // only to name the airport.
    Aircraft::Active->RigidBody->velocity = Vec3(0);
    Level::ActiveLevel->setOverTakeoffTag(runway->AirportIdent());
}

}  // namespace game
