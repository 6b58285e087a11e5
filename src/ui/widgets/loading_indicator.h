#pragma once
#include "engine/engine.h"

namespace game {

// A picture that turns while something loads.
class LoadingIndicator : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override { m_tween.Kill(); }
private:
    float m_duration = 2;                                                 // seconds a turn
    Ref<Graphic> m_image;
    Tween m_tween;
    FIELDS(m_duration, m_image)
};

}  // namespace game
