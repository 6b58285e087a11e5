#include "flight/levels/camera_airport.h"

#include "flight/traffic/rw_other_airplane.h"
#include "world/flights/rw_flight.h"

namespace game {

COMPONENT(CameraAirport)

void CameraAirport::StartCamera(const Ref<RW_OtherAirplane>& airplane) {
    otherAirplane = airplane;
    SetEnabled(true);
    Reset();
}
void CameraAirport::StartCamera(Vec3 place) {
    otherAirplane = nullptr;
    SetEnabled(true);
    Begin(place, Vec3(0));
}
void CameraAirport::Stand(Vec3 at, Vec3 towards) {
    otherAirplane = nullptr;
    SetEnabled(true);
    CancelCall(&CameraAirport::Reset);
    m_towards = towards;
    node->SetPosition(at);
}
void CameraAirport::Reset() {
    if (!otherAirplane) return Begin(shot.Middle(), Vec3(0));
    const float speed = otherAirplane->flight ? std::max(otherAirplane->flight->speed, 0.f) : 0;
    Begin(otherAirplane->node->Position(), otherAirplane->node->Forward() * speed);
}
void CameraAirport::Begin(Vec3 from, Vec3 velocity) {
    static constexpr CircleShot::Kind kind{{5, 10}, {5, 20}, {200, 400}, {2, 12}};
    m_towards.reset();
    const float seconds = shot.Begin(kind, from, velocity);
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
    shot.Advance(Time::dt);
    const Vec3 middle = shot.Middle(), seen = otherAirplane ? otherAirplane->node->Position() : middle;
    const Vec3 at = OutsideAirplanes(WithinSight(shot.Position(), seen));
    node->SetPosition(at);
    LookAt(*node, otherAirplane ? seen : Vec3(0, middle.y - 400, 0));
    const float far = glm::distance(at, seen);
    camera->fieldOfView = shot.FieldOfView(far, 20);
    camera->nearClip = std::max(std::min(far, 1000.f) - 600, 2.f);
}

}  // namespace game
