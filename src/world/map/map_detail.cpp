#include "world/map/map_detail.h"

#include "app/master.h"
#include "engine/core/background.h"
#include "engine/ui_kit.h"
#include "world/terrain/land_picture.h"
#include "world/terrain/world_map.h"

namespace game {

COMPONENT(MapDetail)

static constexpr int kTile = WorldMap::Quadrant;       // pixels
static constexpr const char* kNear = "NEAR";           // for its shader

// Red: how far the shore is, five pixels from 0 to 1, above 0.5 on water; small lakes are a little wider than they are. Green: the same of
// rivers. Blue: how the land lies in the light, 128 where it is even.
static Color ColorOf(const LandPicture::Spot& spot) {
    return {0.5f - (spot.shore - 0.35f) / 5, 0.5f - spot.river / 5, spot.lit / 2 + 128 / 255.0f};
}

int MapDetail::LerpQuadroX(int column) { return (column % WorldMap::Columns + WorldMap::Columns) % WorldMap::Columns; }
int MapDetail::LerpQuadroY(int row) { return (row % WorldMap::Rows + WorldMap::Rows) % WorldMap::Rows; }

void MapDetail::OnCreate() { if (!Master::isDetailedMapAvailable()) SetEnabled(false); }

bool MapDetail::IsNear() const { return m_mapMove && m_mapMove->refCamera && m_mapMove->refCamera->orthographicSize < Near; }
MapDetail::Quadro MapDetail::Wanted() const { return {LerpQuadroX(m_mapMove->Quadro4X - 1), m_mapMove->Quadro4Y - 1}; }

void MapDetail::MapChanged() {
    if (Running() && IsNear() && !m_loading && Wanted() != m_textured_Quadro) LoadDetail();
}

Task<> MapDetail::LoadDetail() {
    const Ref<MapDetail> self = this;
    m_loading = true;
    while (self && Running() && IsNear() && Wanted() != m_textured_Quadro) {
        const Quadro from = Wanted();
        co_await LoadTiles(from);
        if (!self) co_return;
        if (!IsNear() || from != Wanted()) continue;   // the view has moved on: not all of it is painted

        std::vector<Tile> tiles;
        for (int row = 0; row < Across; ++row)
            for (int column = 0; column < Across; ++column)
                tiles.push_back(m_assetCache.at({LerpQuadroX(from.first + column), LerpQuadroY(from.second + row)}));
        const auto pixels = co_await InBackground([tiles] {
            std::vector<uint32_t> all;
            all.reserve(size_t(Square(Across * kTile)));
            for (int y = 0; y < Across * kTile; ++y)
                for (int column = 0; column < Across; ++column) {
                    auto line = tiles[size_t(y / kTile * Across + column)]->begin() + y % kTile * kTile;
                    all.insert(all.end(), line, line + kTile);
                }
            return all;
        });
        auto picture = Texture::Make(Across * kTile, Across * kTile, Texture::NoMipmaps);
        picture->name = "MapDetail";
        picture->SetPixels(pixels);
        auto look = m_material ? m_material->Copy() : std::make_shared<Material>();
        look->Define(kNear, true);
        co_await Resources::Prepare({picture, look});
        if (!self) co_return;

        const bool isBeside = std::abs(from.first - m_textured_Quadro.first) < 2 && std::abs(from.second - m_textured_Quadro.second) < 2;
        if (!isBeside) m_shown = 0;
        m_world = picture;
        m_textured_Quadro = from;
        Show(m_material);
        TrimCache(from);
    }
    if (self) m_loading = false;
}

Task<> MapDetail::LoadTiles(Quadro from) {
    const Ref<MapDetail> self = this;
    for (int column = 0; column < Across; ++column) {
        std::vector<std::pair<Quadro, Task<Tile>>> painted;
        for (int row = 0; row < Across; ++row) {
            const Quadro tile{LerpQuadroX(from.first + column), LerpQuadroY(from.second + row)};
            if (m_assetCache.contains(tile)) continue;
            const LandPicture land{.west = double(tile.first) * kTile, .south = double(tile.second) * kTile, .wide = kTile};
            painted.emplace_back(tile, InBackground([land] { return Tile(std::make_shared<std::vector<uint32_t>>(land.Paint(ColorOf))); }));
        }
        for (auto& [tile, task] : painted) {
            const Tile done = co_await task;
            if (!self) co_return;
            m_assetCache[tile] = done;
        }
        if (!IsNear() || from != Wanted()) co_return;  // what is painted stays for the next time
    }
}

// Those that lie farthest away go first.
void MapDetail::TrimCache(Quadro around) {
    auto away = [&](const auto& tile) {
        const int aside = std::abs(tile.first.first - around.first);
        return std::min(aside, WorldMap::Columns - aside) + std::abs(tile.first.second - around.second);
    };
    while (int(m_assetCache.size()) > Kept) m_assetCache.erase(std::ranges::max_element(m_assetCache, {}, away));
}

// ---- On the surface ---------------------------------------------------------------------------------------------------------------------

void MapDetail::OnUpdate() {
    const auto surface = m_mapMove && m_mapMove->Map1 ? m_mapMove->Map1->Get<MeshRenderer>() : nullptr;
    if (!surface || surface->materials.empty()) return;
    if (m_material != surface->materials[0]) Show(surface->materials[0]);
    if (!m_world || !m_material) return;

    constexpr float seconds = 0.6f;
    m_shown = IsNear() ? std::min(m_shown + Time::unscaledDt / seconds, 1.0f) : 0;
    m_material->Define(kNear, m_shown > 0);
    m_material->SetFloat("_DetailShown", m_shown * glm::smoothstep(Near, 0.75f * Near, m_mapMove->refCamera->orthographicSize));
}

// Maps share their material with other maps: who shows it no more takes it back.
void MapDetail::Show(const std::shared_ptr<Material>& material) {
    if (m_material && m_material != material) {
        m_material->Define(kNear, false);
        m_material->textures.erase("_Detail");
    }
    m_material = material;
    if (!material || !m_world) return;
    constexpr float wide = 1.0f / WorldMap::Columns, high = 1.0f / WorldMap::Rows;
    material->SetTexture("_Detail", m_world);
    material->vectors["_DetailPart"] = {float(m_textured_Quadro.first) * wide, float(m_textured_Quadro.second) * high, Across * wide, Across * high};
}

}  // namespace game
