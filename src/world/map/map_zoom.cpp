#include "world/map/map_zoom.h"

#include "foundation/maths/easing.h"
#include "world/map/map_manager.h"

namespace game {

COMPONENT(MapZoom)

void MapZoom::Zoom(float Latitude, float Longitude, float ZoomTarget) {
    if (!mapMove) return;
    m_coordinate = {mapMove->MapPosition(Latitude, Longitude) - Vec2(0, Raised * ZoomTarget), -10};
    // The shorter way, over the edge of the world if need be: it comes back by itself.
    if (const float around = MapMove::WorldAspect * mapMove->scaleFactor; mapMove->IsWorld)
        m_coordinate.x -= around * std::round((m_coordinate.x - Eye().node->Position().x) / around);
    Start(ZoomTarget);
}
void MapZoom::Zoom(float Latitude, float Longitude) { if (mapMove) Zoom(Latitude, Longitude, Eye().orthographicSize); }
void MapZoom::Zoom(float ZoomTarget) {
    if (!mapMove) return;
    m_reset = false;
    m_coordinate = Eye().node->Position();
    Start(ZoomTarget);
}
void MapZoom::ZoomAndReset(float Latitude, float Longitude) {
    m_reset = true;
    Zoom(Latitude, Longitude);
}

void MapZoom::Start(float size) {
    m_zoomTarget = std::clamp(size, std::min(mapMove->MinCameraSize_runtime, mapMove->MaxCameraSize), mapMove->MaxCameraSize);
    mapMove->SetEnabled(false);                        // no finger interferes
    MapListener::Send(*node, &MapListener::Map_StartMove);
    m_timeLeft = Seconds;
    SetEnabled(true);
}

void MapZoom::OnUpdate() {
    if (m_timeLeft <= 0) return SetEnabled(false);     // switched on by its template
    m_timeLeft -= Time::unscaledDt;
    if (m_timeLeft <= 0) return End();
    const float part = Easing::EaseIn(Clamp01(1 - m_timeLeft / Seconds), EasingType::Quartic), half = Eye().orthographicSize;
    const Vec3 eye = Eye().node->Position(), now = eye + part * (m_coordinate - eye);
    Eye().node->SetPosition(now);
    Eye().orthographicSize = half + part * (m_zoomTarget - half);
    MapListener::Broadcast(*node, &MapListener::MapMovingOrZooming, Vec3(Vec2(now - eye), 250 / half));
    const float before = now.x;
    mapMove->SetOffset(Vec2(0));
    m_coordinate.x += Eye().node->Position().x - before;                 // it went around the world
}

void MapZoom::End() {
    Eye().orthographicSize = m_zoomTarget;
    Eye().node->SetPosition(m_coordinate);
    SetEnabled(false);
    mapMove->SetOffset(Vec2(0));
    mapMove->SetEnabled(true);                         // broadcasts MapZoomingEnd
    MapListener::Send(*node, &MapListener::Map_EndMove);
    if (std::exchange(m_reset, false) && MapManager::ActiveMapManager) MapManager::ActiveMapManager->FirstMoved = false;
    ZoomAnimationEnd();
}

void MapZoom::ZoomImmediate(float ZoomTarget) {
    if (!mapMove) return;
    mapMove->SetCameraSize(ZoomTarget);
    mapMove->UpdateBounds();
}
void MapZoom::ZoomImmediate(float Latitude, float Longitude, float ZoomTarget) {
    if (!mapMove) return;
    mapMove->SetCameraSize(ZoomTarget);
    Eye().node->SetPosition({mapMove->MapPosition(Latitude, Longitude) - Vec2(0, Raised * Eye().orthographicSize), -10});
    mapMove->SetOffset(Vec2(0));
}
void MapZoom::ZoomImmediate(float Latitude, float Longitude) { if (mapMove) ZoomImmediate(Latitude, Longitude, Eye().orthographicSize); }

}  // namespace game
