#include "flight/ground/airport_arm_ik.h"

#include "world/rw_main.h"

namespace game {

COMPONENT(AirportArmIk, ReplayObject)
RECORD_AS(ObjectFrameArm, "ObjectFrameArm, Velmora")

static Vec3 Local(const Node& of, Vec3 world) { return glm::inverse(of.Rotation()) * (world - of.Position()); }
static float Heading(Vec3 way) { return Degrees(std::atan2(way.x, way.z)); }

void AirportArmIk::OnCreate() {
    m_fixed = m_movingArm->LocalPosition().z;
    m_length = m_armParts.back()->LocalPosition().z;
    m_height = Local(*node, m_armParts.front()->Position()).y;
    m_rest = m_now = {.reach = m_length * m_movingArm->LocalScale().z};
}
void AirportArmIk::OnStart() { if (RW_Main::Activity && !RW_Main::Activity->isChallenge()) ReplayObject::OnStart(); }

// The cab stops a hand's width before the airplane's side.
AirportArmIk::Pose AirportArmIk::Goal() const {
    const Node& plane = m_ikGoal->Parent() ? *m_ikGoal->Parent() : *m_ikGoal;
    Vec3 side = plane.Right();
    if (glm::dot(side, m_door->Position() - m_ikGoal->Position()) < 0) side = -side;
    const float depth = m_door->Children().empty() ? 2 : m_door->Children().front()->LocalPosition().z;
    const Vec3 way = Local(*node, m_ikGoal->Position() + side * depth * 0.9f) - Local(*node, m_armParts.front()->Position());
    const float flat = std::hypot(way.x, way.z), high = Local(*node, m_ikGoal->Position()).y - m_height;
    return {.turn = Heading(way),
        .reach = glm::clamp(std::hypot(flat, high) - m_fixed, m_rest.reach, m_length),
        .tilt = -Degrees(std::atan2(high, flat)),
        .cab = Heading(glm::inverse(node->Rotation()) * -side)};
}

void AirportArmIk::Take(const Pose& pose) {
    m_now = pose;
    m_armParts[0]->SetLocalEuler({0, pose.turn, 0});
    m_armParts[1]->SetLocalEuler({pose.tilt, 0, 0});
    m_movingArm->SetLocalScale({1, 1, pose.reach / m_length});
    m_door->SetPosition(m_doorNull->Position());
    m_door->SetLocalEuler({0, pose.cab, 0});
    const Vec3 leg = Local(*node, m_wheelSupportNull->Position());
    m_wheelSupport->SetLocalPosition(leg);
    m_wheelSupport->SetLocalEuler({0, pose.turn, 0});
    m_wheelSupport->SetLocalScale({1, leg.y / m_height, 1});             // as long as it takes
    m_wheel->SetLocalPosition({leg.x, m_height, leg.z});
    m_wheel->SetLocalEuler({0, pose.turn, 0});
}

void AirportArmIk::SetObjToTargetAnim(Callback<> finished) {
    if (m_ikAnimInPlaying || !m_ikGoal) return;
    Reset();
    m_ikAnimFinished = std::move(finished);
    m_goal = Goal();
    m_ikAnimInPlaying = true;
}
void AirportArmIk::Reset() {
    m_ikAnimInPlaying = false;
    m_ikAnimFinished = {};
    Take(m_rest);
}

// One after the other, as its driver does it.
void AirportArmIk::OnUpdate() {
    if (!m_ikAnimInPlaying) return;
    if (!m_ikGoal) return Reset();
    constexpr float turns = 9, slides = 1.4f, tilts = 3, squares = 30;   // degrees/s, m/s
    const float dt = Time::dt;
    Pose next = m_now;
    auto go = [&](float& value, float to, float speed, bool angle) {
        const float way = angle ? WrapAngle(to - value) : to - value;
        if (std::abs(way) < 1e-3f) return true;
        value += glm::clamp(way, -speed * dt, speed * dt);
        return false;
    };
    const bool there = go(next.turn, m_goal.turn, turns, true) && go(next.reach, m_goal.reach, slides, false) &&
        go(next.tilt, m_goal.tilt, tilts, true) && go(next.cab, m_goal.cab, squares, true);
    if (WrapAngle(next.turn - m_now.turn) != 0) next.cab = next.turn;    // until then the cab looks ahead
    Take(next);
    if (!there) return;
    m_ikAnimInPlaying = false;
    std::exchange(m_ikAnimFinished, {})();
}

// ---- In a replay ------------------------------------------------------------------------------------------------------------------------
std::shared_ptr<ObjectFrame> AirportArmIk::RecordReplayFrame() {
    auto frame = std::make_shared<ObjectFrameArm>();
    frame->turn = m_now.turn;
    frame->reach = m_now.reach;
    frame->tilt = m_now.tilt;
    frame->cab = m_now.cab;
    return frame;
}
void AirportArmIk::SetReplayFrame(const ObjectFrame& frame) {
    if (auto* then = dynamic_cast<const ObjectFrameArm*>(&frame)) Take({then->turn, then->reach, then->tilt, then->cab});
}
void AirportArmIk::InitReplay(const ObjectFrame& frame) {
    Reset();
    SetReplayFrame(frame);
}

}  // namespace game
