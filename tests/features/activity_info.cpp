#include "../engine/patience.h"
#include "../engine/world_test.h"
#include "../flight/novice.h"
#include "app/texts/localization.h"
#include "features/activities/activity_info_views.h"
#include "foundation/date_time_extensions.h"
#include "model/charter_fleet.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather.h"
using namespace game;

struct CharterCard : WorldTest {
    CharterCard() {
        RW_Main::Init();
        LoadTemplate("Test/Card", R"({"name": "Card", "components": [
            {"type": "FlightActivityDepartureInfoView", "departureAirportCode": "@A", "departureAirportLocation": "@B", "departureAirportTime": "@C"},
            {"type": "FlightActivityWeatherInfoView", "weatherDescriptionText": "@A", "temperatureText": "@B", "windStrengthText": "@C", "windDirectionText": "@D", "weatherImage": "@E", "windImage": "@E"},
            {"type": "FlightActivityTimerView", "timerView": "@A"}],
            "children": [{"name": "A", "components": [{"type": "Label"}]}, {"name": "B", "components": [{"type": "Label"}]}, {"name": "C", "components": [{"type": "Label"}]},
                         {"name": "D", "components": [{"type": "Label"}]}, {"name": "E", "components": [{"type": "Image"}]}]})");
        card = &Instantiate("Test/Card");
    }
    std::string Text(const char* label) { return card->Find(label)->Get<Label>()->Text(); }
    Ref<Node> card;
};

TEST_F(CharterCard, TellsWhereAndWhenAndInWhichWeather) {
    CharterActivityData flight;
    flight.departureAirportId = "EGLL";
    flight.departureTimestamp = 22 * 3600 + 13 * 60;
    card->Get<FlightActivityDepartureInfoView>()->SetInfo(flight);
    EXPECT_EQ(Text("A") + ", " + Text("B") + ", " + Text("C"), "LHR, London, 10:13\u202fPM\u00a0UTC");

    auto weather = std::make_shared<RW_Weather>();
    weather->SetWind(12.5f), weather->WindDirection = 270, weather->Temperature = 8;
    card->Get<FlightActivityWeatherInfoView>()->SetWeather("LHR", weather, weather->Date);
    EXPECT_EQ(Text("B"), "8°");
    EXPECT_EQ(Text("D"), "270°");

    bool over = false;
    const int64_t now = ToTimeStamp(RW_Main::TimeUtc);
    auto timer = card->Get<FlightActivityTimerView>();
    timer->RefreshTimer(now, {timer, [&] { over = true; }});             // nothing to wait for
    EXPECT_EQ(Text("A"), "");
    timer->RefreshTimer(now + 2, {timer, [&] { over = true; }});
    EXPECT_NE(Text("A"), "");
    Frames(200);
    EXPECT_TRUE(over);
}

// The briefing and the tower tell the same: four metres a second, and no more.
TEST_F(CharterCard, WhoHasNotLearnedToFlyInWindReadsOfABreeze) {
    Novice pilot;
    Localization::Instance().ChangeToLanguage(SystemLanguage::English);
    Await([] { return Localization::Instance().IsInitialized(); }, [this] { Frames(1); });

    auto weather = std::make_shared<RW_Weather>();
    weather->SetWind(6);
    const auto wind = [&] { return card->Get<FlightActivityWeatherInfoView>()->SetWeather("LHR", weather, weather->Date), Text("C"); };
    EXPECT_EQ(wind(), "8\u00a0kn");
    pilot.hasLearned = true;
    EXPECT_EQ(wind(), "12\u00a0kn");
}
