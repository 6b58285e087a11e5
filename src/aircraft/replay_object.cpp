#include "aircraft/replay_object.h"
#include "app/master.h"

namespace game {

COMPONENT(ReplayObject)
RECORD_AS(ObjectFrame, "ObjectFrame, Velmora")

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
void ReplayObject::InitReplay(const ObjectFrame& Frame) {
    node->SetPosition(Frame.Position);
    node->SetRotation(FromEuler(Frame.EulerAngles));
}

}  // namespace game
