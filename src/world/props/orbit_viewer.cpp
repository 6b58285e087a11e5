/*
 * Turns a node by itself, or steers a camera around it by fingers or mouse. The gestures only set
 * targets between -1 and 1: what a running gesture adds stays in the deltas and joins the targets
 * on release. MoveCamera then lets the shown values run after their sum and places the camera.
 * Lead hands over a camera and blends from its old place for a second.
 */
#include "world/props/orbit_viewer.h"

#include "app/master.h"
#include "engine/input/input.h"
#include "engine/platform/app.h"

namespace game {

COMPONENT(RotateAR1)
COMPONENT(RotateAR2)

static float Limited(float a) { return std::clamp(a, -1.0f, 1.0f); }
static Vec2 Limited(Vec2 a) { return glm::clamp(a, -1.0f, 1.0f); }
// Parts of the screen make a gesture turn equally far at any resolution: 960 of 1920 pixels are
// 0.5.
static Vec2 OnScreen(Vec2 pixels) { return Limited(pixels / Vec2(float(Screen::width), float(Screen::height))); }
static constexpr float kFast = 5, kTap = 0.05f;        // how much a whole screen turns; less than this part of it is no drag

void RotateAR1::OnStart() {
    Screen::changed.Add(this, &RotateAR1::Fit);
    Fit();
}
// On a screen 1080 high, no gesture begins at a y below 108.
void RotateAR1::Fit() {
    const Vec2 size{float(Screen::width), float(Screen::height)};
    rectBoundingBox = {{0, size.y * 0.1f}, size};
}
// The shown angles start at 0 and swing to 180 * -0.4 = -72 and 40 * 0.3 = 12 degrees. The camera
// and its blend are left as they are.
void RotateAR1::Reset() {
    currentX = currentY = currentZoom = TargetZoom = TargetZoomDelta = initialDistance = 0;
    TargetPan = {-0.4f, 0.3f};
    TargetPanDelta = Vec2(0);
    dragging = false;
    mousedown = fingerId1 = fingerId2 = -1;
}
// The camera's place is taken into the node's own axes, and both shown angles and targets start
// from it, so that it does not swing off on its own. At the node's +x side currentX is 90 and
// TargetPan.x 0.5. AutoRotate must be off, or OnUpdate returns before the camera moves.
void RotateAR1::Lead(Node& camera) {
    AircraftCamera = &camera;
    m_from = camera.Position();
    m_fromRotation = camera.Rotation();
    m_led = 0;
    if (auto lens = camera.Get<Camera>()) m_fromView = lens->fieldOfView;
    const Vec3 from = glm::inverse(node->Rotation()) * (m_from - node->Position());
    currentX = Degrees(std::atan2(from.x, -from.z));
    currentY = std::clamp(Degrees(std::atan2(from.y, std::hypot(from.x, from.z))), -40.0f, 40.0f);
    TargetPan = {currentX / 180, currentY / 40};
}

void RotateAR1::OnUpdate() {
    if (AutoRotate) { node->SetLocalRotation(node->LocalRotation() * FromEuler({0, 15 * Time::dt, 0})); return; }
    if (!Master::InputKeyboard || !Input::Touches().empty()) FollowFingers();       // the left button is a finger, too
    else if (!FollowMouse()) return;
    MoveCamera();
}

bool RotateAR1::FollowMouse() {
    const bool left = Input::MouseButton(0), right = Input::MouseButton(1);
    const bool wentDown = (left && !m_left) || (right && !m_right), wentUp = (!left && m_left) || (!right && m_right);
    // Stored before any return, so that a press or release is noticed in one frame only.
    m_left = left;
    m_right = right;
    const Vec2 at = OnScreen(Input::Mouse());
    if (mousedown < 0) {
        // True without a gesture, too, so that the view can finish its way and the wheel still
        // zooms.
        if (!wentDown) return true;
        // The press is used up here: dragging on into the box with the button held begins nothing.
        if (!rectBoundingBox.Contains(Input::Mouse())) return false;
        mousedown = left ? 0 : 1;
        firstTouchPosition = at;
        return true;
    }
    if (wentUp) {
        // Adding the delta before it is cleared keeps the sum, so the view does not jump. Without
        // a drag it was a tap, and pan and zoom go to 0.
        TargetPan = dragging ? Limited(TargetPan + TargetPanDelta) : Vec2(0);
        TargetZoom = dragging ? Limited(TargetZoom + TargetZoomDelta) : 0;
        TargetPanDelta = Vec2(0);
        TargetZoomDelta = 0;
        mousedown = -1;
        dragging = false;
        return false;
    }
    const Vec2 moved = firstTouchPosition - at;
    // Once set, it stays set until release, even if the pointer comes back to where it began.
    dragging = dragging || glm::length(moved) > kTap;
    // A tenth of the width to the right gives -0.5, which narrows the view from 60 to 45 degrees.
    // The same way with the left button turns by 90.
    if (dragging && mousedown == 1) TargetZoomDelta = kFast * moved.x;
    else if (dragging) TargetPanDelta = kFast * moved;
    return true;
}

void RotateAR1::FollowFingers() {
    for (auto& touch : Input::Touches()) {
        const Vec2 at = OnScreen(touch.position);
        if (touch.phase == Input::Phase::Ended && touch.finger == fingerId1) {
            if (dragging) {
                TargetPan = Limited(TargetPan + TargetPanDelta);
            } else {
                TargetPan = Vec2(0);
                TargetZoom = 0;
            }
            dragging = false;
            fingerId1 = -1;
            TargetPanDelta = Vec2(0);
        } else if (touch.phase == Input::Phase::Ended && touch.finger == fingerId2) {
            TargetZoom = Limited(TargetZoom + TargetZoomDelta);
            initialDistance = TargetZoomDelta = 0;
            fingerId2 = -1;
            secondTouchPosition = Vec2(0);
        } else if (touch.phase == Input::Phase::Began && rectBoundingBox.Contains(touch.position)) {
            if (fingerId1 < 0) {
                firstTouchPosition = at;
                fingerId1 = touch.finger;
            } else {
                secondTouchPosition = at;
                fingerId2 = touch.finger;
            }
        } else if (touch.phase == Input::Phase::Moved && fingerId2 >= 0) {
            // With two fingers down only their distance counts, and the pan rests. The flag keeps
            // the lifting of the first from passing for a tap.
            dragging = true;
            if (touch.finger == fingerId1) firstTouchPosition = at;
            if (touch.finger == fingerId2) secondTouchPosition = at;
        } else if (touch.phase == Input::Phase::Moved && touch.finger == fingerId1) {
            const Vec2 moved = firstTouchPosition - at;
            dragging = dragging || glm::length(moved) > kTap;
            if (dragging) TargetPanDelta = kFast * moved;
        }
    }
    if (fingerId2 < 0) return;
    const float apart = glm::distance(firstTouchPosition, secondTouchPosition);
    // 0 means not measured yet, so a pinch begins without a jump. From 0.3 to 0.4 apart gives 5 *
    // -0.1 = -0.5, a narrower view.
    if (initialDistance == 0) initialDistance = apart;
    TargetZoomDelta = kFast * (initialDistance - apart);
}

void RotateAR1::MoveCamera() {
    // A part of the remaining way per frame, 0.05 at 60 frames a second. The limit of 1 stops a
    // long frame from overshooting.
    const float soon = std::min(3 * Time::dt, 1.0f);
    currentX += (180 * Limited(TargetPan.x + TargetPanDelta.x) - currentX) * soon;
    currentY += (40 * Limited(TargetPan.y + TargetPanDelta.y) - currentY) * soon;
    TargetZoom = Limited(TargetZoom - 0.1f * Input::Wheel());
    currentZoom += (Limited(TargetZoom + TargetZoomDelta) - currentZoom) * std::min(5 * Time::dt, 1.0f);
    // Without a camera the values above still run on.
    if (!AircraftCamera) return;
    const Vec3 middle = node->Position();
    const float distance = Distance > 0 ? Distance : 20 + middle.z;
    // Nearer to the floor or the roof it would only come closer, and see a part.
    auto steepest = [&](float height) { return Degrees(std::asin(Limited((height - middle.y) / distance))); };
    // With the middle at 2 m, the roof at 5 m and a distance of 6 m, asin(0.5) allows 30 degrees
    // of the 40. Only the angle used here is cut, not currentY. roomLow must not lie above
    // roomHigh, as clamp needs them in order.
    const float over = std::clamp(currentY, steepest(roomLow.y), steepest(roomHigh.y));
    const Quat turned = node->Rotation() * FromEuler({0, -currentX, 0}) * FromEuler({over, 0, 0});
    // The walls may still push the camera nearer, so its look is worked out from the final place
    // and not from `turned`.
    const Vec3 place = glm::clamp(middle - turned * Vec3(0, 0, distance), roomLow, roomHigh), ahead = middle - place;
    const Quat looks = FromEuler({Degrees(std::atan2(-ahead.y, std::hypot(ahead.x, ahead.z))), Degrees(std::atan2(ahead.x, ahead.z)), 0});

    m_led = std::min(m_led + Time::dt, 1.0f);
    // Starts and ends at rest: a quarter of the second gives 0.16 of the way. Until Lead is called
    // m_led is 1, and the camera stands at its place at once.
    const float part = m_led * m_led * (3 - 2 * m_led);
    AircraftCamera->SetPosition(Lerp(m_from, place, part));
    AircraftCamera->SetRotation(glm::slerp(m_fromRotation, looks, part));
    if (auto camera = AircraftCamera->Get<Camera>()) camera->fieldOfView = Lerp(m_fromView, 60 + 30 * currentZoom, part);
}

}  // namespace game
