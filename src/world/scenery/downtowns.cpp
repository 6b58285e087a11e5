#include "world/scenery/downtowns.h"

#include "world/airfields/airfield.h"
#include "world/rw_main.h"
#include "world/terrain/ground_manager.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(Downtowns)

static constexpr float kNear = 42000, kWide = 1800;    // metres: from where it stands; how wide it is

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
    for (const RW_City& city : RW_Main::MapStaticData->Cities) {
        const float far = RW_Coordinate::Distance(world->CurrentCoord->Latitude, world->CurrentCoord->Longitude, city.Latitude, city.Longitude);
        auto here = m_near.find(&city);
        if (here == m_near.end()) {
            const Vec3 middle = world->WorldPositionFromCoords(city.Latitude, city.Longitude);
            if (far < kNear && manager->GetLand().View()->Find({middle.x, middle.z})) m_near[&city] = Build(city, middle);
        } else if (far > kNear * 1.15f) {
            if (here->second) here->second->Destroy();
            m_near.erase(here);
        }
    }
}

// Maps tell the place of a city to a kilometre: it moves to where people live on dry and even land and no airport is in the way.
Ref<Node> Downtowns::Build(const RW_City& city, Vec3 middle) const {
    auto world = RW_WorldManager::instance;
    const LandView& land = *world->Manager()->GetLand().View();
    auto room = [&](Vec2 at) {
        if (land.Town(at) < 0.25f) return false;
        float low = 1e6f, high = -1e6f;
        for (Vec2 p : {Vec2(0), Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)}) {
            const Vec2 place = at + p * (kWide / 2);
            auto square = land.Find(place);
            if (!square || square->shape->Kinds(place - square->from).w > 0.42f) return false;
            low = std::min(low, land.Height(place)), high = std::max(high, land.Height(place));
        }
        const auto coord = world->CoordsFromWorldPosition(At(at));
        return high - low < 90 && coord && std::ranges::none_of(Airfields::All(), [&](auto& airport) {         // of thousands: a glance first
            return std::abs(coord->Latitude - float(airport.latitude)) < 0.05f && RW_Coordinate::Distance(coord->Latitude, coord->Longitude, float(airport.latitude), float(airport.longitude)) < 4500;
        });
    };
    for (int ring = 0; ring < 5; ++ring) {
        for (int k = 0; k < (ring ? 8 : 1); ++k) {
            const Vec2 at = Vec2(middle.x, middle.z) + Vec2(std::sin(float(k) * Pi / 4), std::cos(float(k) * Pi / 4)) * (float(ring) * 1100);
            if (!room(at)) continue;
            Node& towers = Instantiate("World/Downtown", node);
            towers.SetPosition(At(at, land.Height(at) - 6));
            towers.SetLocalEuler({0, float(TextHash(city.Name.data(), city.Name.size()) % 360), 0});
            towers.SetLocalScale(Vec3(1, city.ZoomFrom > 0.5f ? 1 : 0.6f, 1));
            auto& clear = towers.Add<Clearing>();      // no gardens between them
            clear.lines = {{-kWide / 4, 0, kWide / 4, 0}}, clear.widths = {kWide * 0.8f};
            return &towers;
        }
    }
    return {};
}

}  // namespace game
