// Files that are damaged somewhere: what is wrong in them is skipped, and the rest works. FLIGHT_MUTATIONS=1000000 takes its time.
#include "../database.h"
#include "world/airfields/plan.h"
#include "world/places/row.h"
#include "world/schedule/timetable.h"
#include "world/schedule/weather_reports.h"
#include "world/weather/rw_weather.h"

using namespace game;

struct Mutations : Database {
    int count = std::getenv("FLIGHT_MUTATIONS") ? std::atoi(std::getenv("FLIGHT_MUTATIONS")) : 1500;
    Random random{uint64_t(20240307 + count)};         // another number, other mistakes: several can run side by side
    // each says what is wrong
    std::function<void(Severity, const std::string&)> sink = std::exchange(engine::logSink, [](Severity, const std::string&) {});

    ~Mutations() override {
        engine::logSink = sink;
        Reload();
    }
    std::string Damage(std::string text) {
        static constexpr const char* pieces[] = {
            ";", ";;", "\n", "-1", "99999999999999999999", "1e39", "nan", "-inf", "0", "\xff\xfe", "\"", "{", "}]", "null", "20240307"};
        for (int hits = random.Range(1, 5); hits && !text.empty(); --hits) {
            const size_t at = size_t(random.Range(0, int(text.size()))), end = std::min(text.size(), at + size_t(random.Range(1, 12)));
            switch (random.Range(0, 5)) {
            case 0: text[at] = char(random.Range(0, 256)); break;
            case 1: text.erase(at, end - at); break;
            case 2: text.insert(at, text.substr(at, end - at)); break;
            case 3: text.replace(at, end - at, pieces[random.Range(0, int(std::size(pieces)))]); break;
            default: if (random.Range(0, 8) == 0) text.resize(at);
            }
        }
        return text;
    }
    static bool Sound(const RW_Flight& flight) {
        return std::isfinite(flight.Latitude + flight.Longitude + flight.speed + flight.altitude + flight.heading) &&
            flight.FlightPath.size() < 400;
    }
};

TEST_F(Mutations, OfSchedules) {
    std::vector<std::string> lines;
    std::istringstream all(Timetable::Get().UnderWay(RW_Main::TimeUtc, RW_Main::TimeUtc.AddSeconds(1)));
    for (std::string line; std::getline(all, line);) lines.push_back(line);
    for (int i = 0; i < count; ++i) {
        std::string text;
        for (int n = random.Range(1, 4); n; --n) text += lines[size_t(random.Range(0, int(lines.size())))] + "\n";
        (i & 1 ? RW_Main::FlightStatsText : RW_Main::FlightStatsFallbackText) = Damage(text);
        if (!(i & 1)) RW_Main::FlightStatsText = "-\n";
        RW_Main::ParseFlights();
        for (auto& [hash, flight] : RW_Main::LoadedFlights) {
            flight->Initialize();
            flight->TimeOffset = random.Range(-40000.f, 40000.f);
            flight->RefreshFlightStatus();
            ASSERT_TRUE(Sound(*flight)) << flight->ToString();
        }
    }
}

// Whatever a report says, the weather stays one that can be flown.
TEST_F(Mutations, OfWeatherReports) {
    std::vector<std::string> lines{"EGLL 251220Z AUTO 27015G25KT 9999 -SHRA BKN014CB M12/M09 Q1012 DSNT TS"};
    std::istringstream all(WeatherReports::Get().At(RW_Main::TimeUtc));
    for (std::string line; std::getline(all, line);) lines.push_back(line);
    std::string file;
    for (int i = 0; i < count; ++i) {
        const std::string metar = Damage(lines[i & 1 ? 0 : size_t(random.Range(0, int(lines.size())))]);
        const RW_Weather weather("EGLL", 51.47f, -0.46f, metar);
        ASSERT_TRUE(std::isfinite(weather.CloudsBase) && weather.CloudsBase >= 0 && weather.CloudsBase < 31000) << metar;
        ASSERT_TRUE(weather.Wind() >= 0 && weather.Wind() < 110) << metar;
        ASSERT_TRUE(std::isfinite(weather.Temperature) && std::isfinite(weather.WindDirection)) << metar;
        ASSERT_FALSE(weather.getMeteoIcon().empty() || weather.GetWindIcon().empty()) << metar;
        file += metar + "\n";
        if (i % 500 != 499) continue;
        Preferences::SetString("airportmetars", std::exchange(file, {}));
        RW_Main::LoadWeathers();
        ASSERT_LE(RW_Main::Weathers.size(), 2000u);
    }
    Preferences::Delete("airportmetars");
}

TEST_F(Mutations, OfWaypoints) {
    for (int i = 0; i < count; ++i)
        if (auto point = RW_Waypoint::Parse(Damage("45.5;9.25;E;ABC")); point)
            ASSERT_TRUE(point->IsOnEarth() && std::isfinite(*point - RW_Coordinate(9, 45)));
}

TEST_F(Mutations, OfRunways) {
    std::vector<std::string> rows;
    EachLine(Files::ReadText(Resources::File("Airports/runways", "csv")).value(), [&](std::string_view row) { rows.emplace_back(row); });
    const std::string first = rows[0] + "\n";
    size_t known = 0;
    for (auto& airport : Airfields::All()) known += airport.runways.size();
    EXPECT_EQ(known, rows.size() - 1);
    for (int i = 0; i < count; ++i) {
        const std::string text = Damage(
            rows[size_t(random.Range(1, int(rows.size())))] + "\n" + rows[size_t(random.Range(1, int(rows.size())))]);
        for (auto& airport : Airfields::Read(first + text, "runways")) {
            ASSERT_TRUE(!airport.runways.empty() && std::abs(airport.latitude) <= 90 && std::abs(airport.longitude) <= 180) << text;
            if (i % 500) continue;
            const AirfieldPlan plan(airport, [&](double north, double east) {
                return Vec2(float(east - airport.longitude), float(north - airport.latitude)) * 111'000.f;
            });
            ASSERT_LT(plan.points.size(), 20'000u) << text;              // it can be built
        }
    }
}

TEST_F(Mutations, OfAirports) {
    const std::string rows =
        R"({"Airports":[{"Ident":"EGLL","Type":"X","Latitude":51.47,"Longitude":-0.45,"IataCode":"LHR","Elevation":24,"IsImplemented":true},)"
        R"({"Ident":"LFPG","Type":"X","Latitude":49,"Longitude":2.54,"IataCode":"CDG","Elevation":119,"IsImplemented":true}]})";
    const RW_AirportDetail& all = *RW_Main::GetAirport("LFPG")->AirportDetail;
    RW_AirportDetail few;                              // one way of each kind
    const std::string runway = all.ActiveLandingRunwayList.at(0);
    few.Ident = all.Ident;
    few.Elevation = all.Elevation;
    few.ActiveLandingRunwayList = {runway};
    few.ActiveTakeoffRunwayList = {all.ActiveTakeoffRunwayList.at(0)};
    for (auto& way : all.ApproachList) if (way.Runway == runway && few.ApproachList.empty()) few.ApproachList.push_back(way);
    for (auto& way : all.StarList) if (way.Serves(runway) && few.StarList.empty()) few.StarList.push_back(way);
    for (auto& way : all.SidList) if (way.Runways == few.ActiveTakeoffRunwayList[0] && few.SidList.empty()) few.SidList.push_back(way);
    few.LandingRunwayList = {{runway, {few.StarList.at(0).ProcedurePoints.front().Waypoint}}};
    few.TakeoffRunwayList = {{few.ActiveTakeoffRunwayList[0], {few.SidList.at(0).ProcedurePoints.back().Waypoint}}};
    const std::string ways = ToJson(few);

    auto flight = RW_Main::LoadedFlights.begin()->second;
    flight->takeoffRunwayIndex = flight->landingRunwayIndex = 0;
    int withWays = 0;
    for (int i = 0; i < count; ++i) {
        RW_AirportStaticData data;
        FromJson(i % 4 ? rows : Damage(rows), data);
        data.OnLoaded();
        if (data.Airports.size() < 2) continue;
        auto detail = std::make_shared<RW_AirportDetail>();
        FromJson(Damage(ways), *detail);
        detail->OnLoaded();
        data.Airports[1]->AirportDetail = detail;
        data.Airports[1]->IsManaged = true;
        flight->SetDepartureAirport(data.Airports[size_t(i) & 1]);
        flight->SetArrivalAirport(data.Airports[~size_t(i) & 1]);
        flight->InitializeForGame();
        withWays += flight->Sid || flight->Star;
        ASSERT_TRUE(Sound(*flight)) << i;
    }
    EXPECT_GT(withWays, count / 10);                   // not everything is lost with a letter
}
