#pragma once
#include "engine/ui/graphic.h"

#include <functional>

namespace engine {

struct LayoutSizes { float min = 0, preferred = 0, flexible = 0; };

// Answers for its own size, per axis. Negative values have no say; the highest priority wins, then the largest value.
struct ILayoutElement {
    virtual ~ILayoutElement() = default;
    virtual LayoutSizes Sizes(int axis) const = 0;                       // called for the width first, children before parents
    virtual int Priority() const { return 0; }
};
// Places something after the sizes are known: a group its children, a fitter itself.
struct ILayoutController { virtual ~ILayoutController() = default; virtual void Place(int axis) = 0; };

class LayoutElement : public Component, public ILayoutElement {
public:
    void Set(int axis, LayoutSizes sizes);                               // negative: no say
    bool ignoreLayout = false;
    int priority = 1;
    LayoutSizes Sizes(int axis) const override;
    int Priority() const override { return priority; }
    float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1, flexibleHeight = -1;
    FIELDS(ignoreLayout, priority, minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight)
protected:
    void OnEnable() override;
    void OnDisable() override;
};

ENUM(Align, Start, Center, End)

class LayoutGroup : public Component, public ILayoutElement, public ILayoutController {
public:
    Vec4 Padding() const { return padding; }                             // left, bottom, right, top
    void SetPadding(Vec4 padding);
    Vec2 Spacing() const { return spacing; }
    void SetSpacing(Vec2 spacing);
    void Changed();                                                      // lays it out anew, once, before the next drawing
protected:
    std::vector<RectTransform*> Items() const;                           // active children that take part, in order
    void SetChild(RectTransform& child, int axis, float fromStart, float size = -1) const;   // from the left or top edge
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
protected:
    virtual int Axis() const = 0;
    bool controlWidth = true, controlHeight = true;                      // children get the sizes they ask for; off: they keep theirs
    bool expandWidth = false, expandHeight = false;                      // and share what is left
    bool reverse = false;
    FIELDS(controlWidth, controlHeight, expandWidth, expandHeight, reverse)
};
class HorizontalLayout : public LinearLayout { protected: int Axis() const override { return 0; } };
class VerticalLayout : public LinearLayout { protected: int Axis() const override { return 1; } };

class GridLayout : public LayoutGroup {
public:
    Vec2 CellSize() const { return cellSize; }
    void SetCellSize(Vec2 size);
    LayoutSizes Sizes(int axis) const override;
    void Place(int axis) override;
private:
    Vec2 cellSize{100};
    int columns = 0, rows = 0;                                           // 0: as many as fit
    FIELDS(cellSize, columns, rows)
};

// Makes its own rectangle as large as what is in it.
class SizeFitter : public Component, public ILayoutController {
public:
    INNER_ENUM(Fit, Free, Min, Preferred)
    Fit width = Fit::Free, height = Fit::Free;
    void Place(int axis) override;
    FIELDS(width, height)
protected:
    void OnEnable() override;
};

// Keeps a shape: 16/9 for a picture.
class AspectFitter : public Component, public ILayoutController {
public:
    INNER_ENUM(Mode, WidthFollows, HeightFollows, FitInside, Cover)
    Mode mode = Mode::FitInside;
    float ratio = 1;
    void Place(int axis) override;
    FIELDS(mode, ratio)
protected:
    void OnEnable() override;
};

// Follows the device's safe area: cut-outs and round corners.
class SafeArea : public Component, public ILayoutController {
public:
    bool left = true, right = true, top = true, bottom = true;
    void Place(int axis) override;
    FIELDS(left, right, top, bottom)
protected:
    void OnEnable() override;
};

struct Layout {
    static void Mark(const RectTransform& rect);                         // its topmost group is laid out once, before the next drawing
    static void RebuildNow(RectTransform& rect);
    static LayoutSizes SizesOf(const RectTransform& rect, int axis);
};

// The whole of the UI, as the world drives it. Games use the components.
class UI {
public:
    static void LayOut();                                                // everything marked, once a frame
    static void Draw();
    static void Draw(Canvas& root, const std::function<void(const Graphic&)>& each);
    static inline struct { int laidOut, rebuilt, widgets; } counts{};    // of the last frame
};

}  // namespace engine
