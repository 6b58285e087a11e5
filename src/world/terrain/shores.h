#pragma once
#include "engine/core/math.h"

#include <vector>

namespace game {

using namespace engine;

// Where land meets water: the coasts, lakes and rivers of the whole world, as lines. Any thread may ask.
class Shores {
public:
    static constexpr float Reach = 5500;               // metres: what lies farther away does not matter

    struct Place { double longitude, latitude; };      // degrees; a longitude may go on beyond 180
    struct Water {
        float away = Reach;                            // metres from the nearest shore, below 0 on water
        float river = Reach;                           // from the nearest river's edge, below 0 on it
        float level = 0;                               // of the water near here, metres above the sea
        float flows = 0;                               // 1: it is a wide river, and as high as the land
    };

    Shores();                                          // reads them: 0.1 s
    // For places in rows of so many. Neighbours share the work: thousands of them are quick. With a step, the metres between two places, no
    // river is too narrow to be seen in them.
    std::vector<Water> Around(const std::vector<Place>& places, int wide, float step = 0) const;
    bool Known() const { return m_known; }             // false: the file is missing, and all is sea

private:
    static constexpr int Columns = 1440, Rows = 720;   // of cells, a quarter of a degree each
    static constexpr int16_t AsLand = -9999;           // instead of a level
    // of a line, degrees. Half a river's width; a shore has none
    struct Piece { float ax, ay, bx, by; int16_t level; uint16_t wide; };
    struct Cell { uint32_t first = 0; bool land = false; int16_t level = 0; };       // its pieces; what lies in its south-western corner
    struct Survey;                                     // one call of Around
    static float Level(int16_t level) { return level == AsLand ? 0 : float(level); }

    bool Read(const char* name, bool river);
    void Sort();

    std::vector<Piece> m_pieces;
    std::vector<uint32_t> m_inCells;                   // pieces by cell
    std::vector<Cell> m_cells;
    bool m_known = false;
};

}  // namespace game
