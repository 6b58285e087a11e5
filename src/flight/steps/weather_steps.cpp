#include "flight/steps/weather_steps.h"

#include "aircraft/systems/damages_manager.h"
#include "aircraft/systems/weather_manager.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather_set.h"

namespace game {

static constexpr float kTransition = 10;               // seconds

void LevelStep_WeatherChange::Init() {
    LevelStep::Init();
    auto now = std::make_shared<RW_Weather>(*m_weather);                 // this step may begin again
    now->UpdateDateTimeTo(RW_Main::TimeUtc);
    const auto& airports = RW_Main::AirportStaticData->AirportsIcaoDictionary();
    if (auto found = airports.find(now->Ident); found != airports.end()) now->CloudsBase += found->second->Elevation;
    RW_WeatherSet::instance->LoadWeather(now, kTransition);
    RW_WeatherSet::DynamicWeather = false;
}

LevelStep_WeatherWind::LevelStep_WeatherWind(Message message, float wind, float direction, float variation, float directionVariation)
    : LevelStep(std::move(message)),
      m_wind(wind), m_windDirection(direction), m_variation(variation), m_directionVariation(directionVariation),
      m_rafficaDuration(wind / 6 + 0.5f), m_rafficaStrength(wind / 200 + Random::Shared().Range(0.01f, 0.02f)) {}
std::shared_ptr<LevelStep_WeatherWind> LevelStep_WeatherWind::WithGusts(
    Message message, float wind, float variation, float directionVariation, float gustDuration, float gustStrength) {
    auto step = std::make_shared<LevelStep_WeatherWind>(std::move(message), wind, variation, directionVariation);
    step->m_rafficaDuration = gustDuration;
    step->m_rafficaStrength = gustStrength;
    return step;
}
void LevelStep_WeatherWind::Init() {
    LevelStep::Init();
    auto now = std::make_shared<RW_Weather>(*RW_WeatherSet::instance->currentWeather);
    if (m_windDirection == SameDirection) m_windDirection = now->WindDirection;
    now->SetWind(m_wind);
    now->IsWindTrouble = true;
    now->WindDirection = m_windDirection;
    now->WindDuration = m_rafficaDuration;
    now->WindStrenght = m_rafficaStrength;
    now->WindDirectionVariation = m_directionVariation;
    now->WindVariation = m_variation;
    RW_WeatherSet::instance->LoadWeather(now, kTransition);
}

void LevelStep_WeatherIce::Init() {
    LevelStep::Init();
    Plane().damageManager.IceCondition = true;
    Plane().damageManager.IceConditionFactor = m_factor;
}

void LevelStep_WeatherMicroburst::Init() {
    LevelStep::Init();
    auto radar = Plane().weatherManager;
    if (!radar) return;
    radar->initFromWheaterTemplate(m_template);
    radar->SetEnabled(true);
}

static Sky* TheSky() { return RW_WeatherSet::instance ? RW_WeatherSet::instance->sky.Get() : nullptr; }
void LevelStep_Thunder::Init() {
    LevelStep::Init();
    if (auto* sky = TheSky()) m_flashBefore = sky->flash;
}
bool LevelStep_Thunder::isAccomplished() {
    if (initTime == Never) return false;
    if (Time::now - initTime > 1) return true;
    if (auto* sky = TheSky()) sky->flash = 1 - Random::Shared().Value();
    return false;
}
void LevelStep_Thunder::Stop() {
    if (auto* sky = TheSky(); sky && m_flashBefore) sky->flash = *m_flashBefore;
    LevelStep::Stop();
}

}  // namespace game
