/*
 * Moves the camera rig behind the target airplane in each physics step, and swings the camera
 * child within it. Follow first places and turns the rig; gusts then push it, and it is kept clear
 * of airplanes and ground. LookAround comes last, because it builds on the rig's final place. A
 * glide runs inside Follow while m_translationElapsedTime01 is below 1, and LookAround waits until
 * it is over. While another view has the camera child, the rig goes on following but leaves the
 * child alone.
 */
#include "flight/cameras/camera_smooth.h"

#include "aircraft/rough_air.h"
#include "app/master.h"
#include "flight/cameras/looking.h"
#include "flight/flown.h"
#include "foundation/maths/easing.h"

namespace game {

COMPONENT(CameraSmooth)

static constexpr float kOrbit = 60, kClear = 1.5f;     // metres: when it circles; above the ground
static Vec3 LocalPoint(const Node& of, Vec3 point) { return glm::inverse(of.Rotation()) * (point - of.Position()); }
static Vec3 WorldPoint(const Node& of, Vec3 point) { return of.Position() + of.Rotation() * point; }

void CameraSmooth::OnCreate() {
    if (node->Children().empty()) return LogError("CameraObject is null at awake");
    m_cameraObject = node->Children().front();
}
void CameraSmooth::OnStart() { m_currentDistance = distance, m_runningHeight = height; }

// ---- What others ask for ----------------------------------------------------------------------------------------------------------------
void CameraSmooth::BeginSmoothIn(float seconds) {
    // The start is kept in the airplane's own axes, so the glide travels along with it instead of
    // falling behind. With 0 seconds, dt / 0 is infinite and clamps to 1: the glide is over in the
    // next step.
    m_translationTime = seconds;
    m_translationElapsedTime01 = 0;
    if (Target) m_localTraslation = LocalPoint(*Target, node->Position());
    if (auto lens = Lens()) m_frame = lens->frame;
}
Ref<Camera> CameraSmooth::Lens() const {               // unless another view has borrowed it
    return m_cameraObject && m_cameraObject->Parent() == node ? m_cameraObject->Get<Camera>() : Ref<Camera>();
}
void CameraSmooth::SmoothIn(float seconds, Callback<> onSmoothInEnded) {
    BeginSmoothIn(seconds);
    // The new callback is stored before the old one is called. A glide that is replaced thus still
    // reports its end, at once.
    std::exchange(m_onSmoothInEnded, std::move(onSmoothInEnded))();
}
void CameraSmooth::Straighten() {
    if (m_cameraObject && m_cameraObject->Parent() == node)
        m_cameraObject->SetLocalPosition(Vec3(0)), m_cameraObject->SetLocalRotation({1, 0, 0, 0});
}
void CameraSmooth::Reset() {
    m_angleX = m_angleY = m_currentX = m_currentY = 0;
    Straighten();
    m_runningHeight = height;
}
void CameraSmooth::ToggleRotation() {
    m_rotating = !m_rotating;
    Reset();
    m_currentDistance = m_rotating ? kOrbit : distance;
    // Going out to the orbit is a jump, coming back a glide of one second from wherever the circle
    // had got to.
    if (!m_rotating) BeginSmoothIn(1);
}
void CameraSmooth::ApplyStartCameraPosition() {
    // At 30 degrees the point lies 500 m to the side, 866 m behind and 50 m up, in the airplane's
    // axes.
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
    if (m_rotating) {
        m_angleY = 0;
        // A fifth a second, times the 180 degrees in LookAround, makes 36 degrees a second: a full
        // circle in 10 seconds.
        m_angleX += dt / 5;
    }

    // Each gust eases towards its effect at a rate that varies by chance, more so in strong wind:
    // at force 15 it is 1 to 2 times the basic one.
    auto gust = [&](float& current, float effect) {
        current = Lerp(current, effect / 500, Clamp01(2 * dt * (1 + Random::Shared().Range(0.f, 2 * Wind().force / 30))));
    };
    gust(m_currentRafficaX, plane->effettoRafficaX);
    gust(m_currentRafficaY, plane->effettoRafficaY);

    // On a taxiway somebody often waits right behind: it stands just over him, or one would see nothing but the ground.
    constexpr float overOthers = 20;                   // metres
    const Vec3 blown = node->Position() + Vec3(m_currentRafficaX, m_currentRafficaY, 0);
    node->SetPosition(AboveGround(OutsideAirplanes(blown, overOthers), kClear));

    if (m_translationElapsedTime01 < 1) return;
    LookAround(*plane, dt);
    // The exchange empties the callback, so it is called once per glide although this line is
    // reached in each later step.
    std::exchange(m_onSmoothInEnded, {})();
}

// Rough air shakes whoever looks on.
static Quat Shaking(const Aircraft& plane) {
    const float most = 1.2f * RoughAir(plane);         // degrees
    if (most == 0) return Quat(1, 0, 0, 0);
    // A float that has grown large has too few digits left for fractions of a second, and the
    // sines would move in visible jerks.
    const float t = float(std::fmod(Time::now, 1000.0));
    auto jolts = [t](float quick, float slow) { return std::sin(quick * t) * std::sin(slow * t + 1); };
    return FromEuler(most * Vec3(jolts(31, 2.3f), 0.6f * jolts(27, 1.7f), jolts(23, 1.3f)));
}

void CameraSmooth::Follow(const Aircraft& plane, float dt) {
    const float speed = plane.Velocita;
    const Vec3 turned = ToEuler(Target->Rotation()), forward = Target->Forward(), at = Target->Position();
    // The difference is wrapped to go the short way round: from 170 to -170 degrees it rolls on by
    // 20, not back by 340.
    m_b += WrapAngle(turned.z - m_b) * Clamp01(4 * dt);
    // Slow flight follows height more tightly: the factor is 1 from a speed of 100 up, 3 at 80,
    // and 4 from 70 down.
    const float damping = plane.CameraVelocityHeightDumping * (1 + glm::clamp((100 - speed) / 10, 0.f, 3.f));
    m_heightDampingFactor = plane.Vertical ? Lerp(m_heightDampingFactor, 20.f, Clamp01(dt))
                                         : Lerp(m_heightDampingFactor, damping + speed / 330 * plane.CameraForwardDumping, Clamp01(5 * dt));

    const float yaw = ToEuler(node->Rotation()).y, y = Radians(yaw + WrapAngle(turned.y - yaw) * Clamp01(m_rotationDamping * dt));
    const Vec3 back = Vec3(-std::sin(y), 0, -std::cos(y)) * m_currentDistance;
    // Eased, so that the camera slides nearer beside a building and out again instead of jumping.
    m_nearer = Lerp(m_nearer, BesideRoofs(at + Vec3(0, m_runningHeight, 0), back), Clamp01(2 * dt));
    Vec3 place = at + back * m_nearer;
    // Only the height lags behind; the other two axes are set outright. A raised nose lowers the
    // camera: with forward.y 0.5, distance 10 and a factor of 1, by 5 m.
    place.y = Lerp(
        node->Position().y, at.y + m_runningHeight - forward.y * distance * plane.CameraHeightDumping, Clamp01(m_heightDampingFactor * dt));
    if (m_translationElapsedTime01 < 1) {
        m_translationElapsedTime01 = Clamp01(m_translationElapsedTime01 + dt / m_translationTime);
        place = Lerp(WorldPoint(*Target, m_localTraslation), place, Easing::EaseOut(m_translationElapsedTime01, EasingType::Quintic));
        const float straight = glm::smoothstep(0.f, 1.f, m_translationElapsedTime01);
        if (auto lens = Lens())
            lens->frame = {glm::mix(m_frame.min, Camera::Whole.min, straight), glm::mix(m_frame.max, Camera::Whole.max, straight)};
    }
    node->SetPosition(place);
    // It looks at a point ahead of the airplane: 140 m at a speed of 100, and never less than 15
    // m, which holds below 37.5.
    const Quat wanted = LookRotation(at + forward * std::max(2 * speed - 60, 15.f) - place, m_b);
    // The last step's shaking is taken out before easing and a new one put on afterwards;
    // otherwise the jolts would pile up in the rotation.
    const Quat steady = node->Rotation() * glm::inverse(m_shaken);
    m_shaken = Shaking(plane);
    node->SetRotation(glm::normalize(glm::slerp(steady, wanted, Clamp01(3 * dt)) * m_shaken));
}

// ---- Around it --------------------------------------------------------------------------------------------------------------------------
void CameraSmooth::LookAround(const Aircraft& plane, float dt) {
    if (!m_cameraObject || m_cameraObject->Parent() != node) return;     // another view has borrowed it
    const Vec3 turned = ToEuler(plane.node->Rotation());
    // A roll of 30 degrees gives 0.03; from 50 on it stays at 0.05, which is 9 degrees around or 1
    // degree over.
    auto lean = [](float degrees) { return glm::clamp(WrapAngle(degrees) * 0.001f, -0.05f, 0.05f); };
    const float around = lean(turned.z) + m_angleX + m_currentRafficaX, over = lean(turned.x) + AngleYOffset + m_angleY + m_currentRafficaY;
    const float t = Clamp01(3 * dt);
    if (around != 0 || over != 0) {
        m_timeBack = TimeBack;
        m_currentX = Lerp(m_currentX, 180 * around, t);
        m_currentY = Lerp(m_currentY, 20 * over, t);
        // The angles below are whole ones, not steps, so each swing has to begin from the straight
        // position.
        Straighten();
        Swing(*m_cameraObject, Target->Position() + plane.Velocity * dt, m_currentY, plane.node->Right(), -m_currentX, node->Up());
    } else if (m_timeBack > 0) {
        // For TimeBack seconds the camera eases home; after that the last branch sets it exactly
        // straight.
        m_timeBack -= dt;
        m_currentX = m_currentY = 0;
        m_cameraObject->SetLocalPosition(Lerp(m_cameraObject->LocalPosition(), Vec3(0), t));
        m_cameraObject->SetLocalRotation(glm::slerp(m_cameraObject->LocalRotation(), Quat(1, 0, 0, 0), t));
        m_runningHeight = Lerp(m_runningHeight, height, t);
    } else {
        Straighten();
        m_runningHeight = height;
    }
    // It swings along a terminal, not over its roof.
    m_cameraObject->SetPosition(AboveGround(BeforeWalls(m_cameraObject->Position(), Target->Position()), 1));
}

}  // namespace game
