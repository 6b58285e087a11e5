#include "world/scenery/lights.h"

#include "app/quality.h"
#include "world/scenery/halo.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(LightsGroup)
COMPONENT(DirectionalHalo)
COMPONENT(FlashingHalo)
COMPONENT(AircraftLightFlashing, UpdateEveryBase)
COMPONENT(AereoLight, UpdateEveryBase)
COMPONENT(DayNightCycleSet)

void LightsGroup::OnStart() {
    auto weather = RW_WeatherSet::instance;
    if (weather) weather->lightsGroups.push_back(this);
    SetNight(weather && weather->isNight);
}
void LightsGroup::SetOn(bool on) {
    m_ison = on;
    auto weather = RW_WeatherSet::instance;
    SetNight(weather && weather->isNight);
}
void LightsGroup::SetNight(bool value) {
    const bool halos = m_inverted ? !value : value && m_ison;
    const bool lights = m_inverted ? halos : halos && QualityController::Current().lightsQuality >= LightQualityLevel;
    for (auto& halo : node->GetAllBelow<Halo>()) halo->SetEnabled(halos);
    for (auto& light : node->GetAllBelow<Light>()) light->SetEnabled(lights);
}

static std::optional<float> LooksAlong(const Node& node) {               // the camera; -1: it looks at the node's front
    auto eye = Camera::Main();
    return eye ? std::optional(glm::dot(eye->node->Forward(), node.Forward())) : std::nullopt;
}
void DirectionalHalo::UpdateEvery() {
    auto along = LooksAlong(*node);
    if (!along || !m_forwardGroup || !m_backwardGroup) return;
    m_forwardGroup->SetActive(*along > 0.25f);
    m_backwardGroup->SetActive(*along < -0.25f);
}

// neighbours drift apart
void FlashingHalo::OnEnable() { Every(0, m_updateEvery + float(Random::Shared().Range(0, 100)) / 5000, &FlashingHalo::UpdateEvery); }
void FlashingHalo::UpdateEvery() {
    auto along = LooksAlong(*node);
    if (!along || !m_RenderTarget) return;
    position = (position + 1) % std::max(m_numberOfStep, 1);
    const bool seen = *along < -0.2;
    m_RenderTarget->SetActive(seen);
    if (seen) m_RenderTarget->SetLocalPosition(glm::mix(m_from, m_to, float(position) / float(std::max(m_numberOfStep - 1, 1))));
}

void AircraftLightFlashing::UpdateEvery() {
    m_count = (m_count + 1) % 15;
    if (m_target) m_target->SetActive(m_count == 1 || m_count == 3 || m_count == 5);
}
void AereoLight::UpdateEvery() {
    if (m_referenceLight && m_thisLight) {
        m_thisLight->color = m_referenceLight->color;
        m_thisLight->intensity = m_referenceLight->intensity;
    }
}

void DayNightCycleSet::Refresh() {
    auto renderer = node->Get<MeshRenderer>();
    if (!renderer || renderer->materials.empty() || !renderer->materials[0]) return;
    renderer->materials[0]->Define("CYCLE_ON", QualityController::Current().useDayCycleOnMapShader);
    const DateTime now = DateTime::UtcNow();
    const auto p = now.Split();
    const int64_t day = DateTime::PerDay, year = DateTime::Of(p.year, 1, 1).ticks;
    renderer->materials[0]->SetFloat("_DayOfYear", float((now.ticks - year) / day + 1));
    renderer->materials[0]->SetFloat("_HourOfDay", float(double((now.ticks - year) % day) / double(day) * 24));
}

}  // namespace game
