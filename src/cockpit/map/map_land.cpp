#include "cockpit/map/map_land.h"

#include "cockpit/map/map_in_game.h"
#include "engine/core/background.h"
#include "engine/ui_kit.h"
#include "world/scenery/mesh_builders.h"
#include "world/terrain/earth.h"
#include "world/terrain/world_map.h"

namespace game {

COMPONENT(MapLand, UpdateEveryBase)

static constexpr double kAround = 2 * WorldMap::Quadrant;                // pixels: the map shows two squares each way

// One spot, lit from the north-west. `slope` is above 0 where the land turns to the light.
static Color PaintSpot(const Earth::Spot& spot, float slope) {
    static const Color sea("#1C3A78"), plain("#3A67AF"), hills("#5A7FBF"), peaks("#C3D0E8"), town("#8E9BCB"), shore("#769CDD");

    Color land = Lerp(plain, hills, Clamp01(spot.height / 1200));
    land = Lerp(land, peaks, glm::smoothstep(1500.f, 3600.f, spot.height) * 0.7f);
    land = Lerp(land, town, glm::smoothstep(0.55f, 0.85f, spot.people) * 0.6f);
    land = slope > 0 ? Lerp(land, peaks, std::min(slope * 1.2f, 0.35f)) : Lerp(land, sea, std::min(-slope * 1.8f, 0.6f));

    const float water = glm::smoothstep(0.46f, 0.54f, spot.water), edge = Clamp01(1 - std::abs(spot.water - 0.5f) / 0.08f);
    return Lerp(Lerp(land, sea, water), shore, edge * 0.6f);
}

// Rows from the south.
static std::vector<uint32_t> PaintLand(double west, double south, double step, int wide) {
    std::vector<Vec2> places;
    places.reserve(size_t(wide * wide));
    for (int j = 0; j < wide; ++j) for (int i = 0; i < wide; ++i) places.emplace_back(west + i * step, south + j * step);

    const double latitude = WorldMap::CalculateLatitudeFromPixel(south + step * wide / 2);
    const float metres = float(step / 16384 * 40'075'000 * std::cos(glm::radians(latitude)));
    const auto spots = Earth::Get().At(places, wide, metres);
    auto height = [&](int i, int j) { return spots[size_t(std::clamp(j, 0, wide - 1) * wide + std::clamp(i, 0, wide - 1))].height; };

    std::vector<uint32_t> picture;
    picture.reserve(spots.size());
    for (int j = 0; j < wide; ++j) {
        for (int i = 0; i < wide; ++i) {
            const Color color = PaintSpot(spots[picture.size()], (height(i + 1, j - 1) - height(i - 1, j + 1)) / (2.8f * metres));
            picture.push_back(color.Bytes());
        }
    }
    return picture;
}

void MapLand::OnCreate() {
    auto square = node->Get<RQuadsRender>();
    square->AddQuad({}, {-0.5f, 0, 0}, {0, 0.5f, 0});
    square->BuildMesh();
}

void MapLand::UpdateEvery() {
    const auto map = MapInGame::instance;
    const auto surface = node->Get<MeshRenderer>();
    if (!map || !mapMove || !surface) return;

    surface->visible = m_middle && !mapMove->Polar;
    if (mapMove->Polar) return;
    Put();

    const RW_Coordinate at = map->CurrentCoordFixedForMap();
    const Place now{WorldMap::CalculatePixelFromLongitude(at.Longitude), WorldMap::CalculatePixelFromLatitude(at.Latitude)};
    const double away = side / mapMove->scaleFactor * kAround * 0.15;
    const bool near = m_middle && std::hypot(WorldMap::Near(now.x, m_middle->x) - m_middle->x, now.y - m_middle->y) < away;
    if (!near && !m_painting) Paint(now);
}

Task<> MapLand::Paint(Place middle) {
    const Ref<MapLand> self = this;
    const double wide = side / mapMove->scaleFactor * kAround;
    m_painting = true;
    const auto picture = co_await InBackground(
        [=, count = pixels] { return PaintLand(middle.x - wide / 2, middle.y - wide / 2, wide / count, count); });
    if (!self) co_return;

    m_painting = false;
    m_middle = middle;
    auto texture = Texture::Make(pixels, pixels);
    texture->SetPixels(picture);
    texture->Upload();
    node->Get<MeshRenderer>()->OwnMaterials()[0]->SetTexture("_MainTex", texture);
    UpdateEvery();
}

void MapLand::Put() {
    if (!m_middle) return;
    const double x = WorldMap::Near(m_middle->x, (mapMove->QuadroX + 1) * WorldMap::Quadrant) - (mapMove->QuadroX + 1) * WorldMap::Quadrant;
    const double y = m_middle->y - (mapMove->QuadroY + 1) * WorldMap::Quadrant;
    const float unit = mapMove->scaleFactor / float(kAround);
    node->SetLocalPosition({float(x) * unit, float(y) * unit, node->LocalPosition().z});
    node->SetLocalScale({side, side, 1});
}

}  // namespace game
