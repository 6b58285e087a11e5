#include "flight/levels/camera_airport.h"

#include "aircraft/visuals/far_model.h"
#include "engine/draw/sky.h"
#include "flight/ground/airport_arm_ik.h"
#include "flight/traffic/rw_other_airplane.h"
#include "flight/traffic/taxi_drive.h"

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
    Circle(place);
}
void CameraAirport::Stand(Vec3 at, Vec3 towards) {
    m_otherAirplane = nullptr;
    SetEnabled(true);
    CancelCall(&CameraAirport::Reset);
    m_towards = towards;
    node->SetPosition(at);
}
void CameraAirport::Reset() {
    m_towards.reset();
    if (m_otherAirplane) BeginBeside();
    else if (!m_isBeside) Circle(m_shot.Middle());
}
void CameraAirport::Circle(Vec3 place) {
    static constexpr CircleShot::Kind kind{{5, 10}, {5, 20}, {200, 400}, {2, 12}};
    m_towards.reset();
    m_isBeside = false;
    const float seconds = m_shot.Begin(kind, place);
    CancelCall(&CameraAirport::Reset);
    After(seconds, &CameraAirport::Reset);
}

// ---- Beside an airplane -----------------------------------------------------------------------------------------------------------------
Vec3 CameraAirport::Seen() const {
    const Node& airplane = *m_otherAirplane->node;
    return airplane.Position() + airplane.Forward() * m_middle;
}
// The horizon lies above it by day, and below it where the land is dark.
Vec3 CameraAirport::Beside(float angle) const {
    const Vec3 seen = Seen();
    const auto sky = Sky::Current();
    const float third = Radians(m_lens) / 6, up = glm::mix(-third, third, sky ? glm::smoothstep(0.5f, 1.f, sky->Night()) : 0);
    return AboveGround(seen + Vec3(std::sin(angle), -std::tan(up), std::cos(angle)) * m_far, 4.5f);
}
float CameraAirport::Behind(Vec3 from) const {
    const Node& plane = *m_otherAirplane->node;
    const auto sky = Sky::Current();
    const float night = sky ? sky->Night() : 0;
    const Vec3 way = glm::normalize((plane.Position() - from) * Vec3(1, 0, 1));

    // Three looks past it: at its nose, its middle and its tail.
    constexpr float sees = 900, high = 6;              // metres
    float walls = 0;
    for (float aside : {-0.25f, 0.f, 0.25f}) {
        const Vec3 look = glm::normalize(way + Vec3(way.z, 0, -way.x) * aside);
        const auto wall = Physics::Raycast({from.x, plane.Position().y + high, from.z}, look, sees, OnLayers(Layer::Building));
        if (wall) walls += 1 - 0.8f * wall->distance / sees;
    }

    const float lit = sky ? (1 - night) * -glm::dot(way, sky->ToSun()) : 0, fromAhead = -glm::dot(way, plane.Forward());

    // By day who stands on concrete has no lawn before the airplane.
    float lawn = 0;
    for (float share : {0.4f, 0.7f})
        if (!Ground::IsPaved(glm::mix(from, plane.Position(), share))) lawn += 0.3f * (1 - night);

    // By night a terminal is lit, and wet asphalt shows it twice; grass is black.
    float shines = Ground::IsPaved(from) ? 0.6f * night : 0;
    if (const Vec3 to = m_terminal.value_or(from) - from; glm::length(to) > 1)
        shines += 2 * night * glm::smoothstep(0.6f, 0.95f, glm::dot(way, glm::normalize(to * Vec3(1, 0, 1))));
    return shines - lawn + walls * glm::mix(0.5f, 0.1f, night) + 0.5f * lit + 0.4f * fromAhead - 0.5f * fromAhead * fromAhead;
}
static std::optional<Vec3> NearestHall(Vec3 to) {
    constexpr float within = 40;                       // metres behind the wall at which a gate's bridge begins
    std::optional<Vec3> nearest;
    for (auto& bridge : Node::FindAll<AirportArmIk>()) {
        const Vec3 hall = bridge->node->Position() - bridge->node->Forward() * within;
        if (!nearest || glm::distance(hall, to) < glm::distance(*nearest, to)) nearest = hall;
    }
    return nearest;
}
void CameraAirport::BeginBeside() {
    auto& random = Random::Shared();
    const float size = std::max(TaxiDrive::SizeOf(*m_otherAirplane->node), 25.f), nose = m_otherAirplane->DoorAhead() + 5;
    const auto body = m_otherAirplane->node->Get<Body>();
    m_middle = body && nose > 10 ? nose - body->size.z / 2 : 0;
    m_terminal = NearestHall(m_otherAirplane->node->Position());
    m_isBeside = m_cuts = true;
    m_far = size * random.Range(1.5f, 2.1f);
    m_lens = 2 * Degrees(std::atan(0.36f * size / m_far));
    m_turns = Radians(random.Range(0.8f, 2.f)) * (random.Value() < 0.5f ? -1.f : 1.f);

    struct Place { float angle, worth; };
    std::vector<Place> places;
    constexpr int around = 20;
    for (int i = 0; i < around; ++i) {
        const float angle = 2 * Pi * (float(i) + random.Value()) / around;
        places.push_back({angle, Behind(Beside(angle)) + random.Range(0.f, 0.4f)});
    }
    std::ranges::sort(places, std::greater(), &Place::worth);
    auto free = [&](const Place& place) { return IsFreeView(Beside(place.angle), *m_otherAirplane->node, m_lens); };
    const auto best = std::ranges::find_if(places, free);
    m_angle = (best == places.end() ? places.front() : *best).angle;

    const float seconds = random.Range(6.f, 10.f);
    m_untilLook = best == places.end() ? seconds : 1.5f;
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
        camera->fieldOfView = 45;
        camera->nearClip = 2;
        return;
    }
    if (!m_otherAirplane && m_isBeside) return;        // it has gone: one still looks there until the next one is chosen
    if (!m_otherAirplane) {
        m_shot.Advance(Time::dt);
        const Vec3 middle = m_shot.Middle(), at = OutsideAirplanes(WithinSight(m_shot.Position(), middle));
        const float far = glm::distance(at, middle);
        node->SetPosition(at);
        LookAt(*node, Vec3(0, middle.y - 400, 0));
        camera->fieldOfView = m_shot.FieldOfView(far, 20);
        camera->nearClip = std::max(std::min(far, 1000.f) - 600, 2.f);
        return;
    }
    if ((m_untilLook -= Time::dt) < 0) {
        m_untilLook = 0.5f;
        if (!IsFreeView(node->Position(), *m_otherAirplane->node, m_lens)) BeginBeside();
    }
    m_angle += m_turns * Time::dt;
    constexpr float higher = 0.13f;                    // parts of its distance: more sky than lawn
    node->SetPosition(Beside(m_angle));
    LookAt(*node, Seen() + Vec3(0, higher * m_far, 0));
    camera->fieldOfView = m_lens;
    camera->nearClip = 2;
    if (std::exchange(m_cuts, false)) FarModel::LookAnew();
}

}  // namespace game
