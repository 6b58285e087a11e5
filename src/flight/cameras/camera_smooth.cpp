#include "flight/cameras/camera_smooth.h"

#include "app/master.h"
#include "flight/levels/level.h"

namespace game {

COMPONENT(CameraSmooth)

static Quat LookRotation(Vec3 direction, float roll = 0) {
    const float flat = glm::length(Vec2(direction.x, direction.z));
    return FromEuler({Degrees(std::atan2(-direction.y, flat)), Degrees(std::atan2(direction.x, direction.z)), roll});
}
static Vec3 LocalPoint(const Node& of, Vec3 point) { return glm::inverse(of.Rotation()) * (point - of.Position()); }
static Vec3 WorldPoint(const Node& of, Vec3 point) { return of.Position() + of.Rotation() * point; }

void CameraSmooth::OnCreate() {
    if (node->Children().empty()) return LogError("CameraObject is null at awake");
    cameraObject = node->Children().front();
}

void CameraSmooth::SmoothIn(float seconds, Callback<> onSmoothInEnded) {
    translationTime = seconds, translationElapsedTime01 = 0;
    if (Target) localTraslation = LocalPoint(*Target, node->Position());
    std::exchange(OnSmoothInEnded, std::move(onSmoothInEnded))();
}
void CameraSmooth::Reset() {
    runningHeight = height;
    if (cameraObject) cameraObject->SetLocalPosition(Vec3(0)), cameraObject->SetLocalRotation({1, 0, 0, 0});
}
void CameraSmooth::ApplyStartCameraPosition() {
    const float angle = Radians(float(Random::Shared().Range(-30, 30)));
    node->SetPosition(WorldPoint(*Target, {1000 * std::sin(angle), 50, -1000 * std::cos(angle)}));
    node->SetRotation(LookRotation(Target->Position() - node->Position()));
}

void CameraSmooth::OnFixedUpdate() {
    auto plane = Level::ActiveLevel ? Level::ActiveLevel->ActiveAircraft : Ref<Aircraft>();
    if (!plane || !Target || Master::GameState == eGameState::ANIMATION) return;
    const float dt = Time::dt, speed = plane->Velocita;
    const Vec3 turned = ToEuler(Target->Rotation()), forward = Target->Forward();
    b += WrapAngle(turned.z - b) * Clamp01(4 * dt);
    const float damping = plane->CameraVelocityHeightDumping * (1 + glm::clamp((100 - speed) / 10, 0.f, 3.f));
    heightDampingFactor = Lerp(heightDampingFactor, damping + speed / 330 * plane->CameraForwardDumping, Clamp01(5 * dt));

    const float yaw = ToEuler(node->Rotation()).y;
    const float y = Radians(yaw + WrapAngle(turned.y - yaw) * Clamp01(rotationDamping * dt));
    const Vec3 at = Target->Position();
    Vec3 place(at.x - std::sin(y) * distance, 0, at.z - std::cos(y) * distance);
    place.y = Lerp(node->Position().y, at.y + runningHeight - forward.y * distance * plane->CameraHeightDumping, Clamp01(heightDampingFactor * dt));
    if (translationElapsedTime01 < 1) {
        translationElapsedTime01 = Clamp01(translationElapsedTime01 + dt / translationTime);
        place = Lerp(WorldPoint(*Target, localTraslation), place, 1 - std::pow(1 - translationElapsedTime01, 5.f));
    }
    node->SetPosition(place);
    const Quat wanted = LookRotation(at + forward * std::max(2 * speed - 60, 15.f) - place, b);
    node->SetRotation(glm::normalize(glm::slerp(node->Rotation(), wanted, Clamp01(3 * dt))));
    if (translationElapsedTime01 >= 1) std::exchange(OnSmoothInEnded, {})();
}

}  // namespace game
