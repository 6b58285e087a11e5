#include "flight/cameras/aircraft_camera.h"

#include "engine/draw/sky.h"
#include "flight/base_level.h"
#include "flight/cameras/level_views.h"
#include "flight/controls/input_manager.h"
#include "world/airfields/airfield.h"

namespace game {

COMPONENT(AircraftCamera)
COMPONENT(AircraftCameraRoll, AircraftCamera)
COMPONENT(AircraftCameraDynamic, AircraftCamera)
COMPONENT(AircraftCameraTower, AircraftCameraDynamic)

// ---- On the airplane --------------------------------------------------------------------------------------------------------------------
Aircraft* AircraftCamera::Plane() { return FlownLevel() ? FlownLevel()->ActiveAircraft.Get() : nullptr; }
Camera* AircraftCamera::MainCamera() { return FlownLevel() ? FlownLevel()->views.MainCameraComponent.Get() : nullptr; }

void AircraftCamera::OnCreate() { startPosition = node->LocalPosition(), startAngle = node->LocalEuler(); }
void AircraftCamera::Take(Node& holder, float degrees) {
    Camera& camera = *MainCamera();
    camera.nearClip = 1;
    camera.fieldOfView = degrees;
    camera.node->SetParent(&holder);
    camera.node->SetLocalPosition(Vec3(0));
    camera.node->SetLocalRotation({1, 0, 0, 0});
}
void AircraftCamera::Init() { Take(*node, m_FieldOfView); }

void AircraftCamera::OnUpdate() {
    if (node->Children().empty() || !Plane()) return;
    node->SetLocalPosition(startPosition);
    const float rate = Clamp01(glm::length(Plane()->RigidBody->velocity) / m_ratio * Time::dt);
    Vec3 turned = node->LocalEuler();
    for (int axis = 0; axis < 3; ++axis)
        turned[axis] += WrapAngle(startAngle[axis] + Random::Shared().Range(-m_range, m_range) - turned[axis]) * rate;
    node->SetLocalRotation(FromEuler(turned));
}

void AircraftCameraRoll::OnLateUpdate() {
    if (node->Children().empty() || !Plane()) return;
    const Node& plane = *Plane()->node;
    node->SetPosition(AboveGround(plane.Position() + Vec3(0, startPosition.y, 0) + plane.Forward() * startPosition.z, 2));
    LookAt(*node, plane.Position());
}

// ---- As it passes by --------------------------------------------------------------------------------------------------------------------
void AircraftCameraDynamic::Init() {
    Take(*m_CameraHolder, m_InitialFieldOfView);
    Reset();
}
// What lights the night: the last of the evening, then the moon. By day below closed clouds it comes in where they end; else from everywhere.
static Vec3 LightOf(const Sky& sky) {
    if (sky.Night() > 0.5f) return sky.SunHeight() > -14 ? sky.ToSun() : sky.ToMoon();
    return sky.Breaks() > 0.5f ? sky.ToSun() : Vec3(0);
}

float AircraftCameraDynamic::Begin(Vec3 light) {
    static constexpr CircleShot::Kind waits{{8, 25}, {2, 10}, {100, 200}, {1, 4}}, along{{8, 25}, {1, 4}, {100, 200}, {1, 4}};
    const Aircraft& plane = *Plane();
    const auto sky = Sky::Current();
    const bool night = sky && sky->Night() > 0.5f;
    return m_shot.Begin(night || !m_low ? along : waits, plane.node->Position(), plane.node->Forward() * glm::length(plane.Velocity), light);
}
void AircraftCameraDynamic::Reset() {
    if (!m_CameraHolder || m_CameraHolder->Children().empty() || !Plane()) return;
    const Aircraft& plane = *Plane();
    const auto sky = Sky::Current();
    constexpr float soon = 15;                         // seconds
    m_low = plane.Altitude + soon * std::min(plane.VerticalSpeed, 0.f) < 60;
    m_town = sky ? glm::smoothstep(0.3f, 0.7f, sky->glow) : 0;

    // Between lorries and walls any light will do.
    constexpr int tries = 12;
    const Vec3 light = sky ? LightOf(*sky) : Vec3(0);
    float seconds = Begin(light);
    bool free = !m_low || IsFree();
    for (int i = 1; i < tries && !free; ++i) {
        seconds = Begin(i < tries / 3 ? light : Vec3(0));
        free = IsFree();
    }
    m_untilLook = free ? 1.5f : seconds;

    CancelCall(&AircraftCameraDynamic::Reset);
    After(seconds, &AircraftCameraDynamic::Reset);
    FlownLevel()->ClearReplayParticles();
}
Vec3 AircraftCameraDynamic::From() const { return OutsideAirplanes(WithinSight(Stand(), Plane()->node->Position())); }
bool AircraftCameraDynamic::IsFree() const {
    const Node& plane = *Plane()->node;
    const Vec3 from = From();
    return IsFreeView(from, plane, Lens(glm::distance(from, plane.Position())));
}
// How much the air hides, 0 to 1.
static float Thick() {
    const auto sky = Sky::Current();
    return sky ? glm::smoothstep(0.0001f, 0.00035f, sky->haze) : 0;
}
// How much it flies along, 0 to 1.
float AircraftCameraDynamic::Along() const {
    const auto sky = Sky::Current();
    return m_low ? std::max(sky ? sky->Night() : 0, Thick()) : 1;
}
// Who stands beside a runway has the sky behind the airplane, not asphalt.
Vec3 AircraftCameraDynamic::Waiting() const {
    const Vec3 at = m_shot.Position();
    constexpr float lowest = 2, overLand = 5;          // metres
    return BeforeWalls(AboveGround({at.x, lowest, at.z}, overLand), Plane()->node->Position());
}
// The horizon lies in the upper third of the picture by day, and in the lower one where the land is dark or lost in haze: only the lamps of
// great towns are worth to look down on then.
Vec3 AircraftCameraDynamic::Beside() const {
    const Aircraft& plane = *Plane();
    const Vec3 seen = plane.node->Position(), side = glm::normalize((m_shot.Position() - m_shot.Middle()) * Vec3(1, 0, 1));
    constexpr float earth = 6'371'000;                 // metres
    const float far = 2.6f * plane.CameraDistance, horizon = std::sqrt(2 * std::max(seen.y, 0.f) / earth);           // so far below a level look, radians
    const auto sky = Sky::Current();
    const float night = sky ? sky->Night() : 0, dark = std::max(night, Thick()), third = Radians(Lens(far)) / 6;
    const float up = glm::mix(glm::mix(-third, third, dark) - horizon, -0.24f, m_low ? 0 : m_town * night);
    return BeforeWalls(AboveGround(seen + side * far - Vec3(0, far * std::tan(up), 0), m_low ? 4 : 8), seen);
}
Vec3 AircraftCameraDynamic::Stand() const {
    const float along = Along();
    return along > 0 ? glm::mix(Waiting(), Beside(), along) : Waiting();
}
float AircraftCameraDynamic::Lens(float metres) const {
    const float waits = Closer(m_shot.FieldOfView(metres, 5), *Plane(), metres, 2), along = 1.1f * WholeAirplane(*Plane(), metres);
    return glm::mix(waits, along, Along());
}
void AircraftCameraDynamic::OnLateUpdate() {
    if (!m_CameraHolder || m_CameraHolder->Children().empty() || !Plane()) return;
    constexpr float lost = 7000;                       // metres: the world has moved below the airplane
    const Vec3 plane = Plane()->node->Position();
    m_shot.Advance(Time::dt);
    if (glm::distance(m_shot.Position(), plane) > lost) Reset();
    if (m_low && (m_untilLook -= Time::dt) < 0) {
        m_untilLook = 0.5f;
        if (!IsFree()) Reset();
    }

    const Vec3 from = From();
    const float far = glm::distance(from, plane),
                zoom = InputManager::ActiveInputManager ? InputManager::ActiveInputManager->zoom : 0;
    Camera& camera = *MainCamera();
    camera.node->SetLocalPosition(Vec3(0));
    camera.node->SetLocalRotation({1, 0, 0, 0});
    camera.fieldOfView = glm::clamp(Lens(far) * (1 + 0.7f * zoom), 1.f, 120.f);

    // Who stands low beside a runway shows more of the sky than of the lawn.
    const float higher = m_low ? 0.26f * glm::smoothstep(16.f, 6.f, from.y - plane.y) : 0;               // parts of half the picture
    m_CameraHolder->SetPosition(from);
    LookAt(*m_CameraHolder, plane + Vec3(0, higher * far * std::tan(Radians(camera.fieldOfView) / 2), 0));
    camera.nearClip = far < 100 ? 2 : 2 + 30 * std::min((far - 100) / 900, 1.f);
}

// From farther away it would be a dot, even through a long lens: then one stands beside its way. So one does in a night without moon, when
// there is nothing but black grass behind it.
static ControlTower* TowerNear(const Aircraft& plane) {
    if (const auto sky = Sky::Current(); sky && sky->Night() > 0.6f && std::max(sky->clouds, Thick()) > 0.9f) return nullptr;
    return ControlTower::Nearest(plane.node->Position(), std::min(60 * plane.CameraDistance, 6000.f));
}
const ControlTower* AircraftCameraTower::Tower() const { return m_hidden ? nullptr : TowerNear(*Plane()); }
void AircraftCameraTower::Reset() {
    m_hidden = false;
    if (const auto* tower = Plane() ? Tower() : nullptr) {
        const Node& plane = *Plane()->node;
        const Vec3 from = tower->Gallery(plane.Position());
        m_hidden = !IsFreeView(from, plane, Lens(glm::distance(from, plane.Position())));
    }
    AircraftCameraDynamic::Reset();
}
Vec3 AircraftCameraTower::Stand() const {
    const auto* tower = Tower();
    return tower ? tower->Gallery(Plane()->node->Position()) : AircraftCameraDynamic::Stand();
}
float AircraftCameraTower::Lens(float metres) const {
    return Tower() ? glm::clamp(WholeAirplane(*Plane(), metres), 1.f, 60.f) : AircraftCameraDynamic::Lens(metres);
}

}  // namespace game
