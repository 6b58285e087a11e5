#include "world/map/map_move.h"

namespace game {

COMPONENT(MapMove)

constexpr float RowsPerMercator = 10.185916f;          // 64 rows around the world
static float Mercator(float latitude) {
    float r = latitude * 0.017453292f;
    return std::log((1 + std::sin(r)) / std::cos(r));
}

float MapMove::GetQuadroYFromLatitude(float latitude) { return Mercator(latitude) * RowsPerMercator + 21; }

float MapMove::GetMapXFromLongitude(float longitude) const {
    if (IsWorld) return (longitude + 180) / 360 * WorldAspect * scaleFactor + scaleFactor * WorldAspect * -0.5f;
    return scaleFactor * ((GetQuadroXFromLongitude(longitude) - float(QuadroX)) * 0.5f) - scaleFactor * 0.5f;
}
float MapMove::GetMapYFromLatitude(float latitude) const {
    if (IsWorld) return scaleFactor * (Mercator(latitude) * (WorldAspect * 0.15915494f));
    return scaleFactor * ((GetQuadroYFromLatitude(latitude) - float(QuadroY)) * 0.5f) - scaleFactor * 0.5f;
}
Vec2 MapMove::PolarPosition(float latitude, float longitude) const {
    float far = (PolarCenterLatitude - latitude) * 0.0625f * 500, turn = longitude * 0.017453292f;
    return {std::sin(turn) * far, -std::cos(turn) * far};
}

Vec2 MapMove::MapPosition(float latitude, float longitude) const {
    return Polar ? PolarPosition(latitude, longitude) : Vec2(GetMapXFromLongitude(longitude), GetMapYFromLatitude(latitude));
}

float MapMove::LongitudeFromMapX(float x) const {
    if (IsWorld) return MapUtils::ReformAngle(x / scaleFactor / WorldAspect * 360 - 180);
    return MapUtils::ReformAngle((2 * x / scaleFactor + float(QuadroX)) * 0.015625f * 360 - 180);
}
float MapMove::LatitudeFromMapY(float y) const {
    double mercator = IsWorld ? (y / scaleFactor - 0.5f) / (WorldAspect / 6.2831854820251465)
                              : (2 * y / scaleFactor + float(QuadroY) - 21) / 10.185916074432363;
    return std::asin(float(std::tanh(mercator))) * 180 / 3.1415927f;
}

void MapMove::UpdateBounds() {
    if (!refCamera) return;
    const Vec3 eye = refCamera->node->Position();
    const float half = refCamera->orthographicSize, wide = float(Screen::width) / float(Screen::height) * half;
    const float left = AspectRatio() * 0.5f * scaleFactor + eye.x, bottom = scaleFactor * 0.5f + eye.y;
    CurrentCenter = {LongitudeFromMapX(left), LatitudeFromMapY(bottom)};
    CurrentBoundP1 = {LongitudeFromMapX(left - wide), LatitudeFromMapY(bottom - half)};
    CurrentBoundP2 = {LongitudeFromMapX(left + wide), LatitudeFromMapY(bottom + half)};
    MapHeightExtension = MapUtils::Distance(CurrentBoundP1.y, CurrentBoundP1.x, CurrentBoundP2.y, CurrentBoundP1.x);
    if (IsWorld) {
        QuadroX = ToInt(std::floor(GetQuadroXFromLongitude(CurrentCenter.x - 0.01f)));
        QuadroY = ToInt(std::floor(GetQuadroYFromLatitude(CurrentCenter.y - 0.01f)));
        Quadro4X = QuadroX - (GetQuadroXFromLongitude(CurrentCenter.x) - float(QuadroX) < 0.5f);
        Quadro4Y = QuadroY - (GetQuadroYFromLatitude(CurrentCenter.y) - float(QuadroY) < 0.5f);
    }
    MapListener::Send(*node, &MapListener::Map_Updated);                 // whoever hears of the change asks what is in view now
    MapListener::Broadcast(*node, &MapListener::MapChanged);
}

}  // namespace game
