#include "aircraft/cockpit/cockpit_props.h"
#include "aircraft/aircraft.h"
#include "app/quality.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(CockpitLever)
COMPONENT(Cockpit_Brake, CockpitLever)
COMPONENT(Cockpit_Flaps, CockpitLever)
COMPONENT(Cockpit_Power, CockpitLever)
COMPONENT(Cockpit_LandingGear, UpdateEveryBase)
COMPONENT(Cockpit_Joystick)
COMPONENT(Cockpit_Cloche)
COMPONENT(CockpitModelReference, UpdateEveryBase)
COMPONENT(Wiper, UpdateEveryBase)

static void Turn(Node& part, Vec3 euler) {
    const Quat turned = FromEuler(euler);
    if (turned != part.LocalRotation()) part.SetLocalRotation(turned);
}
static bool Rains() { return RW_WeatherSet::instance && RW_WeatherSet::instance->isRaining(); }

void CockpitLever::OnUpdate() {
    if (!Aircraft::Active) return;
    m_currentRP = Lerp(m_currentRP, startFrom + Setting() * multiplier, Clamp01(2 * Time::dt));
    Turn(*node, {m_currentRP, 0, 0});
}
float Cockpit_Brake::Setting() const { return 40 * Aircraft::Active->input.airbrake; }
float Cockpit_Flaps::Setting() const { return Aircraft::Active->input.flaps; }
float Cockpit_Power::Setting() const { return Aircraft::Active->input.throttle[std::clamp(m_engineIndex, 0, 3)]; }

void Cockpit_LandingGear::UpdateEvery() {
    if (!Aircraft::Active) return;
    const eGearState gear = Aircraft::Active->LandingGearState;
    Turn(*node, {gear == eGearState::UP || gear == eGearState::TOUP ? m_UpAngle : m_DownAngle, 0, 0});
}
void Cockpit_Joystick::OnUpdate() {
    if (!Aircraft::Active) return;
    const Aircraft& a = *Aircraft::Active;
    Turn(*node, Vec3(-10 * a.inputVertical, 0, 10 * a.inputHorizontal) * m_handleMultiplier);
}
void Cockpit_Cloche::OnUpdate() {
    if (!Aircraft::Active) return;
    const Vec3 target = Aircraft::Active->inputVertical * m_verticalMultipler + Aircraft::Active->inputHorizontal * m_horizontalMultiplier;
    Vec3 euler = node->LocalEuler();
    for (int k = 0; k < 3; ++k) euler[k] += Clamp01(2 * Time::dt) * WrapAngle(target[k] - euler[k]);
    Turn(*node, euler);
}

void CockpitModelReference::OnLateUpdate() {
    if (!Aircraft::Active) return;
    node->SetPosition(Vec3(0));
    node->SetRotation(Aircraft::Active->node->Rotation());
}
void CockpitModelReference::UpdateEvery() { if (m_GlassRain) m_GlassRain->SetActive(Rains() && QualityController::Current().cockpitRain); }
void CockpitModelReference::CockpitActivation() { if (Aircraft::Active) Aircraft::Active->alignCockpitAnimation(m_animatedModel.Get()); }

void Wiper::OnEnable() { Every(0, updateEvery, &Wiper::UpdateEvery); }
void Wiper::Sweep() {
    m_angle = 0.0001f;
    if (auto squeak = node->Get<AudioSource>()) squeak->Play();
}
void Wiper::UpdateEvery() { if (m_angle == 0 && Rains()) Sweep(); }
void Wiper::OnUpdate() {
    if (m_angle == 0) return;
    m_angle += 2.5f * Time::dt;
    if (m_angle >= Pi) { if (Rains()) Sweep(); else m_angle = 0; }
    node->SetLocalRotation(glm::angleAxis(Radians(std::sin(m_angle) * 60 * m_orientation), Vec3(0, 1, 0)));
}

}  // namespace game
