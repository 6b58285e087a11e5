#pragma once
#include "engine/engine.h"

namespace game {

// The soft shadow below the player's airplane, near the ground; and the spray of rain there.
class ShadowFollowPlane : public Component {
public:
    void OnLateUpdate() override;                                        // a replay calls it after a jump, too
protected:
    void OnCreate() override;
private:
    void Hide();
    Vec3 Offset{0}, scale{1};
    Ref<MeshRenderer> renderer;
    Ref<Node> m_rainParticles;
    FIELDS(Offset, m_rainParticles)
};

}  // namespace game
