#pragma once
#include "engine/draw/swarm.h"

namespace engine {

// The ribbon that something leaves behind in the air: condensation at a wing tip, smoke, fuel.
class TrailRenderer : public Swarm {
public:
    float seconds = 2;                                                   // until a piece of it has faded
    float startWidth = 0.3f, endWidth = 1;                               // metres: at the node, and once it has faded
    Color color{1, 1, 1, 0.5f};                                          // at the node; of all of it at once
    // off: what is there fades, and nothing follows. Disabled, all is gone
    bool emitting = true;
    void Clear() { points_.clear(); }
    FIELDS(seconds, startWidth, endWidth, color, emitting)
    METHODS(Clear)

protected:
    void OnDisable() override { Swarm::OnDisable(), Clear(); }
    void OnLateUpdate() override;
    void Fill() override;

private:
    struct Point { Vec3 at; float age, along; bool end; };               // metres along the whole; `end`: nothing leads on from here
    std::vector<Point> points_;                                          // the oldest first; the last one stays at the node
    Vec3 last_{0};
    bool drawing_ = false;
};

}  // namespace engine
