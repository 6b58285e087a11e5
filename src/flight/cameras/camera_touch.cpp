/*
 * Turns fingers, mouse and keys into a pan and a zoom, and eases those of InputManager towards
 * them. A drag is held apart as a delta and added to the settled target on release, so the sum
 * that EaseToTarget uses doesn't jump. The outside view stops there; the cockpit view also turns
 * its node by the angles given to SetPanAngle, with gusts on top, and passes that rotation on to
 * the cockpit camera. Both need an active InputManager.
 */
#include "flight/cameras/camera_touch.h"

#include "engine/ui/events.h"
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
    m_targetZoom = m_targetZoomDelta = m_initialDistance = 0;
    m_targetPan = m_targetPanDelta = Vec2(0);
    m_dragging = false;
    // Forgotten fingers have to begin anew. m_held stays as it is, so a mouse button that is still
    // down starts no drag until it has been let go.
    m_mousedown = m_fingerId1 = m_fingerId2 = -1;
}
Vec2 TouchLook::KeyAxes() { return {Actions::Axis("ViewHorizontal"), Actions::Axis("ViewVertical")}; }

void TouchLook::Ease(Vec2 pan, float zoom) {
    auto& input = *InputManager::ActiveInputManager;
    // At 0.02 seconds a frame this goes a tenth of the remaining way; a frame of 0.2 seconds or
    // more goes all of it.
    const float t = Clamp01(5 * Time::dt);
    input.SetPanAngle(Lerp(input.PanAngle(), pan, t));
    input.SetZoom(Lerp(input.zoom, zoom, t));
}

void TouchLook::Read(float gain, Vec2 keys) {
    if (!InteractionEnabled) return;
    if (!Master::InputKeyboard) return ReadTouches(gain);
    m_targetPan = glm::clamp(m_targetPan + keys * Time::dt, -1.f, 1.f);
    if (Actions::Held("KeyResetView")) return Reset();
    ReadMouse(gain);
}
// After a tap it looks ahead.
void TouchLook::EndPan() {
    // The clamp is the one EaseToTarget applies to the sum: 0.8 and a drag of 0.5 settle at 1.
    if (m_dragging) {
        m_targetPan = glm::clamp(m_targetPan + m_targetPanDelta, -1.f, 1.f);
    } else {
        m_targetPan = Vec2(0);
        m_targetZoom = 0;
    }
    m_targetPanDelta = Vec2(0);
}

void TouchLook::ReadMouse(float gain) {
    const Vec2 at = Input::Mouse();
    if (m_mousedown < 0) {
        const int button = Input::MouseButton(0) ? 0 : Input::MouseButton(1) ? 1 : -1;
        // m_held tells a fresh press from an old one: a button pressed elsewhere and then moved
        // into the area begins nothing.
        const bool begins = button >= 0 && !m_held && MayBeginAt(at) && !EventSystem::PointerOverUI();
        if (begins) {
            m_mousedown = button;
            m_firstTouchPosition = PartOfScreen(at);
        }
        m_held = button >= 0;
        return;
    }
    if (!Input::MouseButton(m_mousedown)) {
        // EndPan tells a drag from a tap by m_dragging, so the flag is cleared only after it.
        EndPan();
        m_targetZoom = glm::clamp(m_targetZoom + m_targetZoomDelta, -1.f, 1.f);
        m_targetZoomDelta = 0;
        m_dragging = false;
        m_mousedown = -1;
        return;
    }
    const Vec2 drag = m_firstTouchPosition - PartOfScreen(at);
    // Once past the threshold it remains a drag, even when the pointer comes back to where it
    // began.
    if (glm::length(drag) > kDrag) m_dragging = true;
    if (!m_dragging) return;
    // The right button zooms by the sideways part alone; the left one pans both ways.
    if (m_mousedown == 1) m_targetZoomDelta = gain * drag.x; else m_targetPanDelta = gain * drag;
}

void TouchLook::ReadTouches(float gain) {
    const auto& touches = Input::Touches();
    auto there = [&](int finger) {
        return std::ranges::any_of(touches, [&](auto& t) { return t.finger == finger && t.phase != Input::Phase::Canceled; });
    };
    if (!there(m_fingerId1)) m_fingerId1 = -1;         // it left while nobody looked
    if (!there(m_fingerId2)) m_fingerId2 = -1;
    for (auto& touch : touches) {
        const Vec2 at = PartOfScreen(touch.position);
        if (touch.phase == Input::Phase::Ended) {
            if (touch.finger == m_fingerId1) {
                EndPan();
                m_dragging = false;
                m_fingerId1 = -1;
            } else if (touch.finger == m_fingerId2) {
                m_targetZoom = glm::clamp(m_targetZoom + m_targetZoomDelta, -1.f, 1.f);
                m_targetZoomDelta = m_initialDistance = 0;
                m_fingerId2 = -1;
            }
        } else if (touch.phase == Input::Phase::Began) {
            if (!MayBeginAt(touch.position) || EventSystem::PointerOverUI(touch.finger)) continue;
            // The first free place is the panning finger's; a further finger takes the second
            // place, also from one that had it.
            if (m_fingerId1 < 0) {
                m_fingerId1 = touch.finger;
                m_firstTouchPosition = at;
            } else {
                m_fingerId2 = touch.finger;
                m_secondTouchPosition = at;
            }
        } else if (touch.phase == Input::Phase::Moved) {
            if (m_fingerId2 < 0) {
                if (touch.finger != m_fingerId1) continue;
                const Vec2 drag = m_firstTouchPosition - at;
                if (glm::length(drag) > kDrag) m_dragging = true;
                if (m_dragging) m_targetPanDelta = gain * drag;
            } else if (touch.finger == m_fingerId1 || touch.finger == m_fingerId2) {
                // Two fingers always count as a drag, so lifting the first one doesn't reset the
                // view like a tap. Their places are followed here and compared after the loop.
                m_dragging = true;
                (touch.finger == m_fingerId1 ? m_firstTouchPosition : m_secondTouchPosition) = at;
            }
        }
    }
    if (m_fingerId2 < 0) return;
    const float apart = glm::distance(m_firstTouchPosition, m_secondTouchPosition);
    // 0 stands for not measured yet: the distance is taken once both fingers are known, and zoom
    // counts from there.
    if (m_initialDistance == 0) m_initialDistance = apart;
    // Spreading the fingers gives a negative zoom: from 0.2 to 0.4 apart, with a gain of 5, it is
    // -1.
    m_targetZoomDelta = gain * (m_initialDistance - apart);
}

// ---- From outside -----------------------------------------------------------------------------------------------------------------------
void CameraTouch::OnUpdate() {
    if (!InputManager::ActiveInputManager) return;
    if (ForcePanAndZoom) return Ease(ForcedPanAngle, ForcedZoom);
    // A fifth of the screen pans from the middle to the limit. A key held down at 1 takes 4
    // seconds for that sideways, and 1.3 up or down.
    Read(5, KeyAxes() * Vec2(0.25f, 0.75f));
    EaseToTarget();
}

// ---- In the cockpit ---------------------------------------------------------------------------------------------------------------------
void CameraCockpitTouch::OnUpdate() {
    auto level = FlownLevel();
    if (Master::GameState != eGameState::PLAYING || Master::Paused() || !level || !InputManager::ActiveInputManager) return;
    // The smaller limit sets the gain: 150 / 28 is about 5.4, so a drag over some 19 % of the
    // screen reaches the full angle.
    Read(150 / std::min(m_MaxAngleX, m_MaxAngleY), KeyAxes() * Vec2(-0.55f, -1.25f));              // up is up, for eyes, too
    EaseToTarget();

    const Aircraft& plane = *level->ActiveAircraft;
    auto gust = [&](float& current, float effect) {
        // Slower than the gusts on the outside camera, but felt as a turn: an effect of 10 tends
        // to 0.1, which makes 3 degrees below.
        current = Lerp(current, effect / 100, Clamp01(0.5f * Time::dt * (1 + Random::Shared().Range(0.f, 2 * Wind().force / 30))));
    };
    gust(m_currentRafficaX, plane.effettoRafficaX);
    gust(m_currentRafficaY, plane.effettoRafficaY);
    const float t = Clamp01(5 * Time::dt);
    // Euler angles may come back as 350 for -10, so the difference is wrapped to avoid a turn the
    // long way round.
    auto towards = [&](float from, float to) { return from + t * WrapAngle(to - from); };
    const Vec3 now = node->LocalEuler();
    const Vec3 turned(
        towards(now.x, m_angleY * m_MaxAngleY + 30 * m_currentRafficaY),
        towards(now.y, -30 * m_currentRafficaX - m_MaxAngleX * m_angleX), 0);
    // The third angle is 0 in each frame, so the head never keeps a roll of its own.
    node->SetLocalRotation(FromEuler(turned));
    if (level->views.CockpitCamera && level->views.cockpit)
        level->views.CockpitCamera->SetLocalRotation(glm::inverse(level->views.cockpit->Rotation()) * node->Rotation());
}

}  // namespace game
