#pragma once
#include "engine/engine.h"

namespace game {

// What one object of a flight was like at one moment. Each kind of object records a kind of its own.
struct ObjectFrame : Record {
    Vec3 Position{0}, EulerAngles{0};                                    // in the world; degrees
    std::string Events;                                                  // since the frame before, joined by ";"
    FIELDS(Position, EulerAngles, Events)
};

// One recorded moment: all objects that were there, in the order in which they began. There are thousands of these, so they are small.
struct ReplayFrame {
    struct Objects : std::vector<std::pair<Ref<Node>, std::shared_ptr<ObjectFrame>>> {
        // Null: it was not there. Quick where the search begins at its place.
        const ObjectFrame* Find(const Ref<Node>& object, size_t place = 0) const;
    };
    Objects ObjectFrames;
    std::shared_ptr<const std::vector<std::string>> Names;               // of those objects: some may be gone by now
};

// Whatever a replay has to show again derives from it. It gets only frames of its own kind back.
class ReplayObject : public Component {
public:
    static inline Event<Node&> Started;                                  // the running level hears it, and records that object from now on

    std::string PendingReplayEvents;                                     // for the next frame, joined by ";"
    void AddPendingReplayEvents(const std::string& ReplayEvent);         // ignored while a replay plays

    virtual std::shared_ptr<ObjectFrame> RecordReplayFrame();
    virtual void SetReplayFrame(const ObjectFrame& Frame);               // the next one of a replay that plays
    // what is drawn until the next frame; t from 0 to 1
    virtual void ShowBetween(const ObjectFrame& from, const ObjectFrame& to, float t) {}
    virtual void InitReplay(const ObjectFrame& Frame);                   // a replay starts here, or jumps here
    virtual void InitTimeTravel(const ObjectFrame& frame) { InitReplay(frame); }     // a live flight goes on from here

protected:
    void Glide(const ObjectFrame& from, const ObjectFrame& to, float t);             // its place and rotation
    void OnStart() override { Started(*node); }                          // who overrides it calls it first
};

}  // namespace game
