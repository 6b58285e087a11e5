#pragma once
#include "engine/engine.h"

namespace game {

// The soft darkness under the player's airplane, near the ground; and the spray of rain there.
class ShadowFollowPlane : public Component {
protected:
    void OnCreate() override;
    void OnLateUpdate() override;
private:
    void Show(bool on);
    Vec3 m_Offset{0}, m_scale{1};
    Ref<MeshRenderer> m_renderer;
    Ref<ParticleSystem> m_rainParticles;
    FIELDS(m_Offset, m_rainParticles)
};

// The shadow that the sun throws of the player's airplane, farther away than the renderer's own shadows reach. Its shape is a picture of
// the airplane from above, each part of which lies where the light meets the ground, on hills and at any angle.
class CharacterShadow : public Component {
public:
    static constexpr float highest = 300;                                // metres, from which it throws one
protected:
    void OnCreate() override;
    void OnLateUpdate() override;
private:
    float Strength(Vec3 toSun) const;                                    // 0 to 1
    float m_size = 40;                                                   // metres, of the picture
    std::shared_ptr<Mesh> m_mesh;
    Ref<MeshRenderer> m_renderer;
    FIELDS(m_size)
};

}  // namespace game
