#pragma once
#include "engine/ui_kit.h"

namespace game {

// The part of a canvas where contents go: all of it, less what the device's cut-outs take at the sides.
class RenderArea : public Component {
public:
    static RectTransform& Of(Canvas& canvas);                            // its child "RenderArea", made when missing
    static void Fit(RectTransform& area, Vec2 safePixels, Vec2 offsetPixels = Vec2(0));   // all of its parent, less the margins
};

// Fits any rectangle in the same way.
class ResizeToSafeArea : public Component {
protected:
    void OnStart() override;
};

// Reaches back into the margins that the render area above it leaves free: for a page's background.
class ReverseRenderArea : public Component {
public:
    void Reverse();
protected:
    void OnStart() override;
private:
    Routine ReverseWhenLaidOut();
    INNER_ENUM(ReverseMargins, ALL, LEFT, RIGHT)
    ReverseMargins m_reverseMargins = ReverseMargins::ALL;
    FIELDS(m_reverseMargins)
};

}  // namespace game
