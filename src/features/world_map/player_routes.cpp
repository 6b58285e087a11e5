#include "features/world_map/player_routes.h"

#include "career/player_standing.h"
#include "engine/ui/look.h"
#include "world/rw_main.h"

#include <set>

namespace game {

COMPONENT(UIRoutesRenderer, MapFollowingLayer)
COMPONENT(UISelectedRoutesRenderer, MapRouteLayer)

void UIRoutesRenderer::Draw(Paint& paint) {
    auto player = PlayerStanding::Current();
    if (!player) return;
    std::set<std::pair<float, float>> ends;            // longitude, latitude
    std::vector<MapManager::Way> routes;
    for (auto& route : player->userUniqueAirRoutes) {
        auto points = route.RoutePath();
        if (points.size() < 2) continue;
        const auto &from = points.front(), &to = points.back();
        for (auto& end : {from, to}) ends.emplace(end.Longitude, end.Latitude);
        routes.emplace_back(Vec2(from.Longitude, from.Latitude), Vec2(to.Longitude, to.Latitude));
        DrawRoute(paint, points);
    }

    constexpr float half = 5;                          // units
    for (auto& [longitude, latitude] : ends) {
        for (float copy : {0.f, -360.f, 360.f}) {
            const Vec2 at(mapManager->CalculatePinPosition(latitude, longitude + copy));
            paint.Box({at - half, at + half}, Look::Box("map.dot"));
        }
    }
    mapManager->SetRoutes(std::move(routes));
}
void UISelectedRoutesRenderer::Draw(Paint& paint) {
    for (auto& route : RW_Main::SelectedAirRoutes) {
        auto points = route->RoutePath();
        DrawRoute(paint, points);
    }
}

}  // namespace game
