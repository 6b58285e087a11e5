#pragma once
#include "engine/core/math.h"
#include "world/terrain/mosaic.h"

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
    enum class Tell : uint8_t { All, Distances };                        // without levels it takes half the time
    std::vector<Water> Around(const std::vector<Place>& places, int wide, float step = 0, Tell tell = Tell::All) const;
    bool Known() const { return m_known; }             // false: the file is missing, and all is sea

private:
    static constexpr int Columns = 1440, Rows = 720;   // of cells, a quarter of a degree each
    static constexpr int16_t AsLand = -9999;           // instead of a level
    // of a line, degrees. Half a river's width; a shore has none
    struct Piece { float ax, ay, bx, by; int16_t level; uint16_t wide; };
    static constexpr int16_t Dry = -9998;              // instead of a level
    struct Survey;                                     // one call of Around
    static float Level(int16_t level) { return level == AsLand ? 0 : float(level); }

    // As it is kept, in steps of 1/2000 degree: there are more than a million.
    struct Line {
        static constexpr int Longest = 2047;
        int64_t x : 20, y : 19, east : 12, north : 12, river : 1;
    };

    bool Read(const char* name, bool river);
    void Keep(glm::ivec2 from, glm::ivec2 to, int16_t level, bool river);
    Piece PieceAt(uint32_t i) const;
    void Sort();

    std::vector<Line> m_lines;
    std::vector<int16_t> m_levels;                     // of each line
    std::vector<Piece> m_long;                         // a line that leads nowhere has its place here as x
    std::vector<uint32_t> m_inCells;                   // pieces by cell
    std::vector<uint32_t> m_first;                     // of the pieces in each cell
    Mosaic<int16_t> m_corners;                         // what lies in the south-western one of each cell: water, by its level, or Dry
    bool m_known = false;
};

}  // namespace game
