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
    camera.nearClip = 1, camera.fieldOfView = degrees;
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
void AircraftCameraDynamic::Reset() {
    if (!m_CameraHolder || m_CameraHolder->Children().empty() || !Plane()) return;
    static constexpr CircleShot::Kind kind{{8, 25}, {2, 10}, {100, 200}, {1, 4}};
    const Aircraft& plane = *Plane();
    const float seconds = m_shot.Begin(kind, plane.node->Position(), plane.node->Forward() * glm::length(plane.Velocity));
    CancelCall(&AircraftCameraDynamic::Reset);
    After(seconds, &AircraftCameraDynamic::Reset);
    FlownLevel()->ClearReplayParticles();
}
// By night it looks down on the airplane: lights of towns are behind it then, and not an empty sky.
Vec3 AircraftCameraDynamic::Stand() const {
    const Vec3 at = m_shot.Position(), plane = Plane()->node->Position();
    const auto sky = Sky::Current();
    const float down = sky ? 0.24f * sky->Night() : 0, high = plane.y + down * glm::distance(Vec2(at.x, at.z), Vec2(plane.x, plane.z));
    return {at.x, down > 0 ? std::max(at.y, high) : at.y, at.z};
}
float AircraftCameraDynamic::Lens(float metres) const { return Closer(m_shot.FieldOfView(metres, 5), *Plane(), metres, 2); }
void AircraftCameraDynamic::OnLateUpdate() {
    if (!m_CameraHolder || m_CameraHolder->Children().empty() || !Plane()) return;
    constexpr float lost = 7000;                       // metres: the world has moved below the airplane
    const Vec3 plane = Plane()->node->Position();
    m_shot.Advance(Time::dt);
    if (glm::distance(m_shot.Position(), plane) > lost) Reset();

    m_CameraHolder->SetPosition(OutsideAirplanes(WithinSight(Stand(), plane)));
    LookAt(*m_CameraHolder, plane);
    Camera& camera = *MainCamera();
    camera.node->SetLocalPosition(Vec3(0));
    camera.node->SetLocalRotation({1, 0, 0, 0});
    const float far = glm::distance(m_CameraHolder->Position(), plane),
                zoom = InputManager::ActiveInputManager ? InputManager::ActiveInputManager->zoom : 0;
    camera.fieldOfView = glm::clamp(Lens(far) * (1 + 0.7f * zoom), 1.f, 120.f);
    camera.nearClip = far < 100 ? 2 : 2 + 30 * std::min((far - 100) / 900, 1.f);
}

// From farther away it would be a dot, even through a long lens: then one stands beside its way.
static ControlTower* TowerNear(const Aircraft& plane) {
    return ControlTower::Nearest(plane.node->Position(), std::min(60 * plane.CameraDistance, 6000.f));
}
Vec3 AircraftCameraTower::Stand() const {
    const auto* tower = TowerNear(*Plane());
    return tower ? tower->Gallery(Plane()->node->Position()) : AircraftCameraDynamic::Stand();
}
float AircraftCameraTower::Lens(float metres) const {
    return TowerNear(*Plane()) ? glm::clamp(WholeAirplane(*Plane(), metres), 1.f, 60.f) : AircraftCameraDynamic::Lens(metres);
}

}  // namespace game
