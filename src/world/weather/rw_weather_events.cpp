#include "world/weather/rw_weather_events.h"

#include "app/master.h"
#include "app/quality.h"
#include "engine/draw/sky.h"
#include "world/terrain/world_flight.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(RW_WeatherEvents)
COMPONENT(RainFollow)
COMPONENT(WetDecal)

static void Flash(float strength) { if (auto sky = Sky::Current()) sky->flash = strength; }
static float NextThunder() { return float(Random::Shared().Range(6, 15)); }              // seconds

// ---- Around the airplane -----------------------------------------------------------------------------------------------------------------------
void RW_WeatherEvents::OnCreate() { for (auto& drops : {m_rain, m_snow}) if (drops) drops->visible = false; }

void RW_WeatherEvents::RainStart() {
    if (IsRaining) return;
    EventsEnd();
    IsRaining = true;
    if (m_rain) m_rain->visible = true;
}
void RW_WeatherEvents::SnowStart() {
    if (IsSnowing) return;
    EventsEnd();
    IsSnowing = true;
    if (m_snow) m_snow->visible = true;
}
void RW_WeatherEvents::StormStart() {
    if (IsStorming) return;
    EventsEnd();
    IsStorming = true;
    if (m_rain) m_rain->visible = true;
    ScheduleThunder();
}
void RW_WeatherEvents::EventsEnd() {
    IsRaining = IsSnowing = IsStorming = false;
    for (auto& drops : {m_rain, m_snow}) if (drops) drops->visible = false;
    if (std::exchange(thunder, false)) Flash(0);
    CancelCall(&RW_WeatherEvents::StartThunder);
}
void RW_WeatherEvents::ScheduleThunder() { After(NextThunder(), &RW_WeatherEvents::StartThunder); }
void RW_WeatherEvents::StartThunder() {
    if (m_thunderAudio && Random::Shared().Value() > 0.85f) m_thunderAudio->Play();
    thunder = true;
    thunderTime = Random::Shared().Range(0.5f, 0.8f);
}

void RW_WeatherEvents::Fall(const Ref<MeshRenderer>& drops, Vec3 way) const {
    if (!drops || drops->materials.empty() || !drops->materials[0]) return;
    auto& fall = drops->materials[0]->vectors["_Fall"];
    fall = Vec4(way, fall.w == 0 ? 0.022f : fall.w);
}
void RW_WeatherEvents::OnUpdate() {
    if (!IsRaining && !IsSnowing && !IsStorming) return;
    auto flight = WorldFlight::Active;
    const float force = flight ? flight->WindForce() : 0, angle = flight ? Radians(flight->WindWorldDirection()) : 0;
    const Vec3 wind = Vec3(-std::sin(angle), 0, std::cos(angle)) * force;
    Fall(m_rain, wind + Vec3(0, -12 - force * 0.2f, 0));
    Fall(m_snow, wind * 0.6f + Vec3(0, -1.4f, 0));
    if (!thunder) return;
    thunderTime -= Time::dt;
    if (thunderTime >= 0) { Flash(1 - Random::Shared().Value()); return; }
    thunder = false;
    Flash(0);
    ScheduleThunder();
}

// ---- On the windows ------------------------------------------------------------------------------------------------------------------------------
void RainFollow::OnUpdate() {
    auto flight = WorldFlight::Active;
    auto aircraft = flight ? flight->Aircraft() : Ref<Node>();
    auto weather = RW_WeatherSet::instance;
    if (!aircraft || !weather || !weather->currentWeather) return;
    IsRaining = aircraft->Position().y < weather->currentWeather->CloudsBase + 800;
    if (IsRaining) {
        if (!std::exchange(falls, true)) After(NextThunder(), &RainFollow::startThunder);
        if (m_rainAudio && !m_rainAudio->Playing()) m_rainAudio->Play();
        const float speed = flight->Speed();
        node->SetPosition(aircraft->Position() + Vec3(0, 50, 0) + aircraft->Forward() * (speed / 150 * 30 + 30));
        node->SetRotation(FromEuler({std::min(speed / 150 * AngleForVelocity, 90.0f) + 90, ToEuler(aircraft->Rotation()).y, 0}));
    } else {
        if (std::exchange(falls, false)) CancelCalls(), thunder = false;
        if (m_rainAudio) m_rainAudio->Stop();
    }
    if (m_drops) m_drops->visible = IsRaining;
    if (thunder && (thunderTime -= Time::dt) < 0) {
        thunder = false;
        After(NextThunder(), &RainFollow::startThunder);
    }
}
void RainFollow::startThunder() {
    if (m_thunderAudio && Random::Shared().Value() > 0.8f) m_thunderAudio->Play();
    thunder = true;
    thunderTime = Random::Shared().Range(0.5f, 0.8f);
}

// ---- On the ground -------------------------------------------------------------------------------------------------------------------------------
static float Wetness() {
    auto weather = RW_WeatherSet::instance;
    return weather && weather->currentWeather && weather->currentWeather->WeatherType >= RW_WeatherType::Rain ? 1 : 0;
}
void WetDecal::OnStart() {
    if (!QualityController::Current().wetDecals) return SetEnabled(false);
    wetFactor = Wetness();
    updateWet();
    Every(10, 10, &WetDecal::check);
}
void WetDecal::updateWet() {
    for (auto& renderer : node->GetAllBelow<MeshRenderer>()) {
        renderer->visible = wetFactor != 0;
        for (auto& material : renderer->materials) if (material && wetFactor != 0) material->SetFloat("_Wetness", wetFactor);
    }
}
void WetDecal::check() {
    if (isUpdating || !RW_WeatherSet::instance || !WorldFlight::Active || Master::GameState != eGameState::PLAYING || Master::Paused()) return;
    wetFactorTarget = Wetness();
    if (wetFactorTarget == wetFactor) return;
    wetFactorStart = wetFactor;
    elapsed = 0;
    isUpdating = true;
}
void WetDecal::OnUpdate() {
    if (!isUpdating) return;
    elapsed += Time::dt;
    isUpdating = elapsed < 10;
    wetFactor = isUpdating ? Lerp(wetFactorStart, wetFactorTarget, elapsed / 10) : wetFactorTarget;
    updateWet();
}

}  // namespace game
