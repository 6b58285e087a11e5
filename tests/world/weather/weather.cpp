#include "../database.h"
#include "world/weather/rw_weather.h"
#include "world/weather/rw_weather_set.h"

using namespace game;
using What = RW_WeatherType;
using Cloud = RW_CloudType;

struct Reports : Database {};

TEST_F(Reports, MetarsAreUnderstood) {
    struct Case { const char* metar; What type; Cloud clouds; float base, wind, direction, temperature; };
    const Case cases[] = {
        {"EGLL 251220Z 27015KT 9999 BKN014 12/09 Q1012", What::Clear, Cloud::Broken, 426.7f, 7.717f, 270, 12},
        {"EGLL 251220Z AUTO 09005MPS CAVOK M05/M10", What::Clear, Cloud::None, 3000, 5, 90, -5},
        {"EGLL 27015KT OVC020 -RA", What::Storm, Cloud::Overcast, 609.6f, 7.717f, 270, 20},
        {"EGLL 27015KT -RA BKN020", What::Rain, Cloud::Overcast, 609.6f, 7.717f, 270, 20},
        {"EGLL 00000KT 0200 FG FEW002", What::Fog, Cloud::Few, 60.96f, 0, 0, 20},
        {"EGLL 18010KT SN OVC008", What::Snow, Cloud::Overcast, 243.8f, 5.144f, 180, 20},
        {"EGLL 18010KT TSRA SCT030 FEW010", What::Storm, Cloud::Overcast, 914.4f, 5.144f, 180, 20},
        {"EGLL 18010KT 9999", What::Clear, Cloud::None, 2000, 5.144f, 180, 20},
    };
    for (auto& c : cases) {
        const RW_Weather weather("EGLL", 51.47f, -0.46f, c.metar);
        EXPECT_EQ(weather.WeatherType, c.type) << c.metar;
        EXPECT_EQ(weather.CloudType, c.clouds) << c.metar;
        EXPECT_NEAR(weather.CloudsBase, c.base, 0.2f) << c.metar;
        EXPECT_NEAR(weather.Wind(), c.wind, 0.01f) << c.metar;
        EXPECT_NEAR(weather.WindDirection, c.direction, 0.01f) << c.metar;
        EXPECT_NEAR(weather.Temperature, c.temperature, 0.01f) << c.metar;
    }
    EXPECT_LE(RW_Weather("EGLL", 51.47f, -0.46f, "EGLL " + std::string(38, '9') + "SM").Visibility, 100'000) << "whatever a report says";
}

TEST_F(Reports, IconsAndPicturesFollowTheSun) {
    RW_Weather weather(DateTime::Of(2024, 6, 21, 12, 0, 0, DateTime::Utc), What::Rain, Cloud::Overcast, 1000, 9, 0);
    weather.Latitude = 50;
    weather.Longitude = 0;
    EXPECT_EQ(weather.getMeteoIcon(), "day_rain");
    EXPECT_EQ(weather.GetWeatherBGTexture(), "bg_day_clouds");
    EXPECT_EQ(weather.GetWindIcon(), "wind-2");
    weather.UpdateDateTimeTo(DateTime::Of(2024, 6, 21, 0, 0, 0, DateTime::Utc));
    EXPECT_EQ(weather.getMeteoIcon(), "night_rain");
    EXPECT_EQ(RW_Weather::GetDayTimeFromSunZenit(90), RW_Weather::DayTime::DAWN);
}
