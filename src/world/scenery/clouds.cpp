#include "world/scenery/clouds.h"

#include "app/quality.h"
#include "world/weather/rw_weather_set.h"

namespace game {

float Clouds::Base() {
    auto weather = RW_WeatherSet::instance;
    return weather && weather->currentWeather ? weather->currentWeather->CloudsBase : 3200;
}

void Clouds::Scatter(Node& node, int few, int many, Vec2 from, Vec2 size) {
    node.Clear();
    auto weather = RW_WeatherSet::instance;
    const float density = weather ? weather->CloudsDensity() : 0.3f;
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

}  // namespace game
