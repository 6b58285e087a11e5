#include "../ui/ui_test.h"
#include "devtools/test_flight_weather.h"

namespace game {

struct TestFlightWeatherPanel : UITest {};
TEST_F(TestFlightWeatherPanel, EachKeyChangesTheAirportsOwnWeatherAndTheLastValueLeadsToTheFirst) {
    Ref<Node> panel = Instantiate<UIContent>("UI/DebugTestFlightContent", MakeCanvas("Page")->node).node->Find("Weather");
    auto press = [&](const char* key) { panel->Find(key)->Get<Button>()->Click(); };
    auto weather = std::make_shared<RW_Weather>();
    weather->SetWind(RW_Weather::MAX_WIND);
    weather->WindDirection = 340;
    weather->WeatherType = RW_WeatherType::Clear;
    panel->Get<TestFlightWeather>()->Refresh({weather});
    EXPECT_TRUE(panel->ActiveSelf());

    press("Wind/Value/Plus");
    EXPECT_EQ(weather->Wind(), 0);
    EXPECT_EQ(weather->WindVariation, 0) << "no gusts, either";
    press("Direction/Value/Plus");
    EXPECT_EQ(weather->WindDirection, 350);
    press("Kind/Value/Minus");
    EXPECT_EQ(weather->WeatherType, RW_WeatherType::Snow);
    press("Clouds/Value/Plus");
    EXPECT_EQ(weather->CloudType, RW_CloudType::Few);
    press("Temperature/Value/Minus");
    EXPECT_EQ(weather->Temperature, 15);

    panel->Get<TestFlightWeather>()->Refresh({});
    EXPECT_FALSE(panel->ActiveSelf()) << "no airport, no weather";
}

}  // namespace game
