#pragma once
#include "engine/engine.h"

namespace game {

// What one object of a flight was like at one moment. Each kind of object records a kind of its own.
struct ObjectFrame : Record {
    Vec3 Position{0}, EulerAngles{0};                                    // in the world; degrees
    std::string Events;                                                  // since the frame before, joined by ";"
    FIELDS(Position, EulerAngles, Events)
};

// One recorded moment: all objects that were there.
struct ReplayFrame {
    OrderedMap<Ref<Node>, std::shared_ptr<ObjectFrame>> ObjectFrames;
    std::vector<std::string> Names;                                      // of those objects, in their order: some may be gone by now
};

// Whatever a replay has to show again derives from it. It gets only frames of its own kind back.
class ReplayObject : public Component {
public:
    static inline Event<Node&> Started;                                  // the running level hears it, and records that object from now on

    std::string PendingReplayEvents;                                     // for the next frame, joined by ";"
    void AddPendingReplayEvents(const std::string& ReplayEvent);         // ignored while a replay plays

    virtual std::shared_ptr<ObjectFrame> RecordReplayFrame();
    virtual void SetReplayFrame(const ObjectFrame& Frame);               // the next one of a replay that plays
    virtual void InitReplay(const ObjectFrame& Frame);                   // a replay starts here, or jumps here
    virtual void InitTimeTravel(const ObjectFrame& frame) { InitReplay(frame); }     // a live flight goes on from here

protected:
    void OnStart() override { Started(*node); }                          // who overrides it calls it first
};

}  // namespace game
