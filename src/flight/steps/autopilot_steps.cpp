#include "flight/steps/autopilot_steps.h"

#include "aircraft/state_manager.h"
#include "app/texts/localization.h"
#include "flight/base_level.h"
#include "flight/controls/input_manager.h"
#include "flight/controls/level_panels.h"
#include "flight/controls/single_control_manager.h"
#include "flight/ground/tower.h"
#include "flight/steps/altitude_steps.h"
#include "world/navigation/compass.h"
#include "world/navigation/rw_navigation_manager.h"
#include "world/rw_main.h"

namespace game {

static constexpr int kAutopilotPanel = 3;

bool LevelStep_Autopilot::isAccomplished() {
    const InputManager& hands = Hands();
    switch (m_type) {
        case AutoPilot::SPD: return hands.isAutoPilot_SPD_On() == m_targetState;
        case AutoPilot::HDG: return hands.isAutoPilot_HDG_On() == m_targetState;
        case AutoPilot::ALT: return hands.isAutoPilot_ALT_On() == m_targetState;
        case AutoPilot::VS: return hands.isAutoPilot_VS_On() == m_targetState;
    }
    return false;
}

// ---- The dials --------------------------------------------------------------------------------------------------------------------------
void LevelStep_AutopilotDial::Init() {
    LevelStep::Init();
    m_correctFor = 0;
}
bool LevelStep_AutopilotDial::Settled(bool isOn, bool isRight, float seconds) {
    if (!isOn) m_correctFor = 0;
    else if (isRight) m_correctFor += Time::dt;
    return m_correctFor > seconds;
}
// Exactly right counts twice as fast as about right.
bool LevelStep_Autopilot_ALT::isAccomplished() {
    const bool on = Hands().isAutoPilot_ALT_On();
    const float off = std::abs(m_targetAlt - Plane().AutoPilot.altTarget);
    return (!m_needRaise && Settled(on, off < 0.1f, 1)) || Settled(on, off < 3, 2);
}
bool LevelStep_Autopilot_SPD::isAccomplished() {
    const bool on = Hands().isAutoPilot_SPD_On();
    const float off = std::abs(m_targetSpeed - Plane().AutoPilot.spdTarget);
    return (!m_needRaise && Settled(on, off < 0.5f, 1)) || Settled(on, off < 3, 3);
}
bool LevelStep_Autopilot_HDG::isAccomplished() {
    const bool on = Hands().isAutoPilot_HDG_On() && State().missionTargetSelected;
    const float wanted = m_targetHeading ? *m_targetHeading : OnCompass(Navigation().NavigationState.Heading);
    return Settled(on, std::abs(WrapAngle(wanted - Plane().AutoPilot.hdgTarget)) <= 1, 1);
}
bool LevelStep_Autopilot_VS::isAccomplished() {
    if (m_needRaise) return m_forTakeoff ? State().Altitude > m_targetAlt : State().Altitude < m_targetAlt;
    return Settled(Hands().isAutoPilot_VS_On(), std::abs(Plane().AutoPilot.vsTarget - m_targetVS) < 0.01f, 1);
}

// What the dials are to show, in the order in which they stand. Below 0: not that one.
static std::string OrderedDials(float altitude, float heading, float speed) {
    const auto& hands = *InputManager::ActiveInputManager;
    std::string order;
    auto add = [&](const std::string& part) { order += (order.empty() ? "" : "   ") + part; };
    if (altitude >= 0)
        add(OrderedPart(altitude / Foot, "\u00a0ft", hands.isAutoPilot_ALT_On() && std::abs(hands.autoPilot_ALT_Value() - altitude) < 1));
    if (heading >= 0)
        add(OrderedPart(heading, "°", hands.isAutoPilot_HDG_On() && std::abs(WrapAngle(hands.autoPilot_HDG_Value() - heading)) < 0.1f));
    if (speed >= 0)
        add(OrderedPart(speed / Knot, "\u00a0kn", hands.isAutoPilot_SPD_On() && std::abs(hands.autoPilot_SPD_Value() - speed) < 1));
    return order;
}
std::string LevelStep_ReachAutopilot::Order() const {
    return OrderedDials(m_targetAltitude, m_targetHeading, m_targetSpeed < 0 ? -1 : m_targetSpeed * Knot);
}
std::string LevelStep_MaintainAutopilot::Order() const {
    auto wanted = [this](size_t i) { return m_watched[i] ? m_recorded[i] : -1; };
    return OrderedDials(wanted(0), m_watched[1] ? std::fmod(m_recorded[1] + 720, 360.f) : -1, wanted(2));
}

// ---- Orders of the tower ----------------------------------------------------------------------------------------------------------------
float LevelStep_ReachAutopilot::HeadingNow() const { return OnCompass(TrueHeading(Plane().node->LocalEuler().y)); }
void LevelStep_ReachAutopilot::Draw() {
    Random& random = Random::Shared();
    if (m_altitudeDelta > -1) m_targetAltitude = TowerAltitude(State().Altitude + m_altitudeDelta);
    if (m_headingDelta > -1) {
        const float side = random.Range(-2, 2) < 0 ? -1.f : 1.f;
        float turn = side * random.Range(m_headingDelta / 2, m_headingDelta);

        // Not into a mountain: rather to the other side, or less far, or straight on.
        constexpr float least = 10;                    // degrees
        while (turn != 0 && !MayFlyOn(Plane(), turn, m_altitudeDelta)) turn *= turn * side > 0 ? -1 : std::abs(turn) > least ? -0.5f : 0;
        m_targetHeading = std::fmod(Round(HeadingNow() + turn) + 720, 360.f);
    }
    if (message)
        message->text = Format(Culture::Device(), message->text, CallSign(),
                               m_targetAltitude < 0 ? -1 : Round(m_targetAltitude / Foot), m_targetHeading, m_targetSpeed);
    Flight().ShowFlightPath(false);
}
void LevelStep_ReachAutopilot::Init() {
    if (!std::exchange(m_initialized, true)) Draw();
    if (m_targetAltitude >= 0) AimAtAltitude(m_targetAltitude);
    LevelStep::Init();
    StopTutorial();
    tutorialControlName.clear(), tutorialVerb.clear();
    Lead();
}

// A click of the dials is 100 feet and one degree: what is nearer than half of that is the same.
bool LevelStep_ReachAutopilot::IsAltitudeSet() const {
    return m_targetAltitude < 0 || (Hands().isAutoPilot_ALT_On() && std::abs(Hands().autoPilot_ALT_Value() - m_targetAltitude) <= 1);
}
bool LevelStep_ReachAutopilot::IsHeadingSet() const {
    return m_targetHeading < 0 || (Hands().isAutoPilot_HDG_On() && std::abs(WrapAngle(Hands().autoPilot_HDG_Value() - m_targetHeading)) <= 0.1f);
}
bool LevelStep_ReachAutopilot::IsSpeedSet() const {
    return m_targetSpeed < 0 || (Hands().isAutoPilot_SPD_On() && std::abs(Hands().autoPilot_SPD_Value() - m_targetSpeed * Knot) <= 1);
}
bool LevelStep_ReachAutopilot::IsThere() const {
    return (m_targetAltitude < 0 || std::abs(State().Altitude - m_targetAltitude) <= 50) &&
        (m_targetHeading < 0 || std::abs(WrapAngle(HeadingNow() - m_targetHeading)) <= 5) &&
        (m_targetSpeed < 0 || std::abs(State().Speed() - m_targetSpeed * Knot) <= 10);
}

// To the panel, and there to the first knob that isn't right yet.
void LevelStep_ReachAutopilot::Lead() {
    std::pair<std::string, std::string> next;          // a control, and how it moves
    if (Flight().panels.CurrentPanelIndex() != kAutopilotPanel) next = {"SwitchL", "Tut0"};
    else if (!IsAltitudeSet()) next = {"3_ALT", "rotation"};
    else if (!IsHeadingSet()) next = {"3_HDG", "rotation"};
    else if (!IsSpeedSet()) next = {"3_SPD", "rotation"};
    if (next.first == tutorialControlName) return;

    StopTutorial();
    tutorialControl = nullptr;
    std::tie(tutorialControlName, tutorialVerb) = next;
    if (auto control = getTutorialControl()) control->Evidence(tutorialVerb);
}

bool LevelStep_ReachAutopilot::isAccomplished() {
    Lead();
    if ((m_timeLeft -= Time::dt) < 0) {
        Flight().GameOver(Localization::Get("mission_fail_autopilotfail"));
        return false;
    }
    if (!IsAltitudeSet() || !IsHeadingSet() || !IsSpeedSet() || !IsThere()) return false;
    AimAtAltitude({});
    return true;
}

std::array<float, 3> LevelStep_MaintainAutopilot::Dials() {
    const InputManager& dial = Hands();
    return {dial.autoPilot_ALT_Value(), dial.autoPilot_HDG_Value(), dial.autoPilot_SPD_Value()};
}
void LevelStep_MaintainAutopilot::Init() {
    m_recorded = Dials();
    LevelStep::Init();
}
bool LevelStep_MaintainAutopilot::isAccomplished() {
    if ((m_timeLeft -= Time::dt) < 0) return true;
    const auto now = Dials();
    bool moved = false;
    for (size_t i = 0; i < now.size(); ++i) moved = moved || (m_watched[i] && std::abs(now[i] - m_recorded[i]) > m_tollerance);
    if (moved && (m_timeKO -= Time::dt) < 0) Flight().GameOver(Localization::Get("mission_fail_altitudeleft"));
    return false;
}

}  // namespace game
