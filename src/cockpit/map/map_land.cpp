#include "cockpit/map/map_land.h"

#include "cockpit/map/map_in_game.h"
#include "engine/core/background.h"
#include "engine/ui_kit.h"
#include "world/scenery/mesh_builders.h"
#include "world/terrain/land_picture.h"
#include "world/terrain/world_map.h"

namespace game {

COMPONENT(MapLand, UpdateEveryBase)

static constexpr double kAround = 2 * WorldMap::Quadrant;                // pixels: the map shows two squares each way

// Red: how far the shore is, five pixels from 0 to 1, above 0.5 on water. Green: how high the land is. Blue: how it lies in the light,
// 128 where it is even.
static Color ColorOf(const LandPicture::Spot& spot) {
    return {0.5f - std::min(spot.shore, spot.river) / 5, spot.high / 4000, spot.lit / 2 + 128 / 255.0f};
}

void MapLand::OnCreate() {
    auto square = node->Get<RQuadsRender>();
    square->AddQuad({}, {-0.5f, 0, 0}, {0, 0.5f, 0});
    square->BuildMesh();
}

void MapLand::UpdateEvery() {
    const auto map = MapInGame::instance;
    const auto surface = node->Get<MeshRenderer>();
    if (!map || !m_mapMove || !surface) return;

    surface->visible = m_middle && !m_mapMove->Polar;
    if (m_mapMove->Polar) return;
    Put();

    const RW_Coordinate at = map->CurrentCoordFixedForMap();
    const Place now{WorldMap::CalculatePixelFromLongitude(at.Longitude), WorldMap::CalculatePixelFromLatitude(at.Latitude)};
    const double away = m_side / m_mapMove->scaleFactor * kAround * 0.15;
    const bool near = m_middle && std::hypot(WorldMap::Near(now.x, m_middle->x) - m_middle->x, now.y - m_middle->y) < away;
    if (!near && !m_painting) Paint(now);
}

Task<> MapLand::Paint(Place middle) {
    const Ref<MapLand> self = this;
    const double wide = m_side / m_mapMove->scaleFactor * kAround;
    m_painting = true;
    const double half = wide / 2;
    const LandPicture land{.west = middle.x - half, .south = middle.y - half, .step = wide / m_pixels, .wide = m_pixels, .apart = 4};
    const auto picture = co_await InBackground([land] { return land.Paint(ColorOf); });
    if (!self) co_return;

    m_painting = false;
    m_middle = middle;
    auto texture = Texture::Make(m_pixels, m_pixels);
    texture->SetPixels(picture);
    texture->Upload();
    node->Get<MeshRenderer>()->OwnMaterials()[0]->SetTexture("_MainTex", texture);
    UpdateEvery();
}

void MapLand::Put() {
    if (!m_middle) return;
    const double x = WorldMap::Near(m_middle->x, (m_mapMove->QuadroX + 1) * WorldMap::Quadrant) - (m_mapMove->QuadroX + 1) * WorldMap::Quadrant;
    const double y = m_middle->y - (m_mapMove->QuadroY + 1) * WorldMap::Quadrant;
    const float unit = m_mapMove->scaleFactor / float(kAround);
    node->SetLocalPosition({float(x) * unit, float(y) * unit, node->LocalPosition().z});
    node->SetLocalScale({m_side, m_side, 1});
}

}  // namespace game
