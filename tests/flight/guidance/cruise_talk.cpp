#include "flight/guidance/cruise_talk.h"

#include "../../engine/patience.h"
#include "../novice.h"
#include "../steps/script_test.h"
#include "app/texts/localization.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"
#include "world/weather/rw_weather.h"

namespace game {

// From Paris to Rome, 10 km high. The land itself isn't there: what lies below follows from the place.
struct CruiseTalks : ScriptTest {
    std::shared_ptr<RW_Airport> from = Place("Paris", 49.01f, 2.55f), to = Place("Rome", 41.8f, 12.25f);
    Ref<RW_WorldManager> earth = &Node::Make("World").Add<RW_WorldManager>();
    Ref<CruiseTalk> talk;
    std::vector<std::string> heard;                    // keys and texts

    CruiseTalks() {
        flight->SetEnabled(false);
        RW_Main::Flight = std::make_shared<RW_Flight>();
        RW_Main::Flight->SetDepartureAirport(from), RW_Main::Flight->SetArrivalAirport(to);
        RW_Main::Activity = RW_FlightActivity::Create(RW_Main::Flight, RW_FlightActivityState::PLAYABLE);
        RW_Main::Activity->Type = RW_FlightActivityType::FLIGHT_COMPLETE;
        for (float way : {0.f, 0.1f, 0.8f, 1.f}) {
            RW_FlightPoint point(RW_Coordinate(Lerp(2.55f, 12.25f, way), Lerp(49.01f, 41.8f, way)));
            point.Altitude = way == 0 || way == 1 ? 100 : 10'000;
            point.FlightDistance = way * from->Distance(*to);
            RW_Main::Flight->FlightPath.push_back(point);
        }
        RW_Main::Flight->NextFlightPointIndex = 2;

        flight->ActiveAircraft = &SitInTheAir("A320", Vec3(0, 10'000, 0), 0);
        flight->ActiveAircraft->SetEnabled(false);
        flight->ActiveAircraft->RigidBody->frozen = true;                // it would fall
        state->SetEnabled(false);
        state->Altitude = 10'000;
        Master::GameState = eGameState::PLAYING;

        // His words are read beside the game, and minutes of a flight take no time here: he would speak in bare keys.
        Await([] { return Localization::Instance().IsInitialized(); }, [this] { Frames(1); });
        talk = &Node::Make("Talk").Add<CruiseTalk>();
    }
    ~CruiseTalks() override { RW_Main::Activity = nullptr, RW_Main::Flight = nullptr; }

    static std::shared_ptr<RW_Airport> Place(const std::string& city, float latitude, float longitude) {
        auto airport = std::make_shared<RW_Airport>();
        airport->City = city;
        airport->Latitude = latitude;
        airport->Longitude = longitude;
        airport->SetCurrentWeather(std::make_shared<RW_Weather>());
        return airport;
    }
    void Be(float latitude, float longitude, float heading) {
        earth->CurrentCoord = std::make_shared<RW_Coordinate>(longitude, latitude);
        flight->ActiveAircraft->node->SetRotation(FromEuler({0, heading, 0}));
    }
    // The player's own time. What is said in it is noted.
    void Wait(float seconds) {
        for (float gone = 0; gone < seconds; gone += 0.5f) {
            Frames(1, 0.5f);
            const auto& message = Manager::instance->GUIMessage->CurrentMessage();
            if (message && (heard.empty() || heard.back() != message->key + message->text)) heard.push_back(message->key + message->text);
        }
    }
};

TEST_F(CruiseTalks, TellWhatIsThere) {
    struct { const char *what, *key; float latitude, longitude, heading; } cases[] = {
        {"Lyon lies to the west", "com_cruise_left", 45.76f, 5.1f, 0},
        {"now on the other side", "com_cruise_right", 45.76f, 5.1f, 180},
        {"and ahead", "com_cruise_ahead", 45.76f, 5.1f, 270},
        {"from Marseille to Africa", "com_cruise_sea", 43.62f, 5.0f, 180},
        {"and back", "com_cruise_land", 43.15f, 4.5f, 0},
        {"above the Alps", "com_cruise_half", 45.1f, 7.9f, 130},
    };
    for (auto& c : cases) {
        talk->node->Destroy();
        talk = &Node::Make("Talk").Add<CruiseTalk>();
        heard.clear();
        Be(c.latitude, c.longitude, c.heading);
        Wait(CruiseTalk::Silence + 3);
        ASSERT_EQ(heard.size(), 1u) << c.what;
        EXPECT_TRUE(heard[0].starts_with(c.key)) << c.what << ": " << heard[0];
        Wait(8);
    }
}

// Twenty minutes of the player's time, five times as fast: as much to read as ever, as long as it takes to read it, and nothing twice.
TEST_F(CruiseTalks, FastTimeBringsNoMoreOfIt) {
    Time::scale = 5;
    const int minutes = 20;
    for (int i = 0; i < minutes; ++i) {
        const float way = 0.15f + 0.7f * float(i) / minutes;
        Be(Lerp(49.01f, 41.8f, way), Lerp(2.55f, 12.25f, way), 135);
        Wait(60);
    }
    EXPECT_GE(heard.size(), 5u);
    EXPECT_LE(heard.size(), 60 * minutes / size_t(CruiseTalk::Silence));
    EXPECT_EQ(std::set(heard.begin(), heard.end()).size(), heard.size());
}

TEST_F(CruiseTalks, TellOfTheWindThatWillBlow) {
    const Novice pilot;
    to->CurrentWeather()->SetWind(12);                 // m/s, of which he is spared two thirds
    Be(30, -140, 260);
    Wait(5 * CruiseTalk::LongSilence);
    const auto weather = std::ranges::find_if(heard, [](auto& said) { return said.starts_with("com_cruise_weather"); });
    ASSERT_NE(weather, heard.end());
    EXPECT_NE(weather->find("wind 8\u00a0kn"), std::string::npos) << *weather;
}

TEST_F(CruiseTalks, GoOnOverAnOcean) {
    Be(30, -140, 260);
    Wait(5 * CruiseTalk::LongSilence);                 // by now all has been said
    const size_t before = heard.size();
    Wait(5 * CruiseTalk::LongSilence);
    EXPECT_GE(heard.size(), before + 2);
}

TEST_F(CruiseTalks, AreSilentWhileSomethingElseMatters) {
    Be(45.76f, 5.1f, 0);
    flight->marks.Emergency = "radar";
    Wait(2 * CruiseTalk::Silence);
    EXPECT_TRUE(heard.empty());
    flight->marks.Emergency.clear();
    Text(6)->Show();                                   // somebody else speaks
    Wait(CruiseTalk::AfterOthers);
    EXPECT_EQ(heard.size(), 1u);
    Wait(CruiseTalk::AfterOthers);
    EXPECT_EQ(heard.size(), 2u);
}

}  // namespace game
