#include "world/map/map_manager.h"

namespace game {

COMPONENT(MapManager)

void MapManager::Map_Updated() {
    if (!mapMove) return;
    CurrentCenter = mapMove->CurrentCenter;
    CurrentBoundP1 = mapMove->CurrentBoundP1;
    CurrentBoundP2 = mapMove->CurrentBoundP2;
    MapHeightExtension = mapMove->MapHeightExtension;
}

float MapManager::ActualZoom() const { return mapMove && mapMove->MapCamera ? mapMove->MapCamera->orthographicSize : 0; }

Vec3 MapManager::ToCanvas(Vec2 place) const {
    const Vec3 pixel = mapMove->MapCamera->WorldToScreen({place, 0});
    const float unit = CanvasHeight / float(Screen::height);
    return {(pixel.x - 0.5f * float(Screen::width)) * unit, pixel.y * unit - CanvasHeight / 2, 0};
}

Vec3 MapManager::CalculatePinPosition(float Latitude, float Longitude) const {
    if (!mapMove || !mapMove->MapCamera) return Vec3(0);
    if (mapMove->Polar) return ToCanvas(mapMove->PolarPosition(Latitude, Longitude));
    return ToCanvas({mapMove->GetMapXFromLongitude(Longitude), mapMove->GetMapYFromLatitude(Latitude)});
}

Vec3 MapManager::CalculatePinPosition360(float Latitude, float Longitude) const {
    if (!mapMove || !mapMove->MapCamera) return Vec3(0);
    Vec2 place{mapMove->GetMapXFromLongitude(Longitude), mapMove->GetMapYFromLatitude(Latitude)};
    if (mapMove->Polar) place = mapMove->PolarPosition(Latitude, Longitude);
    const float around = mapMove->AspectRatio() * mapMove->scaleFactor, eye = mapMove->MapCamera->node->Position().x;
    if (Longitude < CurrentBoundP1.x && eye > 0) place.x += around;
    else if (Longitude > CurrentBoundP2.x && eye < 0) place.x -= around;
    return ToCanvas(place);
}

Vec2 MapManager::CalculateCoordinates(Vec2 Position) const {
    if (!mapMove || !mapMove->MapCamera) return Vec2(0);
    const Vec2 pixels{Screen::width, Screen::height};
    const Vec3 place = mapMove->MapCamera->ViewportToWorld({Position / pixels, 0});
    return {mapMove->LongitudeFromMapX(place.x + mapMove->AspectRatio() * 0.5f * mapMove->scaleFactor),
            mapMove->LatitudeFromMapY(place.y + mapMove->scaleFactor * 0.5f)};
}

bool MapManager::IsInMap(float Latitude, float Longitude) const {
    if (mapMove && mapMove->Polar && std::abs(mapMove->PolarCenterLatitude - Latitude) < 16) return true;
    const Vec2 southWest = CurrentBoundP1, northEast = CurrentBoundP2;
    if (Latitude < southWest.y || Latitude >= northEast.y) return false;
    if (northEast.x > southWest.x) return Longitude >= southWest.x && Longitude < northEast.x;
    return (Longitude >= southWest.x && Longitude < 180) || (Longitude >= -180 && Longitude < northEast.x);
}

float MapManager::ClampLongitude(float longitude) {
    const float far = std::abs(longitude);
    return far > 180 ? (longitude >= 0 ? far - 360 : 360 - far) : longitude;
}

}  // namespace game
