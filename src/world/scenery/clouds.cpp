#include "world/scenery/clouds.h"

#include "app/quality.h"
#include "world/weather/rw_weather_set.h"

namespace game {

float Clouds::Base() {
    auto weather = RW_WeatherSet::instance;
    return weather && weather->currentWeather ? weather->currentWeather->CloudsBase : 3200;
}

float Clouds::Density() {
    auto weather = RW_WeatherSet::instance;
    if (!weather || !weather->currentWeather) return 0.3f;
    static constexpr float densities[] = {0.05f, 0.3f, 0.5f, 0.7f, 1};
    return densities[int(weather->currentWeather->CloudType)];
}

bool Clouds::None() {
    auto weather = RW_WeatherSet::instance;
    return weather && weather->currentWeather && weather->currentWeather->CloudType == RW_CloudType::None;
}

void Clouds::Scatter(Node& node, int few, int many, Vec2 from, Vec2 size) {
    node.Clear();
    const float density = Density();
    if (density > 0.99f) return;                       // nobody sees single ones below a closed sky, nor above it
    const int count = Random::Shared().Range(RoundToInt(density * float(few)), RoundToInt(density * float(many))) + 1;
    auto model = FindTemplate(QualityController::Current().CloudResource());
    const float base = Base();
    for (int i = 0; i < count && model; ++i) {
        auto next = [] { return Random::Shared().Value(); };
        Node& cloud = Instantiate(*model, &node);
        cloud.SetLocalPosition({from.x + next() * size.x, base, from.y + next() * size.y});
        cloud.SetLocalEuler({0, next() * 360, 0});
    }
}

void Clouds::ScatterOverLand(Node& node, Vec2 from, Vec2 size) {
    const bool few = QualityController::Current().qualitySettingsIndex == AndroidQuality::LOW;
    const float squares = size.x * size.y / (30000.0f * 30000);
    Scatter(node, RoundToInt((few ? 7 : 20) * squares), RoundToInt((few ? 10 : 30) * squares), from, size);
}

}  // namespace game
