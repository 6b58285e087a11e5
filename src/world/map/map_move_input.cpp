#include "app/master.h"
#include "engine/ui_kit.h"
#include "world/map/map_move.h"

namespace game {

static Vec2 PartOfScreen(Vec2 pixels) { return pixels / Vec2(Screen::width, Screen::height); }
static float Aspect() { return float(Screen::width) / float(Screen::height); }

void MapMove::OnCreate() {
    InitializeCameraSize();
    if (IsWorld) MaxCameraSize = std::min(scaleFactor * 0.5f, scaleFactor * WorldAspect / Aspect() * 0.49f);
    MinCameraSize_runtime = MinCameraSize;
}
void MapMove::InitializeCameraSize() {
    if (Map1) Map1->SetLocalScale({SurfaceScale(), 1});
    MaxCameraSize = IsWorld ? scaleFactor / 3 : scaleFactor / 3 / Aspect();
    MinCameraSize_runtime = MinCameraSize;
}
void MapMove::OnEnable() {
    m_mousedown = Held::Nothing;
    m_dragging = false;
    UpdateBounds();
    MapListener::Broadcast(*node, &MapListener::MapZoomingEnd);
}

void MapMove::SetCameraSize(float size) {
    refCamera->orthographicSize = std::clamp(size, std::min(MinCameraSize_runtime, MaxCameraSize), MaxCameraSize);
}

bool MapMove::checkMap(Vec2, int finger) const { return !EventSystem::PointerOverUI(finger) || InputStartedOnAirport; }

bool MapMove::IsOverMap(Vec2 pixels) const {
    const auto touched = EventSystem::Raycast(pixels);
    return touched.empty() || touched[0]->GetAbove<MapMove>().Get() == this;
}

void MapMove::OnUpdate() {
    if (!refCamera) return;
    if (Master::InputKeyboard && Input::Touches().empty()) ReadMouse();  // a screen may take both
    else ReadTouches();
    if (m_dragging) MapListener::Send(*node, &MapListener::Map_StartMove);
    else Glide();
    if (m_deltaPos == Vec2(0)) return;
    const float size = refCamera->orthographicSize;
    SetOffset(Vec2(m_deltaPos.x * Aspect(), m_deltaPos.y) * 2.f * size / SurfaceScale());
}

// What was let go goes on for a while, and loses speed.
void MapMove::Glide() {
    if (glm::length(m_deltaPos) > DRAG_TRESHOLD) {
        m_deltaPos *= 1 - Clamp01(Time::unscaledDt);
        return;
    }
    const bool moved = glm::dot(m_deltaPos, m_deltaPos) >= 1e-10f;
    m_deltaPos = Vec2(0);
    if (moved) MapListener::Send(*node, &MapListener::Map_EndMove);
}

void MapMove::SetOffset(Vec2 offset) {
    if (!refCamera) return;
    const Vec3 before = refCamera->node->Position();
    const float size = refCamera->orthographicSize, room = std::max(scaleFactor / 2 - size, 0.f), around = WorldAspect * scaleFactor;
    Vec2 eye = Vec2(before) - offset * SurfaceScale();
    if (IsWorld) {
        if (eye.x < -around / 2) eye.x += around;
        else if (eye.x > around / 2) eye.x -= around;
    } else {
        const float side = std::max(SurfaceScale().x / 2 - Aspect() * size, 0.f);
        eye.x = std::clamp(eye.x, -side, side);
    }
    eye.y = std::clamp(eye.y, -room, room);
    refCamera->node->SetPosition({eye, -10});
    MapListener::Broadcast(*node, &MapListener::MapMovingOrZooming, Vec3(eye - Vec2(before), 250 / size));
    UpdateBounds();
}

// What lies below the fingers stays there.
void MapMove::ZoomTo(float size, Vec2 around) {
    const float before = refCamera->orthographicSize;
    SetCameraSize(size);
    m_deltaPos += around * (refCamera->orthographicSize - before) / refCamera->orthographicSize;
    UpdateBounds();
}
void MapMove::EndZoom() {
    m_dragging = false;
    m_deltaPos = Vec2(0);
    MapListener::Broadcast(*node, &MapListener::MapZoomingEnd);
    MapListener::Send(*node, &MapListener::Map_EndMove);
}

void MapMove::ReadMouse() {
    const Vec2 pixels = Input::Mouse(), now = PartOfScreen(pixels);
    const bool left = Input::MouseButton(0), right = Input::MouseButton(1);
    if (m_mousedown == Held::Nothing) {
        if (const float lines = Input::Wheel(); lines != 0 && IsOverMap(pixels)) {
            m_deltaPos = Vec2(0);
            ZoomTo(refCamera->orthographicSize * std::pow(0.85f, lines), now - 0.5f);
            SetOffset(Vec2(m_deltaPos.x * Aspect(), m_deltaPos.y) * 2.f * refCamera->orthographicSize / SurfaceScale());
            EndZoom();
        }
        if (!std::exchange(m_wasUp, !left && !right) || m_wasUp || !checkMap(pixels, 0)) return;        // or it came down on something else
        m_lastPos = now;
        if (left) {
            m_mousedown = Held::Left;
            m_totalDragDifference = 0;
            MapListener::Send(*node, &MapListener::MapTouchDown, pixels);
        } else {
            m_mousedown = Held::Right;
            m_touchCenter = now - 0.5f;
            m_dragging = true;
        }
        return;
    }
    if (m_mousedown == Held::Left && !left) {
        m_mousedown = Held::Nothing;
        m_wasUp = true;
        m_totalDragDifference = 0;
        MapListener::Send(*node, &MapListener::MapTouchUp, pixels);
        InputStartedOnAirport = false;
        m_dragging = false;                                              // a fast one glides on
    } else if (m_mousedown == Held::Right && !right) {
        m_mousedown = Held::Nothing;
        EndZoom();
    } else if (m_mousedown == Held::Right) {
        m_deltaPos = Vec2(0);
        ZoomTo(refCamera->orthographicSize + scaleFactor * (m_lastPos.x - now.x), m_touchCenter);
    } else {
        MapListener::Send(*node, &MapListener::MapTouchMove, pixels);
        if (!Frozen) {
            m_dragging = m_totalDragDifference > DRAG_TRESHOLD;
            m_deltaPos = now - m_lastPos;
            m_totalDragDifference += glm::length(m_deltaPos);
        }
    }
    m_lastPos = now;
}

void MapMove::ReadTouches() {
    const auto& fingers = Input::Touches();
    if (fingers.size() == 2) return Pinch(fingers);
    if (fingers.size() != 1) {
        m_totalDragDifference = 0;
        m_dragging = m_beganOccur = m_beganTwoOccur = false;
        return;
    }
    m_beganTwoOccur = false;
    const Input::Touch& finger = fingers[0];
    const Vec2 now = PartOfScreen(finger.position);
    const bool onMap = checkMap(finger.position, finger.finger);
    switch (finger.phase) {
    case Input::Phase::Began:
        m_totalDragDifference = 0;
        m_deltaPos = Vec2(0);
        m_lastPos = now;
        if (onMap) m_beganOccur = true, MapListener::Send(*node, &MapListener::MapTouchDown, finger.position);
        break;
    case Input::Phase::Moved:
        if (!m_beganOccur) break;
        if (onMap) MapListener::Send(*node, &MapListener::MapTouchMove, finger.position);
        if (Frozen) break;
        m_dragging = m_totalDragDifference > DRAG_TRESHOLD;
        m_deltaPos = now - m_lastPos;
        m_lastPos = now;
        m_totalDragDifference += glm::length(m_deltaPos);
        break;
    case Input::Phase::Stationary:
        m_deltaPos = Vec2(0);                                            // the map rests with the finger
        break;
    default:
        if (std::exchange(m_beganOccur, false) && m_totalDragDifference < 0.03f && onMap)
            MapListener::Send(*node, &MapListener::MapTouchUp, finger.position);
        m_dragging = false;
        InputStartedOnAirport = false;
    }
}

void MapMove::Pinch(const std::vector<Input::Touch>& fingers) {
    m_totalDragDifference = 1;                                           // no tap any more
    const Vec2 a = PartOfScreen(fingers[0].position), b = PartOfScreen(fingers[1].position);
    const float apart = std::max(glm::distance(a, b), 1e-3f);
    auto any = [&](auto... phases) { return std::ranges::any_of(fingers, [&](auto& f) { return ((f.phase == phases) || ...); }); };
    if (any(Input::Phase::Ended, Input::Phase::Canceled)) {
        if (!m_beganTwoOccur) return;
        m_totalDragDifference = 0;
        m_beganOccur = m_beganTwoOccur = false;
        EndZoom();
    } else if (any(Input::Phase::Began)) {
        m_beganTwoOccur = IsOverMap(fingers[0].position) && IsOverMap(fingers[1].position);
        m_lastDistance = apart;
        m_deltaPos = Vec2(0);
    } else if (m_beganTwoOccur) {
        m_dragging = true;
        m_deltaPos = PartOfScreen(fingers[0].delta + fingers[1].delta) / 2.f;
        ZoomTo(refCamera->orthographicSize / (apart / m_lastDistance), (a + b) / 2.f - 0.5f);
        m_lastDistance = apart;
    }
}

}  // namespace game
