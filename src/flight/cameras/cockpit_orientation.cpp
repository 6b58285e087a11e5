#include "flight/cameras/cockpit_orientation.h"

#include "app/quality.h"
#include "flight/flown.h"
#include "world/weather/rw_weather_events.h"

namespace game {

COMPONENT(CockpitOrientation)

static Aircraft* Plane() { return FlownAircraft().Get(); }

void CockpitOrientation::OnEnable() { if (Plane()) node->SetRotation(Plane()->node->Rotation()); }
void CockpitOrientation::OnStart() {
    if (Plane()) m_Target = Plane()->node;
    if (!node->Children().empty()) m_initPos = node->Children().front()->LocalPosition();
    m_emitters = node->GetAllBelow<ParticleSystem>();
}

void CockpitOrientation::OnFixedUpdate() {
    if (Master::GameState != eGameState::PLAYING || !Plane() || !m_Target) return;
    const float dt = Time::dt;
    node->SetRotation(
        glm::normalize(glm::slerp(node->Rotation(), m_Target->Rotation(), Clamp01((m_IsCamera ? m_SmoothFactor3 : m_SmoothFactor2) * dt))));
    if (m_IsCamera && !node->Children().empty()) {
        constexpr float metres = 1.f / 1500;           // for each m/s2
        const Vec3 pushed = glm::inverse(m_Target->Rotation()) * Plane()->Accel;
        Node& head = *node->Children().front();
        head.SetLocalPosition(Lerp(head.LocalPosition(), m_initPos + pushed * metres, Clamp01(m_SmoothFactor1 * dt)));
    }
    Rain();
}
void CockpitOrientation::Rain() {
    const auto& rain = RainFollow::instance;
    if (!rain || !QualityController::Current().cockpitRain || rain->IsRaining == m_isRaining) return;
    m_isRaining = rain->IsRaining;
    for (auto& drops : m_emitters) if (drops) { if (m_isRaining) drops->Play(); else drops->Stop(); }
}

}  // namespace game
