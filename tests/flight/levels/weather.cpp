#include "../live_flight.h"
#include "../novice.h"
#include "engine/draw/particles.h"
#include "world/rw_main.h"
#include "world/weather/rw_weather.h"
#include "world/weather/rw_weather_set.h"

namespace game {

struct ReportedWeather : LiveFlight {
    // Degrees from true north, from where it blows there.
    static float From(Vec3 wind) { return RW_Weather::Downwind(Degrees(std::atan2(wind.x, wind.z))); }
};

// "24018KT" is a wind from the south-west, for whoever feels or shows it.
TEST_F(ReportedWeather, IsWhatTheFlightMeets) {
    Aircraft& plane = Start("EGLL LFPG A320 departure storm");
    const RW_Weather& report = *RW_Main::GetAirport("EGLL")->CurrentWeather();
    Frames(8 * 50);
    const auto& set = *RW_WeatherSet::instance;
    const float varies = report.WindDirectionVariation + 0.1f, wavers = report.WindVariation + 0.1f;
    EXPECT_EQ(report.WindDirection, 240);
    EXPECT_NEAR(report.Wind(), 18 * 0.5144f, 0.01f);
    for (auto& [what, wind] : {std::pair("airplane", plane.wind), {"all that drifts", set.WindNow()}}) {
        EXPECT_NEAR(From(wind), 240, varies) << what;
        EXPECT_NEAR(glm::length(wind), report.Wind(), wavers) << what;
    }
    EXPECT_NEAR(From(WindZone::Now()), 240, varies + 20) << "smoke, in gusts";
    const Vec4 drops = set.node->Parent()->FindBelow("Rain")->Get<MeshRenderer>()->materials[0]->vectors["_Fall"];
    const Vec4 sock = Resources::Load<Material>("Materials/Airport/Windsock")->vectors["_Wind"];
    EXPECT_NEAR(From(Vec3(drops)), 240, varies);
    EXPECT_NEAR(From(Vec3(sock)), 240, varies);
    EXPECT_NEAR(sock.w, report.Wind(), wavers);
    EXPECT_LT(drops.y, -10);

    LoadTemplate(
        "Arrow", R"({"name": "Arrow", "components": [{"type": "RectTransform"}, {"type": "Label"}, {"type": "GUI_Wind_Heading"}]})");
    Node& arrow = Instantiate("Arrow");
    Frames(14);
    const float nose = ToEuler(plane.node->Rotation()).y, shown = nose - arrow.LocalEuler().z;       // it points where the wind blows
    EXPECT_NEAR(WrapAngle(shown - 60), 0, varies + 1);
    EXPECT_NEAR(level()->TempAtSeaLevel, report.TemperatureAtSea(), 0.01f);
}

// What has begun, and was announced, is as strong as its name for all. Who has not learned to deal with it is only spared it otherwise.
TEST_F(ReportedWeather, ThatIsTroubleComesInFull) {
    const Novice pilot;
    struct Felt { float gusts, haze; };
    auto fly = [&](const std::string& trouble) {
        constexpr int whole = 20 * 30;                 // frames: it has come up, and blows
        Aircraft& plane = Start("EGLL LFPG A320 landing clear " + trouble);
        Until([&] { return trouble.empty() || !level()->marks.Emergency.empty(); });
        Frames(whole, 1 / 30.f);
        return Felt{plane.rafficaStrength, RW_WeatherSet::instance->sky->haze};
    };
    const Felt ordinary = fly(""), rough = fly("turbulencesevere"), foggy = fly("fogsevere");
    EXPECT_FLOAT_EQ(ordinary.gusts, 0.02f);
    EXPECT_FLOAT_EQ(rough.gusts, 0.4f);
    EXPECT_FLOAT_EQ(foggy.gusts, 0.02f) << "nobody has spoken of wind";
    EXPECT_GT(foggy.haze, 0.003f) << "else it is as thin as mist";
}

}  // namespace game
