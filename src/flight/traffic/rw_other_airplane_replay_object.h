#pragma once
#include "aircraft/replay_object.h"

namespace game {

// Records another airplane, and moves it in a replay, in which it does nothing by itself.
class RW_OtherAirplaneReplayObject : public ReplayObject {
public:
    std::shared_ptr<ObjectFrame> RecordReplayFrame() override;
    void SetReplayFrame(const ObjectFrame& frame) override;
    void InitReplay(const ObjectFrame& frame) override;
    void ShowBetween(const ObjectFrame& from, const ObjectFrame& to, float t) override;
    void InitTimeTravel(const ObjectFrame& frame) override;
private:
    void Take(const ObjectFrame& frame);
};

struct RW_OtherAirplaneObjectFrame : ObjectFrame {
    bool gear = false;                                                   // its legs are out
    bool shown = true;                                                   // it was near enough to be seen
    FIELDS(BASE(ObjectFrame), gear, shown)
};

}  // namespace game
