#pragma once
#include "world/terrain/ground_set.h"

namespace game {

struct AirfieldStyle;

// The ground near the airplane as it stands now, for any thread. Places are x and z of the scene.
struct LandView {
    static constexpr float Size = 30000;               // metres, of a square

    struct Square {
        std::shared_ptr<const Terrain::Shape> shape;
        std::shared_ptr<const GroundSet> set;
        Vec2 from;
        const AirfieldStyle* style = nullptr;          // how people build there
        float warm = 0;                                // 1: in the tropics, where woods have no meadows
    };
    std::vector<Square> squares;
    LandPattern pattern;

    const Square* Find(Vec2 at) const;                 // null outside
    float Height(Vec2 at) const;                       // metres above the sea
    float Town(Vec2 at) const;                         // how densely people live there: 0 to 1
    Color Picture(Vec2 at, float& forest) const;       // what the ground looks like there, as the shader paints it
    // The houses that it shows there, in the scene, from a corner on. No more than 1,700 m.
    std::vector<GroundSet::House> Houses(Vec2 corner, float wide) const;

private:
    struct Look {
        const Square* square = nullptr;
        int layer = -1;                                // which picture; -1: none
        int copy = 0;                                  // of nine, which lie beside each other
        float forest = 0;
    };
    Look Seen(Vec2 at) const;
};

}  // namespace game
