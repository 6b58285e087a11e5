#pragma once
#include "engine/engine.h"

namespace game {

// Blinks: the lamp is the node's first child, or another one.
class LightIntermittence : public Component {
protected:
    void OnStart() override;
    void OnUpdate() override;
private:
    // seconds between two changes; that it shines, when that is not the same
    float every = 0.5f, lit = 0;
    Ref<Node> lamp;
    double nextTime = 0;
    FIELDS(every, lit, lamp)
};

}  // namespace game
