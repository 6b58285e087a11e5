#pragma once
#include "engine/core/math.h"
#include "engine/scene/node.h"

namespace engine {

struct LayoutSizes { float min = 0, preferred = 0, flexible = 0; };

// The place of a UI node: anchored to parts of its parent's rectangle, y up. Sizes can be asked at any time, also of a
// template that was never created.
class RectTransform : public Component, public Placer {
public:
    RectTransform();
    static RectTransform& Of(Node& node);                                // made when missing
    Vec2 AnchorMin() const { return anchorMin_; }                        // parts of the parent, 0 to 1
    Vec2 AnchorMax() const { return anchorMax_; }
    Vec2 Pivot() const { return pivot_; }
    Vec2 AnchoredPosition() const { return position_; }                  // pivot, from the anchors
    Vec2 SizeDelta() const { return size_; }                             // size, beyond the distance between the anchors
    void SetAnchors(Vec2 min, Vec2 max);                                 // keeps position and size delta
    void SetPivot(Vec2 pivot);
    void SetAnchoredPosition(Vec2 position);
    void SetSizeDelta(Vec2 size);
    Vec2 OffsetMin() const;                                              // lower left corner from the lower anchor
    Vec2 OffsetMax() const;
    void SetOffsets(Vec2 min, Vec2 max);

    const Rect& LocalRect() const;                                       // in its own units: the pivot is 0, 0
    Vec2 Size() const { return LocalRect().Size(); }
    void SetSize(int axis, float size);                                  // 0 width, 1 height; keeps the anchors
    void SetInset(int axis, bool farEdge, float inset, float size);      // from an edge of the parent: anchors move to that edge
    void WorldCorners(Vec3 (&corners)[4]) const;                         // lower left, upper left, upper right, lower right
    bool ScreenToLocal(Vec2 pixels, Vec2& local) const;                  // false when it is too thin to be hit

    static constexpr float shadow = 100;                                 // units that a graphic may reach beyond its rectangle
    const Rect& Reach() const;                                           // where anything of it and of all below it can show, own units

    Event<> sizeChanged;                                                 // before the next drawing, when all sizes are settled
    Event<> parentChanged;

private:
    friend class UI;
    friend struct Layout;
    void OnEnable() override;
    void OnDisable() override;
    Vec3 LocalPosition() const override;                                 // what the anchors make of it
    void SetLocalPosition(Vec3 position) override;
    void Moved() override;
    void MovedByItself() override;
    void Regrouped() override;
    Rect ParentRect() const;
    void Set(Vec2& field, Vec2 value, bool mayResize);
    static void ForgetReach(const Node* from);                           // of it and of all above

    Vec2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f}, position_{0}, size_{100};
    FIELDS(anchorMin_, anchorMax_, pivot_, position_, size_)

    mutable Rect rect_;                                                  // right while the node's place in the world is
    Vec2 known_{-1}, laidOut_{-1};                                       // its size when all was told of it; as the last layout left it
    bool listed_ = false, marked_ = false;                               // its size may have changed; it waits for layout
    const Node* parent_ = nullptr;                                       // when all was told of it
    struct { uint32_t pass = 0; LayoutSizes sizes; } asked_[2];          // what it would like, as found in a layout
    mutable Rect reach_;
    mutable bool reachKnown_ = false;                                    // then that of all below it is, too
};

}  // namespace engine
