#include "../database.h"
#include "app/settings.h"
#include "world/weather/rw_remote_meteo.h"
#include "world/weather/rw_weather.h"

using namespace game;

struct AirportWeathers : Database {
    ~AirportWeathers() override { Preferences::Delete("airportmetars"), RW_Main::LoadWeathers(); }
    static void Reports(const char* lines) {
        Preferences::SetString("airportmetars", lines);
        RW_Main::LoadWeathers();
    }
    static std::vector<std::string> Alerts() {
        std::vector<std::string> all;
        for (auto& alert : RW_Main::MapAlerts)
            all.push_back(alert.Airport->Ident + " " + std::string(NamesOf(alert.MapAlertType).Name(int(alert.MapAlertType))));
        return all;
    }
};

TEST_F(AirportWeathers, AlertsTellWhatReportsSay) {
    Reports("SBSP 071200Z 27030KT 9999 TS BKN100 20/09 Q1012\r\nXXXX 071200Z 27030KT SN\n\nSBGL 071200Z 27005KT 9999 OVC001 20/09 Q1012\n");
    EXPECT_EQ(RW_Main::Weathers.size(), 2u);
    auto& storm = *RW_Main::GetAirport("SBSP")->CurrentWeather();
    EXPECT_EQ(storm.CloudsBase, 2000 + RW_Main::GetAirport("SBSP")->Elevation);
    EXPECT_EQ(RW_Main::GetAirport("SBGL")->CurrentWeather()->CloudsBase, 100 + RW_Main::GetAirport("SBGL")->Elevation);
    auto alerts = Alerts();
    EXPECT_TRUE(std::ranges::count(alerts, "SBSP Storm") == 1 && std::ranges::count(alerts, "SBSP Wind") == 1);
    EXPECT_EQ(std::ranges::count(alerts, "SBGL Wind"), 0);
    EXPECT_EQ(RW_Main::GetAirport("SBCT")->CurrentWeather().get(), &storm);            // its neighbour's
    EXPECT_EQ(RW_Main::GetNearestWeather(-23, -43)->Ident, "SBGL");
    Reports("no report at all");
    EXPECT_TRUE(RW_Main::Weathers.empty() && RW_Main::GetNearestWeather(0, 0) && RW_Main::GetAirport("EGLL")->CurrentWeather());
}

TEST_F(AirportWeathers, TheSunGoesOnWhileAReportHolds) {
    Reports("SBSP 071200Z 27005KT CAVOK\n");
    const DateTime before = RW_Main::TimeUtc;
    auto iconAt = [](int hour) {
        RW_Main::TimeUtc = DateTime::Of(2024, 12, 25, hour, 0, 0, DateTime::Utc);
        return RW_Main::GetAirport("SBSP")->CurrentWeather()->getMeteoIcon();
    };
    EXPECT_EQ(iconAt(15), "day");
    EXPECT_EQ(iconAt(23), "night");
    RW_Main::TimeUtc = before;
}

TEST_F(AirportWeathers, OnlyReportsReplaceWhatIsStored) {
    const std::string before = AppSettings::Get().contentHost, good = "EGLL 071200Z 27030KT\nsomething odd\nSBSP 071200Z 27030KT\n";
    AppSettings::Get().contentHost = "file://" + Files::Path("host");
    auto fetch = [this](const std::string& answer) {
        Files::Write("host/file/Torvane/airportsmetars.txt", answer);
        Preferences::Delete("LastDownloadMeteo");
        Preferences::SetString("airportmetars", "old");
        Node& meteo = Node::Make("Meteo");
        meteo.Add<RW_RemoteMeteo>();
        Frames(10);
        meteo.Destroy();
        return Preferences::GetString("airportmetars");
    };
    EXPECT_EQ(fetch(good), good);
    std::string tooMuch;
    while (tooMuch.size() < 2 << 20) tooMuch += good;
    for (const std::string& answer : {std::string("<html>\nLOG IN\n"), std::string("\x93\n\x81 1\nABCD\x07 x\n"), std::string(), tooMuch}) {
        EXPECT_EQ(fetch(answer), "old");
        EXPECT_TRUE(Logged("RW_RemoteMeteo"));
    }
    AppSettings::Get().contentHost = before;
}

TEST_F(AirportWeathers, EachDayBringsNewOnes) {
    auto start = [this](double hours) {                // the game again, so much later: have there been new ones?
        Time::utc = Time::utc.AddSeconds(hours * 3600);
        Reports("EGLL 071200Z 27030KT 9999 TS BKN100 20/09 Q1012");
        Node& meteo = Node::Make("Meteo");
        meteo.Add<RW_RemoteMeteo>();
        for (int i = 0; i < 60 && RW_Main::Weathers.size() < 2; ++i) Frames(1), std::this_thread::sleep_for(std::chrono::milliseconds(5));
        meteo.Destroy();
        return RW_Main::Weathers.size() == RW_Main::AirportStaticData->Airports.size() - 1;
    };
    EXPECT_TRUE(start(0));
    EXPECT_FALSE(start(23));
    EXPECT_TRUE(start(2));
    EXPECT_TRUE(start(-9000)) << "the clock had been wrong";
}
