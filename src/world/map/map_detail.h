#pragma once
#include "world/map/map_move.h"

#include <map>

namespace game {

// What the world's map shows from near: mountains, rivers and sharp shores. They come as one picture of four by four tiles around the middle
// of the view, each a quadrant of WorldMap; the surface's shader lays it over what is known of the whole world. Tiles are painted beside the
// game, and kept: who moves on by one needs four new ones.
class MapDetail : public Component, public MapListener {
public:
    static constexpr float Near = 26;                  // the camera's size below which it is there
    static constexpr int Across = 4, Kept = 32;        // tiles

    static int LerpQuadroX(int column);                // 0 to 63: on the other side of the world it goes on
    static int LerpQuadroY(int row);                   // 0 to 41
    void MapChanged() override;
    bool IsLoading() const { return m_loading; }
    const std::shared_ptr<Texture>& Shown() const { return m_world; }

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { Show(nullptr); }

private:
    using Tile = std::shared_ptr<const std::vector<uint32_t>>;
    using Quadro = std::pair<int, int>;                // column and row
    bool IsNear() const;
    Quadro Wanted() const;                             // the south-western tile
    Task<> LoadDetail();
    Task<> LoadTiles(Quadro from);
    void TrimCache(Quadro around);
    void Show(const std::shared_ptr<Material>& material);

    Ref<MapMove> m_mapMove;
    FIELDS(m_mapMove)

    std::shared_ptr<Texture> m_world;                  // of all tiles
    Quadro m_textured_Quadro{-100, -100};              // the south-western one that it holds
    std::map<Quadro, Tile> m_assetCache;
    bool m_loading = false;
    float m_shown = 0;                                 // it appears softly: 0 to 1
    std::shared_ptr<Material> m_material;              // that shows it
};

}  // namespace game
