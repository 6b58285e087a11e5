#pragma once
#include "world/airfields/plan.h"

namespace game {

// Something of an airport that is not drawn from everywhere.
struct AirfieldPiece {
    const char *name, *material;
    std::shared_ptr<Mesh> mesh;
    float reach = 0;                                   // metres from which it is seen; 0: from everywhere
    Vec2 faces{0};                                     // the way all of it looks; 0: every way
    bool onlyAtNight = false;
};

// What shines at an airport. The lamps along the runways' edges are not among them: who shows the airport adds those.
struct AirfieldLamps {
    static std::vector<AirfieldPiece> Make(const AirfieldPlan& plan);

    struct Pool { std::shared_ptr<Texture> picture; Vec2 middle; float width; };
    static Pool Light(const AirfieldPlan& plan);                         // of masts, terminal and streets on the ground, from above
};

// Beside each holding line the runway it leads to, white on red, and where one is, yellow on black.
Model AirfieldSigns(const AirfieldPlan& plan);

}  // namespace game
