#include "features/world_map/player_routes.h"

#include "career/player_data.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(UIRoutesRenderer, MapFollowingLayer)
COMPONENT(UISelectedRoutesRenderer, MapRouteLayer)

void UIRoutesRenderer::Draw(Paint& paint) {
    auto player = PlayerData::Current();
    if (!player) return;
    for (auto& route : player->userUniqueAirRoutes) {
        auto points = route.RoutePath();
        DrawRoute(paint, points);
    }
}
void UISelectedRoutesRenderer::Draw(Paint& paint) {
    for (auto& route : RW_Main::SelectedAirRoutes) {
        auto points = route->RoutePath();
        DrawRoute(paint, points);
    }
}

}  // namespace game
