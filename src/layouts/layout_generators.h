#pragma once
#include "layouts/element_cache.h"
#include "layouts/layout_animation.h"

namespace game {

// Where everything in a list goes. A size counts only when it was worked out.
struct LayoutData {
    std::optional<float> width, height;
    std::vector<ElementRect> elements;                                   // by position
    void Clear() { *this = {}; }
    std::string ToString() const;
};

// Hears that a generator on its node was set differently.
struct IRecycleLayoutGeneratorListener {
    virtual ~IRecycleLayoutGeneratorListener() = default;
    virtual void OnLayoutGeneratorChanged() = 0;
};

// Works out the places of a list's elements without making any of them. It stands beside the list.
class RecycleLayoutGenerator : public Component {
public:
    void Generate(Vec2 layoutSize, DynamicLayoutItemsSource& source, LayoutData& data);
    void MarkForRebuild();                                               // after a change of its fields

protected:
    virtual void GenerateLayoutData(LayoutData& data) = 0;
    template<class T> void UpdateValue(T& field, T value) { field = value; MarkForRebuild(); }
    DynamicLayoutItemsSource* m_cache = nullptr;                         // while it works
    Vec2 m_layoutSize{0};
};

// One after the other, down or to the right. Padding: left, bottom, right, top.
class LinearRecycleLayoutGenerator : public RecycleLayoutGenerator {
public:
    INNER_ENUM(Alignment, Default, Start, Center, End)                   // across; start is the top or the left
    void SetPadding(Vec4 value) { UpdateValue(m_padding, value); }
    void SetSpacing(float value) { UpdateValue(m_spacing, value); }
    void SetReverseArrangement(bool value) { UpdateValue(m_reverseArrangement, value); }
    void SetAlignItems(Alignment value) { UpdateValue(m_alignItems, value); }
    void SetJustifyContent(Alignment value) { UpdateValue(m_justifyContent, value); }
    Vec4 Padding() const { return m_padding; }
    float Spacing() const { return m_spacing; }
    bool ReverseArrangement() const { return m_reverseArrangement; }
    Alignment AlignItems() const { return m_alignItems; }
    Alignment JustifyContent() const { return m_justifyContent; }
protected:
    void GenerateLayoutData(LayoutData& data) override;
    virtual int Axis() const = 0;
private:
    Vec4 m_padding{0};
    float m_spacing = 0;
    bool m_reverseArrangement = false;                                   // the last one first
    Alignment m_alignItems = Alignment::Default, m_justifyContent = Alignment::Default;  // of each element; of all together
    FIELDS(m_padding, m_spacing, m_reverseArrangement, m_alignItems, m_justifyContent)
};
class VerticalRecycleLayoutGenerator : public LinearRecycleLayoutGenerator { int Axis() const override { return 1; } };
class HorizontalRecycleLayoutGenerator : public LinearRecycleLayoutGenerator { int Axis() const override { return 0; } };

// Elements of different sizes on a grid, packed without large gaps. One with the value PutMeInNewLine begins a new line.
class TightGridLayoutGenerator : public RecycleLayoutGenerator {
public:
    static constexpr const char* NewLine = "PutMeInNewLine";
    INNER_ENUM(Direction, Horizontal, Vertical)                          // the way in which it grows
    void SetFillDirection(Direction value) { UpdateValue(m_fillDirection, value); }
    void SetCellSize(Vec2 value) { UpdateValue(m_cellSize, value); }
    Direction FillDirection() const { return m_fillDirection; }
    float CellWidth() const { return m_cellSize.x; }
    float CellHeight() const { return m_cellSize.y; }
protected:
    void GenerateLayoutData(LayoutData& data) override;
private:
    Direction m_fillDirection = Direction::Horizontal;
    Vec2 m_cellSize{100};
    FIELDS(m_fillDirection, m_cellSize)
};

}  // namespace game
