#pragma once
#include "engine/ui/rect.h"

namespace engine {

// Answers for its own size, per axis. Negative values have no say; the highest priority wins, then the largest value.
struct ILayoutElement {
    virtual ~ILayoutElement() = default;
    virtual LayoutSizes Sizes(int axis) const = 0;                       // 0 the width, which is settled before 1 the height is asked
    virtual int Priority() const { return 0; }
};
// Places something once the sizes are known: a group its children, a fitter itself.
struct ILayoutController {
    virtual ~ILayoutController() = default;
    virtual void Place(int axis) = 0;
    virtual bool PlacesChildren() const { return true; }
};

class LayoutElement : public Component, public ILayoutElement {
public:
    void Set(int axis, LayoutSizes sizes);                               // negative: no say
    bool IgnoresLayout() const { return ignoreLayout_; }                 // the group leaves it where it is
    LayoutSizes Sizes(int axis) const override;
    int Priority() const override { return priority_; }
protected:
    void OnEnable() override;
    void OnDisable() override;
private:
    bool ignoreLayout_ = false;
    int priority_ = 1;
    float minWidth_ = -1, minHeight_ = -1, preferredWidth_ = -1, preferredHeight_ = -1, flexibleWidth_ = -1, flexibleHeight_ = -1;
    FIELDS(ignoreLayout_, priority_, minWidth_, minHeight_, preferredWidth_, preferredHeight_, flexibleWidth_, flexibleHeight_)
};

ENUM(Align, Start, Center, End)

class LayoutGroup : public Component, public ILayoutElement, public ILayoutController {
public:
    Vec4 Padding() const { return padding; }                             // left, bottom, right, top
    void SetPadding(Vec4 padding);
    Vec2 Spacing() const { return spacing; }
    void SetSpacing(Vec2 spacing);
    void Changed();                                                      // lays it out anew, once, before the next drawing
    virtual bool GivesSize(int axis) const { return true; }              // to its children, or only a place
protected:
    std::vector<RectTransform*> Items() const;                           // active children that take part, in order
    // from the left or top edge; below 0: keeps its size
    void SetChild(RectTransform& child, int axis, float fromStart, float size = -1) const;
    float PaddingAt(int axis) const { return axis ? padding.w : padding.x; }                 // before the first
    float PaddingOf(int axis) const { return axis ? padding.y + padding.w : padding.x + padding.z; }
    static float Surplus(Align align, float room) { return room > 0 && align != Align::Start ? align == Align::End ? room : room / 2 : 0; }
    void OnEnable() override;
    void OnDisable() override;
    Vec4 padding{0};
    Vec2 spacing{0};
    Align alignX = Align::Start, alignY = Align::Start;                  // y: start is the top
    FIELDS(padding, spacing, alignX, alignY)
};

class LinearLayout : public LayoutGroup {
public:
    LayoutSizes Sizes(int axis) const override;
    void Place(int axis) override;
    bool GivesSize(int axis) const override { return axis ? controlHeight : controlWidth; }
protected:
    virtual int Axis() const = 0;
    LayoutSizes ChildSizes(const RectTransform& child, int axis) const;
    bool Expands(int axis) const { return axis ? expandHeight : expandWidth; }
    bool controlWidth = true, controlHeight = true;                      // children get the sizes they ask for; off: they keep theirs
    bool expandWidth = false, expandHeight = false;                      // and share what is left
    bool reverse = false;
    FIELDS(controlWidth, controlHeight, expandWidth, expandHeight, reverse)
};
class HorizontalLayout : public LinearLayout { protected: int Axis() const override { return 0; } };
class VerticalLayout : public LinearLayout { protected: int Axis() const override { return 1; } };

class GridLayout : public LayoutGroup {
public:
    Vec2 CellSize() const { return cellSize_; }
    int Columns() const { return columns_; }                             // as it is set: 0 as many as fit
    LayoutSizes Sizes(int axis) const override;
    void Place(int axis) override;
private:
    int Across(int count, float width) const;
    Vec2 cellSize_{100};
    int columns_ = 0, rows_ = 0;                                         // 0: as many as fit
    FIELDS(cellSize_, columns_, rows_)
};

// Makes its own rectangle as large as what is in it, unless it stands in a group that does.
class SizeFitter : public Component, public ILayoutController {
public:
    INNER_ENUM(Fit, Free, Min, Preferred)
    void SetFit(Fit width, Fit height);
    void Place(int axis) override;
    bool PlacesChildren() const override { return false; }
protected:
    void OnEnable() override;
private:
    bool GroupSizes(int axis) const;
    Fit width_ = Fit::Free, height_ = Fit::Free;
    float maxWidth_ = 0, maxHeight_ = 0;                                 // 0: no limit
    FIELDS(width_, height_, maxWidth_, maxHeight_)
};

// Fills its canvas, less what the device's cut-outs and round corners take.
class SafeArea : public Component, public ILayoutController {
public:
    void Place(int axis) override;
    bool PlacesChildren() const override { return false; }
protected:
    void OnEnable() override;
private:
    void Changed();
protected:
    bool left = true, right = true, top = true, bottom = true;
    FIELDS(left, right, top, bottom)
};

struct Layout {
    static void Mark(const RectTransform& rect);                         // its topmost group is laid out once, before the next drawing
    static void RebuildNow(RectTransform& rect);                         // it and all below
    static LayoutSizes SizesOf(const RectTransform& rect, int axis);     // what it would like; also of a template that was never created
    static bool RunMarked();                                             // false when there was nothing to do

private:
    static void Place(RectTransform& rect, int axis, bool all);
};

}  // namespace engine
