// What he does with levers, switches and keys: always with the mouse, and only with those on the screen.
#include "aircraft/state_manager.h"
#include "devtools/beginner/beginner.h"
#include "flight/controls/control_sliders.h"
#include "flight/controls/control_switches.h"
#include "flight/controls/gui_alarm_manager.h"
#include "flight/controls/input_manager.h"
#include "flight/flown.h"
#include "flight/overlay/gui_message.h"
#include "flight/overlay/manager.h"
#include "flight/steps/level_step.h"
#include "world/navigation/compass.h"
#include "world/navigation/rw_navigation_manager.h"
#include "world/rw_main.h"

namespace game {

static constexpr int kFlight = 0, kEngines = 1, kLanding = 2;            // panels

// ---- Where it is ------------------------------------------------------------------------------------------------------------------------
bool Beginner::OpenPanel(int index) {
    if (m_level->panels.CurrentPanelIndex() == index) return true;
    const auto& chooser = index < LevelPanels::MapPanel ? m_level->panels.SwitchR : m_level->panels.SwitchL;
    const auto place = chooser ? chooser->node->FindBelow("Place" + std::to_string(index % LevelPanels::MapPanel)) : Ref<Node>();
    if (place && place->Active()) m_hands.Tap(*place);
    return false;
}
Ref<Node> Beginner::Find(const std::string& control, int panel) {
    const auto& open = m_level->panels.ControlPanels[size_t(std::max(m_level->panels.CurrentPanelIndex(), 0))];
    const auto found = open ? open->FindBelow(control) : Ref<Node>();
    if (found && found->Active()) return found;
    OpenPanel(panel);
    return {};
}

// ---- Levers -----------------------------------------------------------------------------------------------------------------------------
static bool PullSlider(BeginnersHands& hands, const Node& control, float to) {
    const auto lever = control.GetBelow<Slider>();
    if (lever) hands.Pull(*lever, to);
    return bool(lever);
}
// Below idle lie the reversers.
static float ThrustLever(float power) {
    constexpr float idle = 0.2f;
    return power < 0 ? 0 : idle + (1 - idle) * power;
}
// Its marks, from in to out.
static float FlapsLever(float degrees) { return degrees < 5 ? 1 : degrees < 12 ? 0.75f : degrees < 20 ? 0.5f : degrees < 30 ? 0.25f : 0; }

bool Beginner::PullThrust(float power) {
    if (power >= 0 && std::abs(Plane().Potenza() - power) < 0.02f) return true;       // it stands there already
    const auto lever = Find("Throttle", kFlight);
    return lever && PullSlider(m_hands, *lever, ThrustLever(power));
}
bool Beginner::PullFlaps(float degrees) {
    const auto& front = m_level->panels.ControlPanels[kFlight];
    const auto asked = front ? front->FindBelow("AskedFlaps") : Ref<Node>();
    const auto lever = asked && asked->Active() ? asked : Find("Flaps", kLanding);
    return lever && PullSlider(m_hands, *lever, FlapsLever(degrees));
}
bool Beginner::MoveGear(bool down) {
    const eGearState now = Plane().LandingGearState;
    if (now == (down ? eGearState::DOWN : eGearState::UP) || now == (down ? eGearState::TODOWN : eGearState::TOUP)) return true;
    const auto lever = Find("Gear_And_AirBrakeBR", kFlight);
    if (lever) m_hands.Tap(*lever->FindBelow("Gear"));
    return bool(lever);
}
void Beginner::HoldBrakes() {
    const auto lever = Find("Gear_And_AirBrakeBR", kFlight);
    const auto slider = lever ? lever->GetBelow<Slider>() : Ref<Slider>();
    if (slider) m_hands.KeepPulled(*slider, 0);
}

void Beginner::HoldAirBrake() {
    if (m_airBrakeUntil == 0) return;
    if (m_now < m_airBrakeUntil) return HoldBrakes();
    m_airBrakeUntil = 0;
    m_hands.StopKeeping();
}

// One after the other, behind the fan symbol.
bool Beginner::FlipEngines(bool on) {
    constexpr float between = 1.2f;                    // seconds
    if (!OpenPanel(kEngines)) return false;
    for (auto& control : m_level->panels.ControlPanels[kEngines]->GetAllBelow<SingleControlManager_Switch>(Node::ActiveOnly)) {
        if (!control->node->name.starts_with("EngineSwitch") || control->Checked() == on) continue;
        m_hands.Tap(*control->node->GetBelow<Toggle>()->node);
        Later(between, "", [this, on] { return FlipEngines(on); });
        return true;
    }
    Later(0, "", [this] { return OpenPanel(kFlight); });
    return true;
}

// What he was told last, also when the words have gone.
static std::string LastWords() {
    const auto& message = Manager::instance->GUIMessage->CurrentMessage();
    const auto& step = Level::ActiveLevel->script.CurrentStep;
    return step && step->message ? step->message->text : message ? message->text : "";
}

// ---- What glows -------------------------------------------------------------------------------------------------------------------------
void Beginner::LookForGlow() {
    constexpr float blinks = 2;                        // seconds that it may be dark in between
    if (OnlySteers()) return;
    for (auto& [name, control] : m_level->panels.SingleControls) {
        const bool glows = control && control->showState == SingleControlManager::ShowState::Evidence && control->node->Active();
        const auto known = m_glowing.find(name);
        const bool drains = name == "4_FuelPanel" && LastWords().starts_with("Drain");       // until he hears something else
        const bool isOver = known != m_glowing.end() && m_now > known->second.seen + blinks && !drains;
        if (!glows) {
            if (isOver) m_glowing.erase(known), m_hands.StopKeeping();
            continue;
        }
        const std::string verb = control->ShownVerb();
        const auto [place, isNew] = m_glowing.emplace(name, Glow{m_now, m_now + Between(3, 6)});
        if (isNew) Write("glows: " + name + " " + verb);
        Glow& glow = place->second;
        glow.seen = m_now;
        if (m_now < glow.acts) continue;
        glow.acts = m_now + Between(3, 5);
        Write("> " + name + " " + verb);
        Use(*control, verb);
    }
}

// What the words say of it, or all the way.
static float Wanted(const Node& control, bool up) {
    const std::string words = LastWords();
    if (control.GetBelow<SingleControlManager_SliderZoneAutoReturn>()) {
        if (const auto number = ReadNumber(words, "%")) return ThrustLever(*number / 100);
        const auto& shown = Manager::instance->GUIMessage->CurrentMessage();         // also between the words of an order
        for (auto& text : {shown ? shown->text : "", words})
            for (auto& read : ReadWishes(text)) if (read.wish == Wish::SetThrust) return ThrustLever(read.amount);
        return ThrustLever(up);
    }
    if (control.name.ends_with("Flaps")) {
        for (auto& read : ReadWishes(words)) if (read.wish == Wish::SetFlaps) return FlapsLever(read.amount);
        return FlapsLever(up ? 0 : FlownAircraft()->Flies() ? 40 : 15);
    }
    return up;
}

void Beginner::Use(SingleControlManager& control, const std::string& verb) {
    const Node& node = *control.node;
    const auto shown = node.FindBelow(verb);
    if (verb.starts_with("Tut")) return void(OpenPanel(verb.back() - '0' + (node.name == "SwitchL" ? LevelPanels::MapPanel : 0)));
    const bool moves = Plane().LandingGearState == eGearState::TOUP || Plane().LandingGearState == eGearState::TODOWN;
    if (verb == "gear" && moves) return;
    if (verb == "gear") return m_hands.Tap(*node.FindBelow("Gear"));
    if (verb == "brake" && Plane().Flies()) return void(m_airBrakeUntil = m_now + Between(8, 12));
    if (verb == "brake") return void(m_brakes = true);
    const auto springs = node.GetBelow<SingleControlManager_SliderAutoReturn>();
    const bool isTold = LastWords().starts_with("Hold the lever");
    if (springs && isTold) return m_hands.KeepPulled(*node.GetBelow<Slider>(), Wanted(node, verb == "up"));
    if (verb == "up" || verb == "down") return void(PullSlider(m_hands, node, Wanted(node, verb == "up")));
    if (verb == "rotation") return TurnToWords(node.name);
    if (!verb.starts_with("click")) return;            // it only shows him something

    // The finger comes and goes: he holds what it points at.
    if (verb.starts_with("click_defuel")) return m_hands.KeepPressed(*node.FindBelow(verb == "click_defuelLeft" ? "DrainLeft" : "DrainRight"));
    const bool isHeld = bool(node.Get<SingleControlManager_Button>());
    if (const auto toggle = node.GetBelow<Toggle>(); toggle && verb == "click0") return m_hands.Tap(*toggle->node);
    if (isHeld) return m_hands.KeepPressed(shown ? *shown : node);
    m_hands.Tap(shown ? *shown : node);
}

// ---- The red strip ----------------------------------------------------------------------------------------------------------------------
// It names what has failed; where it has an arrow, it leads to what helps.
bool Beginner::FollowRedStrip() {
    const auto strip = GUI_Alarm_Manager::instance;
    if (!strip || strip->alarmsList().empty()) return true;
    // A lesson leads him itself.
    const bool isLed = RW_Main::Activity->isExam() && !m_glowing.empty();
    if (strip->LeadsToHelp() && !isLed) {
        Write("> taps the red strip: " + strip->alarmsList().front());
        m_hands.Tap(*strip->node);
    }
    TapWrench();
    Later(Between(6, 9), "", [this] { return FollowRedStrip(); });
    return true;
}
// Beside a wheel that is stuck.
void Beginner::TapWrench() {
    const auto& panel = m_level->panels.ControlPanels[kLanding];
    for (const char* wheel : {"RepairLeft", "RepairFront", "RepairRight", "RepairBack"}) {
        const auto key = panel ? panel->FindBelow(wheel)->Find("Key") : Ref<Node>();
        if (key && key->Active()) return m_hands.Tap(*key);
    }
}

// ---- The autopilot ----------------------------------------------------------------------------------------------------------------------
static constexpr std::pair<const char*, const char*> kKnobs[] = {{"ALT", "(ft|feet)"}, {"HDG", "°"}, {"SPD", "(kn|knots)"}, {"VS", "[^%]*"}};
static bool IsOn(const std::string& knob) {
    const InputManager& hands = *Hands();
    if (knob == "VS") return hands.isAutoPilot_VS_On();
    return knob == "ALT" ? hands.isAutoPilot_ALT_On() : knob == "HDG" ? hands.isAutoPilot_HDG_On() : hands.isAutoPilot_SPD_On();
}
static std::string OrderOnScreen() {
    const auto& step = Level::ActiveLevel->script.CurrentStep;
    return step ? step->Order() : "";
}
float Beginner::AltitudeOrdered() const {
    if (const auto number = ReadNumber(OrderOnScreen(), "ft")) return *number * Foot;
    const auto display = RW_NavigationManager::instance;
    return display && display->customAltitudeTarget ? display->NavigationState.targetAltitude : 0;
}

// How fast one climbs nobody orders.
static std::optional<float> NumberOrdered(std::string_view knob, const char* unit) {
    return knob == "VS" ? std::optional<float>() : ReadNumber(OrderOnScreen(), unit);
}

// He turns each to its number at the top right.
bool Beginner::TurnKnobs() {
    if (!OpenPanel(LevelPanels::MapPanel)) return false;
    float later = 0;
    for (auto [knob, unit] : kKnobs)
        if (const auto number = NumberOrdered(knob, unit)) {
            TurnKnob(knob, *number, later);
            later += Between(4, 7);
        }
    return true;
}
// A tap switches it on where it stands. How a finger runs round it is left out.
void Beginner::TurnKnob(const std::string& knob, float number, float later) {
    constexpr float turns = 2;                         // seconds
    Later(later, "taps the knob " + knob, [this, knob] {
        const auto plate = Find(knob, LevelPanels::MapPanel);
        if (plate && !IsOn(knob)) m_hands.Tap(*plate);
        return bool(plate);
    });
    Later(later + turns, Format("turns it to {0:0}", number), [this, knob, number] {
        if (knob == "ALT") Hands()->setAutoPilot_ALT_Value(number * Foot);
        if (knob == "HDG") Hands()->setAutoPilot_HDG_Value(number);
        if (knob == "SPD") Hands()->setAutoPilot_SPD_Value(number * Knot);
        if (knob == "VS") Hands()->setAutoPilot_VS_Value(number * Foot / 60);
        m_turned = true;
        return true;
    });
}
// "Turn HDG until it points along our route": the display has that number.
void Beginner::TurnToWords(const std::string& knob) {
    const auto known = std::ranges::find(kKnobs, knob, [](auto& pair) { return std::string(pair.first); });
    if (known == std::end(kKnobs)) return;
    auto number = NumberOrdered(knob, known->second);
    if (!number) number = ReadNumber(LastWords(), known->second);
    if (!number && knob == "HDG") number = OnCompass(RW_NavigationManager::instance->NavigationState.Heading);
    if (number) TurnKnob(knob, *number, 0);
}

// Nothing tells him why the arrow keys are dead. After a while he tries the knobs that he has turned.
void Beginner::LeaveAutopilot() {
    if (m_knobsOff == 0 || m_now < m_knobsOff || !Plane().AutoPilot.hasControl()) return;
    m_knobsOff = m_now + 3;
    Write("tries the knobs: the autopilot still flies");
    if (!OpenPanel(LevelPanels::MapPanel)) return;
    for (auto& [knob, unit] : kKnobs)
        if (IsOn(knob)) return m_hands.Tap(*Find(knob, LevelPanels::MapPanel));
}

}  // namespace game
