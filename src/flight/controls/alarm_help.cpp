#include "flight/controls/alarm_help.h"

#include "aircraft/systems/damages_manager.h"
#include "aircraft/systems/fuel_manager.h"
#include "flight/base_level.h"
#include "flight/controls/control_switches.h"
#include "flight/controls/gui_alarm_manager.h"
#include "flight/controls/input_manager.h"
#include "flight/controls/level_panels.h"

namespace game {

using State = Engine::EngineState;
static constexpr int kEngines = 1, kGear = 2, kSystems = 4;              // panels
static std::string Nr(int engine) { return std::to_string(engine + 1); }

// ---- Engines ----------------------------------------------------------------------------------------------------------------------------
// The handle shows what he has done.
static void PullFireHandle(int engine) {
    Hands()->setAntiFire(engine, true);
    const auto& controls = FlownLevel()->panels.SingleControls;
    const auto found = controls.find("1_FireSwitch" + Nr(engine));
    if (found == controls.end()) return;
    if (auto* handle = dynamic_cast<SingleControlManager_Fire*>(found->second.Get())) handle->state = SingleControlManager_Fire::State::Pressed;
}
static void Start(int engine) {
    Hands()->setEngineSwitch(engine, true);
    Hands()->setEngineManualStarter(engine, true);
}
static AlarmHelp Apu() { return {kSystems, "4_APU", "click0", false, [] { Hands()->setApu(true); }}; }

// Away from a leak, for as long as there is something to save; else into the emptier tank.
static std::optional<AlarmHelp> MovedFuel(const Aircraft& plane) {
    constexpr float nothing = 0.02f;                   // of a tank
    using Side = FuelManager::TankPosition;
    const DamagesManager& damages = plane.damageManager;
    if (damages.IsLostForGood()) return {};            // it was drained for that wheel's sake
    const bool leaks = damages.leftTank.isCurrentyDamaged || damages.rightTank.isCurrentyDamaged;
    const bool toRight = leaks ? damages.leftTank.isCurrentyDamaged : plane.fuelManager->leftQuantity > plane.fuelManager->rightQuantity;
    if (plane.fuelManager->getTankRatio(toRight ? Side::Left : Side::Right) < nothing) return {};
    const bool moves = toRight ? plane.FuelMoveValue > 0 : plane.FuelMoveValue < 0;
    return AlarmHelp{kSystems, "4_MoveFuel", toRight ? "up" : "down", moves};
}
// Its tank is dry, or has got only the first drops from the other one: an engine that starts now is soon still again.
static bool IsThirsty(const Engine& engine, const FuelManager& fuel) {
    constexpr float enough = 0.15f, even = 0.05f;      // of a tank
    using Side = FuelManager::TankPosition;
    const float left = fuel.getTankRatio(Side::Left), right = fuel.getTankRatio(Side::Right);
    const float own = engine.balanceFactor < 0 ? left : right, other = engine.balanceFactor < 0 ? right : left;
    return engine.isFuelEmpty() || (own < enough && other - own > even);
}
static std::optional<AlarmHelp> Restart(const Aircraft& plane, int engine) {
    const Engine& stopped = (*plane.goEngineManager)[engine];
    const bool broken = stopped.CurrentEngineState() == State::Broken;
    // Nothing steers without power, and a broken engine never gives any again. One that was put out has others beside it.
    if (!plane.ApuOn && ((broken && !stopped.AntiFire()) || plane.damageManager.control.isCurrentyDamaged)) return Apu();
    if (broken) return {};
    if (IsThirsty(stopped, *plane.fuelManager)) return MovedFuel(plane);
    return AlarmHelp{kEngines, "1_EngineSwitch" + Nr(engine), "click0", stopped.StarterRunnig(), [engine] { Start(engine); }};
}
static std::optional<AlarmHelp> AgainstEngine(const std::string& alarm, const Aircraft& plane) {
    using A = GUI_Alarm_Manager;
    for (int i = 0; i < std::min(int(plane.goEngineManager->engines.size()), 4); ++i) {
        if (alarm == A::ALR_ENGINE[i]) return Restart(plane, i);
        if (alarm == A::ALR_OIL[i]) return AlarmHelp{kEngines, "1_EngineSwitch" + Nr(i)};
        if (alarm == A::ALR_FIRE && (*plane.goEngineManager)[i].CurrentEngineState() == State::Fired)
            return AlarmHelp{kEngines, "1_FireSwitch" + Nr(i), "click0", false, [i] { PullFireHandle(i); }};
    }
    return {};
}

// ---- Wheels -----------------------------------------------------------------------------------------------------------------------------
// A wheel that is lost for good needs less weight on its side; else there is a key that shakes it free.
static std::optional<AlarmHelp> AgainstGear(const Aircraft& plane) {
    using Leg = DamagesManager::GearInvolved;
    const DamagesManager& damages = plane.damageManager;
    if (!damages.gear.isCurrentyDamaged) return AlarmHelp{kGear};        // forgotten
    if (damages.IsLostForGood()) {
        constexpr float drained = 0.08f;               // of a tank
        const bool left = damages.gearInvolved == Leg::Left;
        const float rest = plane.fuelManager->getTankRatio(left ? FuelManager::TankPosition::Left : FuelManager::TankPosition::Right);
        if (damages.gearInvolved == Leg::Front || rest < drained) return {};
        const bool drains = left ? plane.DefuelLeft : plane.DefuelRight;
        return AlarmHelp{kSystems, "4_FuelPanel", left ? "click_defuelLeft" : "click_defuelRight", drains};
    }
    const bool isShaken = plane.LandingGearState == eGearState::UNLOCK;
    return AlarmHelp{kGear, "2_Repair" + Name(damages.gearInvolved), "click0", isShaken};
}

std::optional<AlarmHelp> AlarmHelp::Against(const std::string& alarm) {
    using A = GUI_Alarm_Manager;
    const Aircraft& plane = *FlownLevel()->ActiveAircraft;
    if (auto engine = AgainstEngine(alarm, plane)) return engine;
    for (auto& fuel : {A::ALR_FUEL_L, A::ALR_FUEL_R, A::ALR_LEAK_L, A::ALR_LEAK_R, A::ALR_ASY}) if (alarm == fuel) return MovedFuel(plane);
    if (alarm == A::ALR_GEAR) return AgainstGear(plane);
    if (alarm == A::ALR_ASM) return AlarmHelp{kSystems, "4_ASM"};
    if (alarm == A::ALR_NOCTRL) return Apu();
    if (alarm == A::ALR_ICE) return AlarmHelp{kSystems, "4_AntiICE", "click0", plane.AntiIceOn, [] { Hands()->setAntiIce(true); }};
    return {};
}

}  // namespace game
