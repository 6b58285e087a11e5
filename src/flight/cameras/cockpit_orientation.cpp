#include "flight/cameras/cockpit_orientation.h"

#include "app/quality.h"
#include "flight/flown.h"
#include "world/weather/rw_weather_events.h"

namespace game {

COMPONENT(CockpitOrientation)

static Aircraft* Plane() { return FlownAircraft().Get(); }

void CockpitOrientation::OnEnable() { if (Plane()) node->SetRotation(Plane()->node->Rotation()); }
void CockpitOrientation::OnStart() {
    if (Plane()) Target = Plane()->node;
    if (!node->Children().empty()) initPos = node->Children().front()->LocalPosition();
    emitters = node->GetAllBelow<ParticleSystem>();
}

void CockpitOrientation::OnFixedUpdate() {
    if (Master::GameState != eGameState::PLAYING || !Plane() || !Target) return;
    const float dt = Time::dt;
    node->SetRotation(
        glm::normalize(glm::slerp(node->Rotation(), Target->Rotation(), Clamp01((IsCamera ? SmoothFactor3 : SmoothFactor2) * dt))));
    if (IsCamera && !node->Children().empty()) {
        constexpr float metres = 1.f / 1500;           // for each m/s2
        const Vec3 pushed = glm::inverse(Target->Rotation()) * Plane()->Accel;
        Node& head = *node->Children().front();
        head.SetLocalPosition(Lerp(head.LocalPosition(), initPos + pushed * metres, Clamp01(SmoothFactor1 * dt)));
    }
    Rain();
}
void CockpitOrientation::Rain() {
    const auto& rain = RainFollow::instance;
    if (!rain || !QualityController::Current().cockpitRain || rain->IsRaining == isRaining) return;
    isRaining = rain->IsRaining;
    for (auto& drops : emitters) if (drops) { if (isRaining) drops->Play(); else drops->Stop(); }
}

}  // namespace game
