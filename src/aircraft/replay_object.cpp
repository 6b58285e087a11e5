#include "aircraft/replay_object.h"
#include "app/master.h"

namespace game {

COMPONENT(ReplayObject)
RECORD_AS(ObjectFrame, "ObjectFrame, Velmora")

const ObjectFrame* ReplayFrame::Objects::Find(const Ref<Node>& object, size_t place) const {
    for (size_t i = place; i < size(); ++i) if ((*this)[i].first == object) return (*this)[i].second.get();
    for (size_t i = 0; i < std::min(place, size()); ++i) if ((*this)[i].first == object) return (*this)[i].second.get();
    return nullptr;
}

void ReplayObject::AddPendingReplayEvents(const std::string& ReplayEvent) {
    if (Master::Replay) return;
    if (!PendingReplayEvents.empty()) PendingReplayEvents += ";";
    PendingReplayEvents += ReplayEvent;
}
std::shared_ptr<ObjectFrame> ReplayObject::RecordReplayFrame() {
    auto frame = std::make_shared<ObjectFrame>();
    frame->Position = node->Position();
    frame->EulerAngles = ToEuler(node->Rotation());
    frame->Events = std::exchange(PendingReplayEvents, {});
    return frame;
}
void ReplayObject::SetReplayFrame(const ObjectFrame& Frame) {
    if (!node->Active()) node->SetActive(true);
    ReplayObject::InitReplay(Frame);
}
void ReplayObject::Glide(const ObjectFrame& from, const ObjectFrame& to, float t) {
    constexpr float farthest = 50;                     // metres: farther it was not flown, but put
    if (glm::distance(from.Position, to.Position) > farthest) return;
    node->SetPosition(Lerp(from.Position, to.Position, t));
    node->SetRotation(glm::slerp(FromEuler(from.EulerAngles), FromEuler(to.EulerAngles), t));
}
void ReplayObject::InitReplay(const ObjectFrame& Frame) {
    node->SetPosition(Frame.Position);
    node->SetRotation(FromEuler(Frame.EulerAngles));
}

}  // namespace game
