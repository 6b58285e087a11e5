#include "world/airfields/airfields.h"

#include "world/places/row.h"

namespace game {

namespace {
struct Table {
    std::vector<Airfields::Airport> airports;

    void Read(std::string_view line) {                 // airport,ident,latitude,longitude,displaced,other,...,length,width,surface,elevation
        std::string row(line);
        std::replace(row.begin(), row.end(), ',', ';');
        Row fields(row);
        const std::string ident(fields.Text());
        Airfields::Runway runway;
        for (auto& end : runway.ends) {
            end.ident = fields.Text();
            end.latitude = fields.Number<double>(), end.longitude = fields.Number<double>();
            end.displaced = fields.Number<float>();
        }
        runway.length = fields.Number<float>();
        runway.width = std::max(30.0f, fields.Number<float>());
        runway.concrete = fields.Text() == "concrete";
        const auto high = Trimmed(fields.Text());
        auto airport = std::find_if(airports.begin(), airports.end(), [&](auto& a) { return a.ident == ident; });
        if (airport == airports.end()) airport = airports.insert(airport, {ident});
        if (!high.empty()) airport->elevation = std::max(airport->elevation, float(std::atof(std::string(high).c_str())));
        airport->runways.push_back(std::move(runway));
    }
    Table() {
        const std::string file = Resources::File("Airports/runways", "csv");
        auto text = file.empty() ? std::nullopt : Files::ReadText(file);
        if (!text) { LogError("Airports/runways has no runways"); return; }
        int number = 0;
        EachLine(*text, [&](std::string_view line) {
            if (!number++ || Trimmed(line).empty()) return;
            try { Read(line); } catch (std::exception& wrong) { LogWarning(Format("{0}:{1}: {2}", file, number, wrong.what())); }
        });
        for (auto& airport : airports) {
            for (auto& runway : airport.runways) for (auto& end : runway.ends) airport.latitude += end.latitude, airport.longitude += end.longitude;
            airport.latitude /= double(2 * airport.runways.size()), airport.longitude /= double(2 * airport.runways.size());
        }
    }
};
const Table& Known() { static const Table table; return table; }
}  // namespace

const std::vector<Airfields::Airport>& Airfields::All() { return Known().airports; }
const Airfields::Airport* Airfields::Find(std::string_view ident) {
    for (auto& airport : All()) if (airport.ident == ident) return &airport;
    return nullptr;
}
float Airfields::LengthFrom(std::string_view ident, std::string_view name) {
    if (auto* airport = Find(ident))
        for (auto& runway : airport->runways) for (auto& end : runway.ends) if (end.ident == name) return runway.length - end.displaced;
    return 0;
}
std::vector<Land::Level> Airfields::Levels() {
    auto pixel = [](double latitude, double longitude) { return Vec2(float(WorldMap::CalculatePixelFromLongitude(longitude)), float(WorldMap::CalculatePixelFromLatitude(latitude))); };
    std::vector<Land::Level> levels;
    for (auto& airport : All()) {
        Land::Level level{pixel(airport.latitude, airport.longitude), airport.elevation, {}};
        for (auto& runway : airport.runways) {
            const Vec2 a = pixel(runway.ends[0].latitude, runway.ends[0].longitude), b = pixel(runway.ends[1].latitude, runway.ends[1].longitude);
            if (a != b) level.ways.push_back({(a + b) / 2.0f - level.at, glm::normalize(b - a)});
        }
        levels.push_back(std::move(level));
    }
    return levels;
}

}  // namespace game
