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
    float m_every = 0.5f, m_lit = 0;
    Ref<Node> m_lamp;
    double m_nextTime = 0;
    FIELDS(m_every, m_lit, m_lamp)
};

}  // namespace game
