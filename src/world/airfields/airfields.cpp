#include "world/airfields/airfields.h"

#include "foundation/string_ext.h"
#include "world/airfields/plan.h"
#include "world/places/row.h"
#include "world/places/rw_coordinate.h"

#include <mutex>
#include <shared_mutex>

namespace game {

// airport,ident,latitude,longitude,displaced,other,...,length,width,surface,elevation
static void ReadRow(std::string row, std::vector<Airfields::Airport>& airports) {
    std::replace(row.begin(), row.end(), ',', ';');
    Row fields(row);
    const std::string ident(fields.Text());
    Airfields::Runway runway;
    for (auto& end : runway.ends) {
        end.ident = fields.Text();
        end.latitude = fields.Number<double>();
        end.longitude = fields.Number<double>();
        end.displaced = fields.Number<float>();
    }
    runway.length = fields.Number<float>();
    runway.width = std::max(30.0f, fields.Number<float>());
    runway.concrete = fields.Text() == "concrete";
    const auto high = Trimmed(fields.Text());
    const float elevation = high.empty() ? 0 : Row(high).Number<float>();

    const auto &a = runway.ends[0], &b = runway.ends[1];
    const RW_Coordinate from(float(a.longitude), float(a.latitude)), to(float(b.longitude), float(b.latitude));
    const float apart = from - to, displaced = std::max(a.displaced, b.displaced);       // metres
    if (ident.empty() || !from.IsOnEarth() || !to.IsOnEarth() || apart < 500 || apart > 8000 || runway.length < 500 ||
        runway.length > 8000 || runway.width > 150 || std::min(a.displaced, b.displaced) < 0 || displaced > runway.length / 2 ||
        std::abs(elevation) > 5000)
        throw std::invalid_argument("no such runway");
    auto airport = std::ranges::find(airports, ident, &Airfields::Airport::ident);
    if (airport != airports.end() &&
        RW_Coordinate(float(airport->runways[0].ends[0].longitude), float(airport->runways[0].ends[0].latitude)) - from > 20'000)
        throw std::invalid_argument("far from the other runways of " + ident);
    if (airport == airports.end()) airport = airports.insert(airport, {ident});
    airport->elevation = std::max(airport->elevation, elevation);
    airport->runways.push_back(std::move(runway));
}

std::vector<Airfields::Airport> Airfields::Read(std::string_view text, const std::string& file) {
    std::vector<Airport> airports;
    int number = 0;
    EachLine(text, [&](std::string_view line) {
        if (!number++ || Trimmed(line).empty()) return;
        try {
            ReadRow(std::string(line), airports);
        } catch (const std::exception& wrong) { LogWarning(Format("{0}:{1}: {2}", file, number, wrong.what())); }
    });
    for (auto& airport : airports) {
        for (auto& runway : airport.runways)
            for (auto& end : runway.ends) {
                airport.latitude += end.latitude;
                airport.longitude += end.longitude;
            }
        airport.latitude /= double(2 * airport.runways.size());
        airport.longitude /= double(2 * airport.runways.size());
    }
    return airports;
}

static std::optional<std::string> ReadTable(const char* path, std::string& file) {
    file = Resources::File(path, "csv");
    return file.empty() ? std::nullopt : Files::ReadText(file);
}
const std::vector<Airfields::Airport>& Airfields::All() {
    static const std::vector<Airport> all = [] {
        std::string file;
        const auto text = ReadTable("Airports/runways", file);
        if (!text) LogError("Airports/runways has no runways");
        auto airports = Read(text.value_or(""), file);
        EachLine(ReadTable("Navigation/airports", file).value_or(""), [&](std::string_view line) {       // ident,iata,name,city,...
            const auto fields = Split(line);
            auto airport = std::ranges::find(airports, fields[0], &Airport::ident);
            if (airport != airports.end() && fields.size() > 3) airport->city = fields[3];
        });
        return airports;
    }();
    return all;
}
const Airfields::Airport* Airfields::Find(std::string_view ident) {
    for (auto& airport : All()) if (airport.ident == ident) return &airport;
    return nullptr;
}
float Airfields::LengthFrom(std::string_view ident, std::string_view name) {
    if (auto* airport = Find(ident))
        for (auto& runway : airport->runways) for (auto& end : runway.ends) if (end.ident == name) return runway.length - end.displaced;
    return 0;
}

// Where there was water before an airport was built, there is an island now: around all runways and the terminal, which lie in a plan of
// it.
static float FilledUp(const Airfields::Airport& airport, Vec2 place) {
    static std::map<const Airfields::Airport*, std::vector<Vec2>> outlines;                              // clockwise
    static std::shared_mutex lock;
    auto find = [&] {
        std::shared_lock hold(lock);
        auto it = outlines.find(&airport);
        return it == outlines.end() ? nullptr : &it->second;
    };
    const std::vector<Vec2>* outline = find();
    if (!outline) {
        const Vec2 scale(111133 * std::cos(Radians(float(airport.latitude))), 111133);
        const AirfieldPlan plan(airport,
            [&](double north, double east) { return Vec2(float(east - airport.longitude), float(north - airport.latitude)) * scale; });
        std::unique_lock hold(lock);
        outline = &outlines.try_emplace(&airport, plan.outline).first->second;
    }
    return AirfieldPlan::Beach + game::Within(place, *outline);
}

static std::vector<Land::Level> MakeLevels() {
    auto pixel = [](double latitude, double longitude) {
        return Vec2(float(WorldMap::CalculatePixelFromLongitude(longitude)), float(WorldMap::CalculatePixelFromLatitude(latitude)));
    };
    std::vector<Land::Level> levels;
    for (auto& airport : Airfields::All()) {
        Land::Level level{
            pixel(airport.latitude, airport.longitude), airport.elevation, {}, [&airport](Vec2 place) { return FilledUp(airport, place); }};
        for (auto& runway : airport.runways) {
            const Vec2 a = pixel(runway.ends[0].latitude, runway.ends[0].longitude),
                       b = pixel(runway.ends[1].latitude, runway.ends[1].longitude);
            if (a != b) level.ways.push_back({(a + b) / 2.0f - level.at, glm::normalize(b - a)});
        }
        levels.push_back(std::move(level));
    }
    return levels;
}
std::shared_ptr<const std::vector<Land::Level>> Airfields::Levels() {
    static const auto all = std::make_shared<const std::vector<Land::Level>>(MakeLevels());
    return all;
}

}  // namespace game
