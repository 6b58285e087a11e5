#pragma once
#include "engine/draw/camera.h"
#include "engine/engine.h"

namespace game {

// A layer of clouds from horizon to horizon. It stays around the camera, finest where one looks from near, while its heaps drift over the
// land with the wind. Its node's height is that of the layer. Where there are few clouds it begins behind the single ones.
class CloudDeck : public Component {
public:
    static constexpr int Layer = 14;                   // wet ground does without it: it mirrors the sky's grey anyhow
    void Show(float cover, float alpha);               // how much of the sky: 0 to 1, closed; how much one sees of it
    void Fade(float alpha);
private:
    void OnCreate() override;
    void OnLateUpdate() override;
    std::shared_ptr<Material> m_closed, m_broken;      // nothing is seen through the first, so what lies behind it costs nothing
    std::shared_ptr<Mesh> m_fine, m_coarse, m_far;
    float m_cover = 1, m_alpha = 1;
    Ref<MeshRenderer> m_renderer;
    FIELDS(m_closed, m_broken)
};

}  // namespace game
