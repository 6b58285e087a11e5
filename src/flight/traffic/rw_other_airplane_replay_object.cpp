#include "flight/traffic/rw_other_airplane_replay_object.h"

#include "flight/traffic/rw_other_airplane.h"

namespace game {

COMPONENT(RW_OtherAirplaneReplayObject, ReplayObject)
RECORD_AS(RW_OtherAirplaneObjectFrame, "RW_OtherAirplaneObjectFrame, Velmora")

std::shared_ptr<ObjectFrame> RW_OtherAirplaneReplayObject::RecordReplayFrame() {
    auto frame = std::make_shared<RW_OtherAirplaneObjectFrame>();
    const auto airplane = node->Get<RW_OtherAirplane>();
    const Node& model = airplane && airplane->AirplaneModel ? *airplane->AirplaneModel : *node;
    frame->gear = airplane && airplane->AirplaneGears && airplane->AirplaneGears->ActiveSelf();
    frame->Position = node->Position(), frame->EulerAngles = ToEuler(model.Rotation());
    frame->Events = std::exchange(PendingReplayEvents, {});
    return frame;
}
void RW_OtherAirplaneReplayObject::InitReplay(const ObjectFrame& frame) {
    if (auto airplane = node->Get<RW_OtherAirplane>()) {
        airplane->SetEnabled(false);
        airplane->SetColliders(false);
        airplane->Show(true, true);
    }
    if (auto agent = node->Get<AircraftAgent>()) agent->SetEnabled(false);
    Take(frame);
}
void RW_OtherAirplaneReplayObject::SetReplayFrame(const ObjectFrame& frame) {
    if (!node->ActiveSelf()) node->SetActive(true);
    Take(frame);
}
void RW_OtherAirplaneReplayObject::ShowBetween(const ObjectFrame& from, const ObjectFrame& to, float t) { node->SetPosition(Lerp(from.Position, to.Position, t)); }
void RW_OtherAirplaneReplayObject::Take(const ObjectFrame& frame) {
    auto* then = dynamic_cast<const RW_OtherAirplaneObjectFrame*>(&frame);
    auto airplane = node->Get<RW_OtherAirplane>();
    if (!then || !airplane) return;
    node->SetPosition(then->Position);
    node->SetRotation(FromEuler({0, then->EulerAngles.y, 0}));
    if (airplane->AirplaneModel) airplane->AirplaneModel->SetRotation(FromEuler(then->EulerAngles));
    if (airplane->AirplaneGears && airplane->AirplaneGears->ActiveSelf() != then->gear) airplane->Show(true, then->gear);
}

}  // namespace game
