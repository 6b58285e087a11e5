#include "aircraft/visuals/wheel_spray.h"

#include "aircraft/systems/wheel.h"
#include "world/ground.h"

namespace game {

COMPONENT(WheelSpray)

void WheelSpray::OnCreate() { m_drops = node->Get<ParticleSystem>(); }

float WheelSpray::Speed() {
    constexpr float fastest = 150;                     // m/s, that anything rolls
    const Vec3 at = node->Position(), way = at - std::exchange(m_at, at);
    const float speed = Time::dt > 0 ? glm::length(Vec2(way.x, way.z)) / Time::dt : 0;
    return speed < fastest ? speed : 0;
}

void WheelSpray::OnUpdate() {
    constexpr float slowest = 6, highest = 1.5f;       // m/s; metres over the ground, where the wheel still rolls
    const float speed = Speed();
    if (!m_drops || speed < slowest || !Wheel::IsWet()) return;
    const auto height = Ground::HeightOver(node->Position());
    if (!height || *height > highest || !Ground::IsPaved(node->Position() - Vec3(0, *height, 0))) return;

    const float fast = Clamp01((speed - slowest) / 60);
    m_drops->startSize = Lerp(0.5f, 1.3f, fast);
    m_drops->startSpeed = Lerp(2.0f, 9.0f, fast);
    m_drops->startColor.a = Lerp(0.15f, 0.5f, fast);
    if (!m_drops->Emitting()) m_drops->Play();
}

}  // namespace game
