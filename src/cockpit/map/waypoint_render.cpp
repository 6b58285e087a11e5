#include "cockpit/map/waypoint_render.h"

namespace game {

COMPONENT(RW_WaypointRender, RQuadsRender)

// Places in content/Cockpit/Waypoints.svg, from its lower left corner.
struct WaypointSign { Vec2 start, end; float size; };
static constexpr WaypointSign signs[] = {{{0.75f, 0.125f}, {0.875f, 0.25f}, 1}, {{0.875f, 0}, {1, 0.125f}, 1.5f},
    {{0.875f, 0.125f}, {1, 0.25f}, 0.75f}, {{0, 0}, {0.5f, 0.5f}, 4}, {{0, 0.5f}, {0.5f, 1}, 4}, {{0.75f, 0.25f}, {1, 0.5f}, 2},
    {{0.5f, 0.25f}, {0.75f, 0.5f}, 2}};

void RW_WaypointRender::AddWayPoint(int iconId, Vec3 position, float sizex, float sizey) {
    if (iconId < 1 || iconId > int(std::size(signs))) return;
    const WaypointSign& sign = signs[iconId - 1];
    AddQuad(position, {-sizex * sign.size, 0, 0}, {0, sizey * sign.size, 0}, false, sign.start, sign.end);
}

}  // namespace game
