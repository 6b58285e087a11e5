#pragma once
#include "engine/ui_kit.h"

namespace game {

// The part of a canvas where contents go: all of it, less what the device's cut-outs and corners take at the sides.
class RenderArea : public SafeArea {
public:
    RenderArea() { top = bottom = false; }
    static RectTransform& Of(Canvas& canvas);                            // its child "RenderArea", made when missing
};

// Reaches back into the margins that the render area above it leaves free: for a page's background.
class ReverseRenderArea : public Component {
public:
    void Reverse();
protected:
    void OnEnable() override;
private:
    INNER_ENUM(ReverseMargins, ALL, LEFT, RIGHT)
    ReverseMargins m_reverseMargins = ReverseMargins::ALL;
    FIELDS(m_reverseMargins)
    float m_left = 0, m_right = 0;                                       // how far it reaches now, units
};

}  // namespace game
