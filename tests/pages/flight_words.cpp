#include "pages/flight_words.h"

#include "app/texts/localization.h"
#include "foundation/app_utils.h"
#include "world/weather/rw_weather.h"

#include <gtest/gtest.h>

namespace game {

// The sign of the weather stands beside its word.
TEST(FlightWords, ASunOrMoonAloneMeansAClearSky) {
    RW_Weather weather;
    auto isAlone = [&](const std::string& light, int hour) {
        return FlightWords::WeatherIcon(weather, DateTime::Of(2026, 6, 21, hour)) == light;
    };
    for (const auto clouds : {RW_CloudType::None, RW_CloudType::Few, RW_CloudType::Scattered, RW_CloudType::Broken, RW_CloudType::Overcast}) {
        weather.CloudType = clouds;
        const bool clear = weather.GetWeatherDescription() == Localization::Get("meteo_normal");
        EXPECT_EQ(isAlone("weather-sunny", 12), clear) << int(clouds);
        EXPECT_EQ(isAlone("weather-night", 0), clear) << int(clouds);
    }
}

// He reads 2:20 and 3:52, and would count himself.
TEST(FlightWords, AFlightTakesWhatItsClocksSay) {
    const DateTime leaves = DateTime::Of(2027, 1, 10, 2, 20, 5);
    struct { int lasts, told; } flights[] = {{92 * 60 + 50, 92}, {92 * 60 + 55, 93}, {92 * 60 - 5, 92}, {92 * 60 - 6, 91}};
    for (auto& flight : flights) EXPECT_EQ(FlightWords::BetweenClocks(leaves, leaves.AddSeconds(flight.lasts)), flight.told * 60);
}

// He reads how long it takes, begins, and then reads what is left.
TEST(FlightWords, ACountdownBeginsWithTheTimeThatWasTold) {
    constexpr int minute = 60, hour = 60 * minute;
    for (const int time : {45 * minute, 18 * hour, 2 * hour + 9 * minute, 26 * hour}) {
        EXPECT_TRUE(AppUtils::FormatPrettyTimeCeil(time).starts_with(FlightWords::Duration(time))) << FlightWords::Duration(time);
        EXPECT_EQ(FlightWords::Duration(time), FlightWords::Duration(time - 20));
    }
}

}  // namespace game
