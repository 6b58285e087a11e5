#pragma once
#include "engine/engine.h"

namespace game {

// What is known of the whole world: heights at every fifth minute, coasts, colours and where people live. Between them it finds mountains,
// hills and valleys of its own, the same ones each time. Any thread may ask.
class Earth {
public:
    struct Spot {
        float height = 0;                              // metres above the sea, of water its surface
        float water = 0;                               // 0.5 on the shore, and so much more or less for each kilometre from it; 0 to 1
        float people = 0;                              // how densely they live: 0 to 1
        Color tint;                                    // of the land from afar, as on the screen
    };
    static const Earth& Get();                         // read when first asked for: 0.1 s
    static constexpr float River = 350;                // half its width, metres: as wide as land can show that is known every 470 m
    Spot At(double x, double y, float river = River) const;              // pixels of WorldMap; wider rivers for coarser land, 0 for none

private:
    Earth();
    struct Piece { float ax, ay, bx, by; int16_t level; bool seen; };    // of a shore, degrees; not seen: an edge of the map
    struct Cell { uint32_t first = 0; bool land = false; int16_t level = 0; };           // its pieces; what lies in its south-western corner
    struct Shore { float away = 0, level = 0; };                         // metres, above 0 on land; the water's height
    static constexpr int Columns = 1440, Rows = 720;                     // of cells, a quarter of a degree each

    void ReadHeights();
    void ReadCoasts();
    void ReadRivers();
    Shore FindShore(float latitude, float longitude) const;
    float FindRiver(float latitude, float longitude, double x, double y) const;          // metres to its middle; a lot when none is near
    float Relief(float latitude, float longitude, float& rough) const;

    std::vector<int16_t> m_heights;                    // 2161 rows of 4320
    std::vector<Piece> m_pieces;
    std::vector<uint32_t> m_inCells;                   // pieces by cell
    std::vector<Cell> m_cells;
    std::vector<std::vector<Vec4>> m_rivers;           // by cell: pieces of them, from longitude and latitude to those
    std::vector<uint8_t> m_people;                     // 4096 x 2048, from the south
    std::vector<uint32_t> m_colors;                    // 2048 x 1024
};

}  // namespace game
