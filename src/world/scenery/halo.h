#pragma once
#include "engine/draw/camera.h"
#include "engine/engine.h"

namespace game {

// The glow of a lamp, or of all that a renderer on the same node draws. What it lights is a Light's business.
class Halo : public Component {
public:
    Color color{1, 0.95f, 0.85f};
    float size = 1;                                    // half its width, metres
    Vec3 way{0, 1, 0};                                 // from where one sees it: upwards is everywhere
    std::shared_ptr<Material> material;                // of the shader "light"
    FIELDS(color, size, way, material)
protected:
    void OnCreate() override;
    void OnEnable() override { if (m_renderer) m_renderer->visible = true; }
    void OnDisable() override { if (m_renderer) m_renderer->visible = false; }
private:
    Ref<MeshRenderer> m_renderer;
};

}  // namespace game
