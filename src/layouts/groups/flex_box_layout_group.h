#pragma once
#include "layouts/groups/layout_modifiers.h"

namespace game {

ENUM(FlexDirection, Row, RowReverse, Column, ColumnReverse)
ENUM(FlexWrap, Wrap, NoWrap, WrapReverse)
ENUM(JustifyContent, FlexStart, FlexEnd, Center, SpaceBetween, SpaceAround, SpaceEvenly)
ENUM(AlignItems, FlexStart, FlexEnd, Center, Stretch)
ENUM(JustifyLines, Begin, End, Center)
ENUM(Orientation, X, Y)

// Children in lines that wrap, each in its own size: tags, rewards, anything of different widths. LayoutOrder, LayoutPutMeInNewLine and
// LayoutBreakLineAfterMe on a child change its place.
class FlexBoxLayoutGroup : public PlacingLayoutGroup {
public:
    void SetFlexDirection(game::FlexDirection value) { Set(m_flexDirection, value); }
    void SetFlexWrap(game::FlexWrap value) { Set(m_flexWrap, value); }
    void SetJustifyContent(game::JustifyContent value) { Set(m_justifyContent, value); } // in a line
    void SetAlignItems(game::AlignItems value) { Set(m_alignItems, value); }             // across a line
    void SetJustifyLines(game::JustifyLines value) { Set(m_justifyLines, value); }       // all lines in the group
    void SetDistanceBetweenElements(float value) { Set(m_distanceBetweenElements, value); }
    void SetDistanceBetweenLines(float value) { Set(m_distanceBetweenLines, value); }

    game::FlexDirection FlexDirection() const { return m_flexDirection; }
    game::FlexWrap FlexWrap() const { return m_flexWrap; }
    game::JustifyContent JustifyContent() const { return m_justifyContent; }
    game::AlignItems AlignItems() const { return m_alignItems; }
    game::JustifyLines JustifyLines() const { return m_justifyLines; }
    float DistanceBetweenElements() const { return m_distanceBetweenElements; }
    float DistanceBetweenLines() const { return m_distanceBetweenLines; }
    game::Orientation Orientation() const { return Main() ? Orientation::Y : Orientation::X; }     // of a line
    bool IsReverse() const { return m_flexWrap == FlexWrap::WrapReverse; }

    LayoutSizes Sizes(int axis) const override;
    void Place(int axis) override;

private:
    struct Child { RectTransform* rect; float at, size, across; };       // along its line: where it begins, how long it is; how wide across
    struct Line { std::vector<Child> children; float size = 0; };
    template<class T> void Set(T& field, T value) { if (std::exchange(field, value) != value) Changed(); }
    int Main() const { return m_flexDirection == FlexDirection::Column || m_flexDirection == FlexDirection::ColumnReverse; }
    bool Backwards() const { return m_flexDirection == FlexDirection::RowReverse || m_flexDirection == FlexDirection::ColumnReverse; }
    std::vector<RectTransform*> GetChildren(int axis) const;
    std::vector<Line> Flow(int axis) const;                                // as wide, or as high, as they are now
    float Across(const std::vector<Line>& lines) const;                  // what all lines take
    void Justify(Line& line) const;

    game::FlexDirection m_flexDirection = FlexDirection::Row;
    game::FlexWrap m_flexWrap = FlexWrap::Wrap;
    game::JustifyContent m_justifyContent = JustifyContent::FlexStart;
    game::AlignItems m_alignItems = AlignItems::FlexStart;
    game::JustifyLines m_justifyLines = JustifyLines::Begin;
    float m_distanceBetweenElements = 0, m_distanceBetweenLines = 0;
    FIELDS(m_flexDirection, m_flexWrap, m_justifyContent, m_alignItems, m_justifyLines, m_distanceBetweenElements, m_distanceBetweenLines)
};

}  // namespace game
