#include "flight/cameras/camera_smooth.h"

#include "aircraft/rough_air.h"
#include "app/master.h"
#include "flight/cameras/looking.h"
#include "flight/flown.h"

namespace game {

COMPONENT(CameraSmooth)

static constexpr float kOrbit = 60, kClear = 1.5f;     // metres: when it circles; above the ground
static Vec3 LocalPoint(const Node& of, Vec3 point) { return glm::inverse(of.Rotation()) * (point - of.Position()); }
static Vec3 WorldPoint(const Node& of, Vec3 point) { return of.Position() + of.Rotation() * point; }

void CameraSmooth::OnCreate() {
    if (node->Children().empty()) return LogError("CameraObject is null at awake");
    cameraObject = node->Children().front();
}
void CameraSmooth::OnStart() { currentDistance = distance, runningHeight = height; }

// ---- What others ask for ----------------------------------------------------------------------------------------------------------------
void CameraSmooth::BeginSmoothIn(float seconds) {
    translationTime = seconds, translationElapsedTime01 = 0;
    if (Target) localTraslation = LocalPoint(*Target, node->Position());
}
void CameraSmooth::SmoothIn(float seconds, Callback<> onSmoothInEnded) {
    BeginSmoothIn(seconds);
    std::exchange(OnSmoothInEnded, std::move(onSmoothInEnded))();
}
void CameraSmooth::Straighten() {
    if (cameraObject && cameraObject->Parent() == node)
        cameraObject->SetLocalPosition(Vec3(0)), cameraObject->SetLocalRotation({1, 0, 0, 0});
}
void CameraSmooth::Reset() {
    AngleX = AngleY = currentX = currentY = 0;
    Straighten();
    runningHeight = height;
}
void CameraSmooth::ToggleRotation() {
    rotating = !rotating;
    Reset();
    currentDistance = rotating ? kOrbit : distance;
    if (!rotating) BeginSmoothIn(1);
}
void CameraSmooth::ApplyStartCameraPosition() {
    const float angle = Radians(float(Random::Shared().Range(-30, 30)));
    node->SetPosition(AboveGround(WorldPoint(*Target, {1000 * std::sin(angle), 50, -1000 * std::cos(angle)}), 30));
    LookAt(*node, Target->Position());
}

// ---- Behind the airplane ----------------------------------------------------------------------------------------------------------------
void CameraSmooth::OnFixedUpdate() {
    auto plane = FlownAircraft();
    if (!plane || !Target || Master::GameState == eGameState::ANIMATION) return;
    const float dt = Time::dt;
    Follow(*plane, dt);
    if (rotating) AngleY = 0, AngleX += dt / 5;

    auto gust = [&](float& current, float effect) {
        current = Lerp(current, effect / 500, Clamp01(2 * dt * (1 + Random::Shared().Range(0.f, 2 * Wind().force / 30))));
    };
    gust(currentRafficaX, plane->effettoRafficaX);
    gust(currentRafficaY, plane->effettoRafficaY);
    node->SetPosition(AboveGround(OutsideAirplanes(node->Position() + Vec3(currentRafficaX, currentRafficaY, 0)), kClear));
    if (translationElapsedTime01 < 1) return;
    LookAround(*plane, dt);
    std::exchange(OnSmoothInEnded, {})();
}

// Rough air shakes whoever looks on.
static Quat Shaking(const Aircraft& plane) {
    const float most = 1.2f * RoughAir(plane);         // degrees
    if (most == 0) return Quat(1, 0, 0, 0);
    const float t = float(std::fmod(Time::now, 1000.0));
    auto jolts = [t](float quick, float slow) { return std::sin(quick * t) * std::sin(slow * t + 1); };
    return FromEuler(most * Vec3(jolts(31, 2.3f), 0.6f * jolts(27, 1.7f), jolts(23, 1.3f)));
}

void CameraSmooth::Follow(const Aircraft& plane, float dt) {
    const float speed = plane.Velocita;
    const Vec3 turned = ToEuler(Target->Rotation()), forward = Target->Forward(), at = Target->Position();
    b += WrapAngle(turned.z - b) * Clamp01(4 * dt);
    const float damping = plane.CameraVelocityHeightDumping * (1 + glm::clamp((100 - speed) / 10, 0.f, 3.f));
    heightDampingFactor = plane.Vertical ? Lerp(heightDampingFactor, 20.f, Clamp01(dt))
                                         : Lerp(heightDampingFactor, damping + speed / 330 * plane.CameraForwardDumping, Clamp01(5 * dt));

    const float yaw = ToEuler(node->Rotation()).y, y = Radians(yaw + WrapAngle(turned.y - yaw) * Clamp01(rotationDamping * dt));
    Vec3 place(at.x - std::sin(y) * currentDistance, 0, at.z - std::cos(y) * currentDistance);
    place.y = Lerp(
        node->Position().y, at.y + runningHeight - forward.y * distance * plane.CameraHeightDumping, Clamp01(heightDampingFactor * dt));
    if (translationElapsedTime01 < 1) {
        translationElapsedTime01 = Clamp01(translationElapsedTime01 + dt / translationTime);
        place = Lerp(WorldPoint(*Target, localTraslation), place, 1 - std::pow(1 - translationElapsedTime01, 5.f));
    }
    node->SetPosition(place);
    const Quat wanted = LookRotation(at + forward * std::max(2 * speed - 60, 15.f) - place, b);
    const Quat steady = node->Rotation() * glm::inverse(m_shaken);
    m_shaken = Shaking(plane);
    node->SetRotation(glm::normalize(glm::slerp(steady, wanted, Clamp01(3 * dt)) * m_shaken));
}

// ---- Around it --------------------------------------------------------------------------------------------------------------------------
void CameraSmooth::LookAround(const Aircraft& plane, float dt) {
    if (!cameraObject || cameraObject->Parent() != node) return;         // another view has borrowed it
    const Vec3 turned = ToEuler(plane.node->Rotation());
    auto lean = [](float degrees) { return glm::clamp(WrapAngle(degrees) * 0.001f, -0.05f, 0.05f); };
    const float around = lean(turned.z) + AngleX + currentRafficaX, over = lean(turned.x) + AngleYOffset + AngleY + currentRafficaY;
    const float t = Clamp01(3 * dt);
    if (around != 0 || over != 0) {
        timeBack = TimeBack;
        currentX = Lerp(currentX, 180 * around, t), currentY = Lerp(currentY, 20 * over, t);
        Straighten();
        Swing(*cameraObject, Target->Position() + plane.Velocity * dt, currentY, plane.node->Right(), -currentX, node->Up());
    } else if (timeBack > 0) {
        timeBack -= dt;
        currentX = currentY = 0;
        cameraObject->SetLocalPosition(Lerp(cameraObject->LocalPosition(), Vec3(0), t));
        cameraObject->SetLocalRotation(glm::slerp(cameraObject->LocalRotation(), Quat(1, 0, 0, 0), t));
        runningHeight = Lerp(runningHeight, height, t);
    } else {
        Straighten();
        runningHeight = height;
    }
    // It swings along a terminal, not over its roof.
    cameraObject->SetPosition(AboveGround(BeforeWalls(cameraObject->Position(), Target->Position()), 1));
}

}  // namespace game
