#include "flight/levels/camera_airport.h"

#include "flight/traffic/rw_other_airplane.h"
#include "world/flights/rw_flight.h"

namespace game {

COMPONENT(CameraAirport)

void CameraAirport::StartCamera(const Ref<RW_OtherAirplane>& airplane) {
    m_otherAirplane = airplane;
    SetEnabled(true);
    Reset();
}
void CameraAirport::StartCamera(Vec3 place) {
    m_otherAirplane = nullptr;
    SetEnabled(true);
    Begin(place, Vec3(0));
}
void CameraAirport::Stand(Vec3 at, Vec3 towards) {
    m_otherAirplane = nullptr;
    SetEnabled(true);
    CancelCall(&CameraAirport::Reset);
    m_towards = towards;
    node->SetPosition(at);
}
void CameraAirport::Reset() {
    if (!m_otherAirplane) return Begin(m_shot.Middle(), Vec3(0));
    const float speed = m_otherAirplane->flight ? std::max(m_otherAirplane->flight->speed, 0.f) : 0;
    Begin(m_otherAirplane->node->Position(), m_otherAirplane->node->Forward() * speed);
}
void CameraAirport::Begin(Vec3 from, Vec3 velocity) {
    static constexpr CircleShot::Kind kind{{5, 10}, {5, 20}, {200, 400}, {2, 12}};
    m_towards.reset();
    const float seconds = m_shot.Begin(kind, from, velocity);
    CancelCall(&CameraAirport::Reset);
    After(seconds, &CameraAirport::Reset);
}

void CameraAirport::OnFixedUpdate() {
    auto camera = node->Get<Camera>();
    if (!camera) return;
    if (m_towards) {
        constexpr float glides = 5;                    // m/s
        node->SetPosition(OutsideAirplanes(node->Position() + node->Forward() * (glides * Time::dt)));
        LookAt(*node, *m_towards);
        camera->fieldOfView = 45, camera->nearClip = 2;
        return;
    }
    m_shot.Advance(Time::dt);
    const Vec3 middle = m_shot.Middle(), seen = m_otherAirplane ? m_otherAirplane->node->Position() : middle;
    const Vec3 at = OutsideAirplanes(WithinSight(m_shot.Position(), seen));
    node->SetPosition(at);
    LookAt(*node, m_otherAirplane ? seen : Vec3(0, middle.y - 400, 0));
    const float far = glm::distance(at, seen);
    camera->fieldOfView = m_shot.FieldOfView(far, 20);
    camera->nearClip = std::max(std::min(far, 1000.f) - 600, 2.f);
}

}  // namespace game
