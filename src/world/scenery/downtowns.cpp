#include "world/scenery/downtowns.h"

#include "world/airfields/airfield.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"
#include "world/terrain/ground_manager.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(Downtowns)

static constexpr float kNear = 42000, kWide = 1800;    // metres: from where it stands; how wide it is

static const std::vector<RW_City>& Skylines() {
    static const std::vector<RW_City> all = [] {
        std::vector<RW_City> rows;
        Resources::Read("World/Skylines", rows);
        return rows;
    }();
    return all;
}

void Downtowns::OnStart() {
    if (auto world = RW_WorldManager::instance) world->OnLoadWorldEnded.Add(this, &Downtowns::Clear);
    [](Ref<Downtowns> self) -> Task<> {
        co_await PrepareTemplate("World/Downtown");
        if (self) self->Every(0, 1, &Downtowns::Refresh);
    }(this);
}
void Downtowns::Clear() {
    for (auto& [city, node] : m_near) if (node) node->Destroy();
    m_near.clear();
}

void Downtowns::Refresh() {
    auto world = RW_WorldManager::instance;
    auto manager = world ? world->Manager() : Ref<GroundManager>();
    if (!manager || !manager->Loaded || !world->CurrentCoord || !RW_Main::MapStaticData) return;
    auto look = [&](const RW_City& city) {
        const float far = RW_Coordinate::Distance(
            world->CurrentCoord->Latitude, world->CurrentCoord->Longitude, city.Latitude, city.Longitude);
        auto here = m_near.find(&city);
        if (here == m_near.end()) {
            const Vec3 middle = world->WorldPositionFromCoords(city.Latitude, city.Longitude);
            if (far < kNear && manager->GetLand().View()->Find({middle.x, middle.z})) m_near[&city] = Build(city, middle);
        } else if (far > kNear * 1.15f) {
            if (here->second) here->second->Destroy();
            m_near.erase(here);
        } else if (far < 8000 && here->second && !here->second->Get<MeshCollider>()) {
            here->second->Add<MeshCollider>().SetMesh(here->second->Get<MeshRenderer>()->mesh);          // who flies into them has crashed
        }
    };
    for (const RW_City& place : Skylines()) look(place);
    for (const RW_City& city : RW_Main::MapStaticData->Cities)            // of thousands: a glance first
        if (std::abs(city.Latitude - world->CurrentCoord->Latitude) < 0.5f || m_near.contains(&city))
            if (std::ranges::none_of(Skylines(), [&](auto& row) {
                    return std::abs(row.Latitude - city.Latitude) < 0.11f &&
                        RW_Coordinate::Distance(row.Latitude, row.Longitude, city.Latitude, city.Longitude) < 12000;
                }))
                look(city);
}

// Near an airport nobody builds into the way down to its runways: its towers stay below, all in the same measure.
static void KeepBelowLandings(Node& towers, const LandView& land) {
    constexpr float far = 12000, beside = 150, room = 60;                // metres: from the runway, from the way's middle, below it
    auto world = RW_WorldManager::instance;
    const Vec3 foot = towers.Position();
    const auto mesh = towers.Get<MeshRenderer>()->mesh;
    float measure = 1;
    auto look = [&](const Airfields::End& threshold, const Airfields::End& other) {
        auto at = [&](const Airfields::End& end) { return world->WorldPositionFromCoords(float(end.latitude), float(end.longitude)); };
        const Vec3 from = at(threshold), along = from - at(other);
        const Vec2 out = glm::normalize(Vec2(along.x, along.z));
        const float ground = land.Height({from.x, from.z});
        for (auto& vertex : mesh->vertices) {
            const Vec3 top(towers.ToWorld() * Vec4(vertex.position, 1));
            const Vec2 way(top.x - from.x, top.z - from.z);
            const float before = glm::dot(way, out), aside = way.x * out.y - way.y * out.x;
            if (before < 0 || std::abs(aside) > beside || top.y <= foot.y) continue;
            measure = std::min(measure, (ground + before * RW_ILS::UsualSlope - room - foot.y) / (top.y - foot.y));
        }
    };
    const auto here = world->CoordsFromWorldPosition(foot);
    for (auto& airport : Airfields::All()) {
        const RW_Coordinate there(float(airport.longitude), float(airport.latitude));
        if (!here || std::abs(there.Latitude - here->Latitude) > 0.15f || there.Distance(*here) > far) continue;
        for (auto& runway : airport.runways) for (int i : {0, 1}) look(runway.ends[i], runway.ends[1 - i]);
    }
    constexpr float lowest = 0.1f;
    if (measure < 1) towers.SetLocalScale(towers.LocalScale() * Vec3(1, std::max(measure, lowest), 1));
}

// Maps tell the place of a city to a kilometre: it moves to where people live on dry and even land and no airport is in the way.
Ref<Node> Downtowns::Build(const RW_City& city, Vec3 middle) const {
    auto world = RW_WorldManager::instance;
    const LandView& land = *world->Manager()->GetLand().View();
    auto room = [&](Vec2 at, float size) {
        if (land.Town(at) < 0.25f) return false;
        float low = 1e6f, high = -1e6f;
        for (Vec2 p : {Vec2(0), Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)}) {
            const Vec2 place = at + p * (size * kWide / 2);
            auto square = land.Find(place);
            if (!square || square->shape->Kinds(place - square->from).w > 0.42f) return false;
            low = std::min(low, land.Height(place));
            high = std::max(high, land.Height(place));
        }
        const auto coord = world->CoordsFromWorldPosition(At(at));
        // of thousands: a glance first
        return high - low < 90 && coord && std::ranges::none_of(Airfields::All(), [&](auto& airport) {
            return std::abs(coord->Latitude - float(airport.latitude)) < 0.05f &&
                RW_Coordinate::Distance(coord->Latitude, coord->Longitude, float(airport.latitude), float(airport.longitude)) < 4500;
        });
    };
    // Rather a smaller one than one far away.
    for (auto [size, away] :
        {std::pair(1.0f, 0.0f), {1, 600}, {0.6f, 0}, {0.6f, 600}, {1, 1200}, {0.6f, 1200}, {1, 2200}, {1, 3300}, {1, 4400}}) {
        for (int k = 0; k < (away > 0 ? 8 : 1); ++k) {
            const Vec2 at = Vec2(middle.x, middle.z) + Vec2(std::sin(float(k) * Pi / 4), std::cos(float(k) * Pi / 4)) * away;
            if (!room(at, size)) continue;
            Node& towers = Instantiate("World/Downtown", node);
            towers.SetPosition(At(at, land.Height(at) - 6));
            towers.SetLocalEuler({0, float(TextHash(city.Name.data(), city.Name.size()) % 360), 0});
            towers.SetLocalScale(Vec3(size, city.ZoomFrom > 0.5f ? 1 : 0.6f, size));
            KeepBelowLandings(towers, land);
            auto& clear = towers.Add<Clearing>();      // no gardens between them
            clear.lines = {{-kWide / 4, 0, kWide / 4, 0}};
            clear.widths = {size * kWide * 0.8f};
            return &towers;
        }
    }
    return {};
}

}  // namespace game
