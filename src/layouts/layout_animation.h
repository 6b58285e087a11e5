#pragma once
#include "layouts/adapters/adapter.h"

namespace game {

class DynamicLayout;

// Where an element lies: units from the upper left corner of its list, y down.
struct ElementRect {
    float x = 0, y = 0, width = 0, height = 0;
    friend bool operator==(const ElementRect&, const ElementRect&) = default;
    FIELDS(x, y, width, height)
};

// An element that has a view now.
struct DynamicLayoutCreatedElement {
    int position = -1;
    Ref<RectTransform> uiRect;
};

enum class DynamicLayoutAnimationMode { Show, Hide };

// How a list comes and goes. It gets no touches meanwhile. The token is cancelled when the list has gone: see LayoutMotion.
class DynamicLayoutAnimation : public Component {
public:
    virtual Task<> Play(Ref<DynamicLayout> layout, AdapterRef adapter, DynamicLayoutAnimationMode mode, Token token) = 0;
};

// One element of a list that changes its order: moved, new, or gone. Of one that is gone it is a copy, which the list destroys at the end.
struct DynamicLayoutReorderElement {
    enum ReorderType { Normal, Added, Removed };
    ReorderType type = Normal;
    Ref<RectTransform> uiRect;
    int originalPosition = -1, targetPosition = -1;
    ElementRect originalRect, targetRect;                                // all zero where there is none
};
using DynamicLayoutReorder = std::vector<DynamicLayoutReorderElement>;

class DynamicLayoutReorderAnimation : public Component {
public:
    virtual Task<> Play(Ref<DynamicLayout> layout, DynamicLayoutReorder elements, Token token) = 0;
protected:
    static Vec2 GetAnchoredPosition(const ElementRect& rect, const RectTransform& uiRect);               // from the upper left
};

struct DynamicLayoutAnimationLibrary {                                   // each may be missing
    Ref<DynamicLayoutAnimation> showAnimation, hideAnimation;
    Ref<DynamicLayoutReorderAnimation> reorderAnimation;
    FIELDS(showAnimation, hideAnimation, reorderAnimation)
};

// What the animations of lists are made of. They run on game time and end with Cancelled once their token is cancelled.
struct LayoutMotion {
    using Step = std::function<void(float)>;
    static Curve Straight() { return Curve::Linear(0, 0, 1, 1); }
    static Task<> Run(float seconds, Curve easing, Token token, Step step);               // each frame, with the eased value; at last 1
    static Task<> Wait(float seconds, Token token);                      // whole milliseconds; not at all for 0 or less
    static Task<> WaitFrame(Token token);
    static Task<> All(std::vector<Task<>> tasks);                        // until the last one has ended
};

}  // namespace game
