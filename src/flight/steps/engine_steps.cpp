#include "flight/steps/engine_steps.h"

#include "aircraft/state_manager.h"
#include "flight/base_level.h"
#include "flight/controls/control_switches.h"
#include "flight/controls/input_manager.h"
#include "flight/controls/level_panels.h"
#include "flight/flown.h"

namespace game {

using EngineState = Engine::EngineState;
static std::vector<Ref<Engine>>& Engines() { return FlownAircraft()->goEngineManager->engines; }
static Engine& Nr(int i) { return *Engines().at(size_t(i)); }
static bool None(EngineState state) { return std::ranges::none_of(Engines(), [&](auto& e) { return e->CurrentEngineState() == state; }); }
static bool IsOver(EngineState state, int engine) { return engine < 0 ? None(state) : Nr(engine).CurrentEngineState() != state; }

LevelStep_EngineOneStart::LevelStep_EngineOneStart(Message message, int engine, std::string control, std::string verb, Pool pool)
    : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), engineIndex(engine) {
    const std::string start = "msg_mss_01_enginestart_";
    wrongTime_Low = TextMessagePool::Of(14, {start + "wrongtime_low_a", start + "wrongtime_low_b"});
    wrongTime_high = TextMessagePool::Of(14, {start + "wrongtime_high_a", start + "wrongtime_high_b"});
    engineOn = std::make_shared<TextMessagePool>(14.f, TextMessagePool::Messages{TextMessageEntity::CreateLocalized(start + "no_on")});
}
void LevelStep_EngineOneStart::checkForOtherSolicitMessage() {
    if (!Hands().getEngineSwitch(engineIndex)) engineOn->ShowIfCan();
    const auto failure = Nr(engineIndex).LastEngineStartFailure();
    if (failure == Engine::EngineStartFailure::ToLate) wrongTime_high->ShowIfCan();
    if (failure == Engine::EngineStartFailure::ToFast) wrongTime_Low->ShowIfCan();
}
void LevelStep_EngineOneStart::StopTutorial() {
    const bool isLesson = tutorialControlName.starts_with("Tutorial");
    if (!isLesson) return LevelStep::StopTutorial();
    if (auto lesson = getTutorialControl()) lesson->node->Destroy();
}
bool LevelStep_EngineOneStart::isAccomplished() { return Nr(engineIndex).CurrentEngineState() == EngineState::Started; }

LevelStep_EngineStartAll::LevelStep_EngineStartAll(Message message, bool showPowerAlert, bool showSolicit) : LevelStep(std::move(message)) {
    if (showPowerAlert) noPower = TextMessagePool::Of(14, {"msg_mss_01_enginestartall_power_a", "msg_mss_01_enginestartall_power_b"});
    if (showSolicit) solicitMessagesPool = TextMessagePool::Of(14, {"msg_mss_01_enginestartall_sol_a", "msg_mss_01_enginestartall_sol_b"});
}
void LevelStep_EngineStartAll::checkForOtherSolicitMessage() { if (noPower && Hands().Potenza() > 0) noPower->ShowIfCan(); }
bool LevelStep_EngineStartAll::isAccomplished() {
    return std::ranges::all_of(Engines(), [](auto& e) { return e->CurrentEngineState() == EngineState::Started; });
}
bool LevelStep_EnginesNoStart::isAccomplished() { return None(EngineState::Started); }
bool LevelStep_EngineOffAll::isAccomplished() {
    return std::ranges::all_of(Engines(), [](auto& e) { return e->CurrentEngineState() == EngineState::Off; });
}
bool LevelStep_EngineOneSwitch::isAccomplished() { return Hands().getEngineSwitch(engineIndex) == enigneOn; }
bool LevelStep_EngineDown::isAccomplished() { return Hands().getEngineRequestPower(engineIndex) <= enginePower; }
bool LevelStep_EngineBroked::isAccomplished() { return IsOver(EngineState::Broken, engineIndex); }

LevelStep_EngineFire::LevelStep_EngineFire(Message message, int engine, std::string control, std::string verb)
    : LevelStep(std::move(message), std::move(control), std::move(verb)), engineIndex(engine) {
    if (tutorialControlName.empty())
        solicitMessagesPool = TextMessagePool::Of(
            5, {"msg_mss_fire_fireoff_sola", "msg_mss_fire_fireoff_solb", "msg_mss_fire_fireoff_solc"});
}
bool LevelStep_EngineFire::isAccomplished() { return IsOver(EngineState::Fired, engineIndex); }

// ---- What goes wrong --------------------------------------------------------------------------------------------------------------------
LevelStep_Damage::LevelStep_Damage(
    std::string key, float amount, float probability, int maxOccur, int attempts, float recoverableProbability, bool rendered) :
    damageKey(std::move(key)) {
    damage.damageAmount = amount, damage.probability = probability, damage.maxOccur = maxOccur;
    damage.numberOfAttemForRecovery = attempts, damage.recoverableProbability = recoverableProbability, damage.rendered = rendered;
}
void LevelStep_Damage::Init() {
    LevelStep::Init();
    Damage* begun = Plane().damageManager.SetFailure(damageKey);
    if (!begun) return;
    const bool fails = begun->isCurrentyDamaged;
    *begun = damage;
    begun->isCurrentyDamaged = fails;
}

LevelStep_DamageMotor::LevelStep_DamageMotor(int engine, DamageType type, float amount) :
    engineIndex(engine), damageType(type), damage(amount) {
    audioClipName = "engineOff";
    delayFromAudioClip = 1.5f;
}
void LevelStep_DamageMotor::Init() {
    LevelStep::Init();
    Engine& engine = Nr(engineIndex);
    auto switchOff = [&] {
        const auto& controls = Flight().panels.SingleControls;
        if (auto found = controls.find("1_EngineSwitch" + std::to_string(engineIndex + 1)); found != controls.end())
            if (auto* lever = dynamic_cast<SingleControlManager_Switch*>(found->second.Get())) lever->SetChecked(false);
        Hands().setEngineSwitch(engineIndex, false);
    };
    switch (damageType) {
        case DamageType::Stop: switchOff(), engine.SmokePuff(); break;
        case DamageType::Damage: break;
        case DamageType::Explode: engine.FireEngine(); break;
        case DamageType::ExplodeDontDie: engine.FireEngine(false); break;
        case DamageType::FakeBroke: switchOff(), engine.FakeBrokeEngine(), engine.SmokePuff(); break;
    }
    if (damage > 0) engine.BrokeEngine(damage);
}

bool LevelStep_DamageEngineAtAlt::isAccomplished() {
    if (State().Altitude >= alt) return false;
    for (int i : {1, 0}) if (i < int(Engines().size())) Nr(i).FireEngine(0.15f);
    return true;
}

}  // namespace game
