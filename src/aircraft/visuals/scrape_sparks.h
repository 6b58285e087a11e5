#pragma once
#include "engine/engine.h"

namespace game {

// Metal on concrete: sparks fly wherever the airplane slides on something else than its wheels.
class ScrapeSparks : public Component, public TouchListener {
public:
    void OnContact(Collider& other, std::span<const Vec3> points, Vec3 relativeVelocity) override;
private:
    Ref<ParticleSystem> sparks;
    FIELDS(sparks)
};

}  // namespace game
