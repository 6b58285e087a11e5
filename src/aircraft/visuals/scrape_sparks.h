#pragma once
#include "engine/engine.h"

namespace game {

// Wherever the airplane slides on something else than its wheels sparks fly from concrete, and dust from the land:
// as many as the graphics quality bears, at the lowest none.
class ScrapeSparks : public Component, public TouchListener {
public:
    void OnContact(Collider& other, std::span<const Vec3> points, Vec3 relativeVelocity) override;
private:
    Ref<ParticleSystem> m_sparks, m_dust;
    FIELDS(m_sparks, m_dust)
};

}  // namespace game
