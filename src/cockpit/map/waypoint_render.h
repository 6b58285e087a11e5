#pragma once
#include "world/scenery/mesh_builders.h"

namespace game {

// The signs of the air's ways, thousands of them in one mesh.
class RW_WaypointRender : public RQuadsRender {
public:
    // By RW_Waypoint::IconId. One that has no sign adds nothing.
    void AddWayPoint(int iconId, Vec3 position, float sizex, float sizey);
};

}  // namespace game
