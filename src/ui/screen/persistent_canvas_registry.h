#pragma once
#include "engine/ui_kit.h"

namespace game {

// The two canvases that outlive scenes.
struct PersistentCanvasRegistry { static inline Ref<Canvas> Scaled, NonScaled; };

// Puts them there, from the first scene.
class PersistentCanvasRegistrar : public Component {
protected:
    void OnCreate() override {
        node->KeepAcrossLoads();
        PersistentCanvasRegistry::Scaled = m_scaled;
        PersistentCanvasRegistry::NonScaled = m_nonScaled;
    }
private:
    Ref<Canvas> m_scaled, m_nonScaled;
    FIELDS(m_scaled, m_nonScaled)
};

}  // namespace game
