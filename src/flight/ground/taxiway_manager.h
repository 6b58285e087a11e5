#pragma once
#include "engine/engine.h"

namespace game {

// A place of an airport's ways.
class TaxiwayPoint {
public:
    std::string ID;
    Vec3 Position{0};
    Quat Rotation{1, 0, 0, 0};                                           // of an airplane that stands there
};

// The ways and gates of the airport in the scene.
class TaxiwayManager : public Component {
public:
    static inline Ref<TaxiwayManager> instance;                          // none where the airport has none
    // Places in the scene; empty: there is no way.
    std::vector<Vec3> GetTakeoffPath(const std::string& runway, Vec3 start) { return {}; }
    std::vector<Vec3> GetLandingPath(const std::string& runway, Vec3 start, Vec3 destination, Vec3 forward) { return {}; }
    std::shared_ptr<TaxiwayPoint> LockFreeGate() { return {}; }          // null: all are taken
    Ref<Node> ExtendArm(const std::vector<Ref<Node>>& doorTargets, const std::shared_ptr<TaxiwayPoint>& gate, Callback<> finished) { return {}; }
};

}  // namespace game
