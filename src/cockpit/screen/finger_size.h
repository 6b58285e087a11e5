#pragma once
#include "engine/engine.h"

namespace game {

// On a phone the cockpit grows, as far as there is room beside its panels: thumbs fly the airplane. Beside its Canvas.
class FingerSize : public Component {
public:
    static bool OnPhone() { return Fingertip() > 96; }                   // the places of a chooser are that high
    static float Grows();                                                // 1: as drawn
protected:
    void OnEnable() override;
    void OnDisable() override { Screen::changed.Remove(this, &FingerSize::Fit); }
private:
    void Fit();
    // units of a canvas that doesn't grow; 0 where the screen's size isn't known
    static float Fingertip();
};

// Where something stands on a phone, how large it is there, and how far apart its children are.
class OnPhone : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override { Screen::changed.Remove(this, &OnPhone::Fit); }
private:
    void Fit();
    std::optional<Vec2> m_position, m_size, m_elsewherePosition, m_elsewhereSize;    // the last two are its own ones
    std::optional<float> m_spacing, m_elsewhereSpacing;
    FIELDS(m_position, m_size, m_spacing)
};

}  // namespace game
