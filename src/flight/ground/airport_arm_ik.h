#pragma once
#include "aircraft/replay_object.h"

namespace game {

// A gate's jet bridge: it turns, reaches out, tilts to the height of a door, and turns its cab to the airplane's side. Its few joints have
// only one pose for each door, so nothing has to be searched. The sun draws its shadow.
class AirportArmIk : public ReplayObject {
public:
    std::string m_taxiwayPointID;                                        // of its gate

    void SetGoal(const Ref<Node>& door) { m_ikGoal = door; }             // a child of the airplane
    void SetObjToTargetAnim(Callback<> finished);                        // goes there. Ignored while it moves
    void Reset();                                                        // drawn in at once; who waits for it waits for ever
    Vec3 DoorPosition() const { return m_door->Position(); }

    std::shared_ptr<ObjectFrame> RecordReplayFrame() override;
    void SetReplayFrame(const ObjectFrame& frame) override;
    void InitReplay(const ObjectFrame& frame) override;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    struct Pose { float turn = 0, reach = 0, tilt = 0, cab = 0; };       // degrees, metres, degrees, degrees: all as its root sees them
    Pose Goal() const;
    void Take(const Pose& pose);

    std::vector<Ref<Node>> m_armParts;                                   // it turns; it tilts; the end of what slides out
    // the cab, and what stands on the ground. They follow these places:
    Ref<Node> m_door, m_wheel, m_wheelSupport;
    Ref<Node> m_doorNull, m_wheelSupportNull, m_wheelNull;
    Ref<Node> m_movingArm;                                               // what slides out
    float m_length = 20, m_fixed = 7, m_height = 4.2f;                   // metres: of what slides; before it; of the floor
    Pose m_now, m_rest, m_goal;
    Ref<Node> m_ikGoal;
    Callback<> m_ikAnimFinished;
    bool m_ikAnimInPlaying = false;
    FIELDS(m_taxiwayPointID, m_armParts, m_door, m_wheel, m_wheelSupport, m_doorNull, m_wheelSupportNull, m_wheelNull, m_movingArm)
};

struct ObjectFrameArm : ObjectFrame {
    float turn = 0, reach = 0, tilt = 0, cab = 0;
    FIELDS(BASE(ObjectFrame), turn, reach, tilt, cab)
};

}  // namespace game
