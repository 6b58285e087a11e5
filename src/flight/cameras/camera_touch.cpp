#include "flight/cameras/camera_touch.h"

#include "flight/base_level.h"
#include "flight/cameras/level_views.h"
#include "flight/controls/input_manager.h"
#include "flight/flown.h"

namespace game {

COMPONENT(CameraTouch)
COMPONENT(CameraCockpitTouch)

static constexpr float kDrag = 0.05f;                  // parts of the screen: less is a tap
static Vec2 PartOfScreen(Vec2 pixels) { return glm::clamp(pixels / Vec2(Screen::width, Screen::height), -1.f, 1.f); }

void TouchLook::Reset() {
    TargetZoom = TargetZoomDelta = initialDistance = 0;
    TargetPan = TargetPanDelta = Vec2(0);
    dragging = false;
    mousedown = fingerId1 = fingerId2 = -1;
}
Vec2 TouchLook::KeyAxes() { return {Actions::Axis("ViewHorizontal"), Actions::Axis("ViewVertical")}; }

void TouchLook::Ease(Vec2 pan, float zoom) {
    auto& input = *InputManager::ActiveInputManager;
    const float t = Clamp01(5 * Time::dt);
    input.SetPanAngle(Lerp(input.PanAngle(), pan, t));
    input.SetZoom(Lerp(input.zoom, zoom, t));
}

void TouchLook::Read(float gain, Vec2 keys) {
    if (!InteractionEnabled) return;
    if (!Master::InputKeyboard) return ReadTouches(gain);
    TargetPan = glm::clamp(TargetPan + keys * Time::dt, -1.f, 1.f);
    ReadMouse(gain);
}
// After a tap it looks ahead.
void TouchLook::EndPan() {
    if (dragging) TargetPan = glm::clamp(TargetPan + TargetPanDelta, -1.f, 1.f);
    else TargetPan = Vec2(0), TargetZoom = 0;
    TargetPanDelta = Vec2(0);
}

void TouchLook::ReadMouse(float gain) {
    const Vec2 at = Input::Mouse();
    if (mousedown < 0) {
        const int button = Input::MouseButton(0) ? 0 : Input::MouseButton(1) ? 1 : -1;
        if (button >= 0 && !m_held && MayBeginAt(at)) mousedown = button, firstTouchPosition = PartOfScreen(at);
        m_held = button >= 0;
        return;
    }
    if (!Input::MouseButton(mousedown)) {
        EndPan();
        TargetZoom = glm::clamp(TargetZoom + TargetZoomDelta, -1.f, 1.f), TargetZoomDelta = 0;
        dragging = false, mousedown = -1;
        return;
    }
    const Vec2 drag = firstTouchPosition - PartOfScreen(at);
    if (glm::length(drag) > kDrag) dragging = true;
    if (!dragging) return;
    if (mousedown == 1) TargetZoomDelta = gain * drag.x; else TargetPanDelta = gain * drag;
}

void TouchLook::ReadTouches(float gain) {
    const auto& touches = Input::Touches();
    auto there = [&](int finger) {
        return std::ranges::any_of(touches, [&](auto& t) { return t.finger == finger && t.phase != Input::Phase::Canceled; });
    };
    if (!there(fingerId1)) fingerId1 = -1;             // it left while nobody looked
    if (!there(fingerId2)) fingerId2 = -1;
    for (auto& touch : touches) {
        const Vec2 at = PartOfScreen(touch.position);
        if (touch.phase == Input::Phase::Ended) {
            if (touch.finger == fingerId1) {
                EndPan();
                dragging = false, fingerId1 = -1;
            } else if (touch.finger == fingerId2) {
                TargetZoom = glm::clamp(TargetZoom + TargetZoomDelta, -1.f, 1.f);
                TargetZoomDelta = initialDistance = 0;
                fingerId2 = -1;
            }
        } else if (touch.phase == Input::Phase::Began) {
            if (!MayBeginAt(touch.position)) continue;
            if (fingerId1 < 0) fingerId1 = touch.finger, firstTouchPosition = at;
            else fingerId2 = touch.finger, secondTouchPosition = at;
        } else if (touch.phase == Input::Phase::Moved) {
            if (fingerId2 < 0) {
                if (touch.finger != fingerId1) continue;
                const Vec2 drag = firstTouchPosition - at;
                if (glm::length(drag) > kDrag) dragging = true;
                if (dragging) TargetPanDelta = gain * drag;
            } else if (touch.finger == fingerId1 || touch.finger == fingerId2) {
                dragging = true;
                (touch.finger == fingerId1 ? firstTouchPosition : secondTouchPosition) = at;
            }
        }
    }
    if (fingerId2 < 0) return;
    const float apart = glm::distance(firstTouchPosition, secondTouchPosition);
    if (initialDistance == 0) initialDistance = apart;
    TargetZoomDelta = gain * (initialDistance - apart);
}

// ---- From outside -----------------------------------------------------------------------------------------------------------------------
void CameraTouch::OnUpdate() {
    if (!InputManager::ActiveInputManager) return;
    if (ForcePanAndZoom) return Ease(ForcedPanAngle, ForcedZoom);
    Read(5, KeyAxes() * Vec2(0.25f, 0.75f));
    if (InteractionEnabled && Master::InputKeyboard && Actions::Held("KeyResetView")) Reset();
    EaseToTarget();
}

// ---- In the cockpit ---------------------------------------------------------------------------------------------------------------------
void CameraCockpitTouch::OnUpdate() {
    auto level = FlownLevel();
    if (Master::GameState != eGameState::PLAYING || Master::Paused() || !level || !InputManager::ActiveInputManager) return;
    Read(150 / std::min(MaxAngleX, MaxAngleY), KeyAxes() * Vec2(-0.55f, 1.25f));
    EaseToTarget();

    const Aircraft& plane = *level->ActiveAircraft;
    auto gust = [&](float& current, float effect) {
        current = Lerp(current, effect / 100, Clamp01(0.5f * Time::dt * (1 + Random::Shared().Range(0.f, 2 * Wind().force / 30))));
    };
    gust(currentRafficaX, plane.effettoRafficaX);
    gust(currentRafficaY, plane.effettoRafficaY);
    const float t = Clamp01(5 * Time::dt);
    auto towards = [&](float from, float to) { return from + t * WrapAngle(to - from); };
    const Vec3 now = node->LocalEuler();
    const Vec3 turned(
        towards(now.x, AngleY * MaxAngleY + 30 * currentRafficaY), towards(now.y, -30 * currentRafficaX - MaxAngleX * AngleX), 0);
    node->SetLocalRotation(FromEuler(turned));
    if (level->views.CockpitCamera && level->views.cockpit)
        level->views.CockpitCamera->SetLocalRotation(glm::inverse(level->views.cockpit->Rotation()) * node->Rotation());
}

}  // namespace game
