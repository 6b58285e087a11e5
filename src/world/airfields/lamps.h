#pragma once
#include "world/airfields/plan.h"

namespace game {

// What shines at an airport. The lamps along the runways' edges are not among them: who shows the airport adds those.
struct AirfieldLamps {
    static std::shared_ptr<Mesh> Make(const AirfieldPlan& plan, float towerHeight);
    static std::vector<Vec2> Masts(const AirfieldPlan& plan);            // of floodlights

    struct Pool { std::shared_ptr<Texture> picture; Vec2 middle; float width; };
    static Pool Light(const AirfieldPlan& plan);                         // of masts, terminal and streets on the ground, from above

    static Vec2 Tower(const AirfieldPlan& plan) { return plan.front + plan.along * (plan.half + 125) + plan.out * 30.0f; }
};

// Beside each holding line the runway it leads to, white on red, and where one is, yellow on black.
std::shared_ptr<Mesh> AirfieldSigns(const AirfieldPlan& plan);

}  // namespace game
