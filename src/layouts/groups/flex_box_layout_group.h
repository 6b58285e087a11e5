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
    void SetFlexDirection(game::FlexDirection value) { Set(flexDirection, value); }
    void SetFlexWrap(game::FlexWrap value) { Set(flexWrap, value); }
    void SetJustifyContent(game::JustifyContent value) { Set(justifyContent, value); }   // in a line
    void SetAlignItems(game::AlignItems value) { Set(alignItems, value); }               // across a line
    void SetJustifyLines(game::JustifyLines value) { Set(justifyLines, value); }         // all lines in the group
    void SetDistanceBetweenElements(float value) { Set(distanceBetweenElements, value); }
    void SetDistanceBetweenLines(float value) { Set(distanceBetweenLines, value); }

    game::FlexDirection FlexDirection() const { return flexDirection; }
    game::FlexWrap FlexWrap() const { return flexWrap; }
    game::JustifyContent JustifyContent() const { return justifyContent; }
    game::AlignItems AlignItems() const { return alignItems; }
    game::JustifyLines JustifyLines() const { return justifyLines; }
    float DistanceBetweenElements() const { return distanceBetweenElements; }
    float DistanceBetweenLines() const { return distanceBetweenLines; }
    game::Orientation Orientation() const { return Main() ? Orientation::Y : Orientation::X; }     // of a line
    bool IsReverse() const { return flexWrap == FlexWrap::WrapReverse; }

    LayoutSizes Sizes(int axis) const override;
    void Place(int axis) override;

private:
    struct Child { RectTransform* rect; float at, size, across; };       // along its line: where it begins, how long it is; how wide across
    struct Line { std::vector<Child> children; float size = 0; };
    template<class T> void Set(T& field, T value) { if (std::exchange(field, value) != value) Changed(); }
    int Main() const { return flexDirection == FlexDirection::Column || flexDirection == FlexDirection::ColumnReverse; }
    bool Backwards() const { return flexDirection == FlexDirection::RowReverse || flexDirection == FlexDirection::ColumnReverse; }
    std::vector<RectTransform*> GetChildren(int axis) const;
    std::vector<Line> Flow(int axis) const;                                // as wide, or as high, as they are now
    float Across(const std::vector<Line>& lines) const;                  // what all lines take
    void Justify(Line& line) const;

    game::FlexDirection flexDirection = FlexDirection::Row;
    game::FlexWrap flexWrap = FlexWrap::Wrap;
    game::JustifyContent justifyContent = JustifyContent::FlexStart;
    game::AlignItems alignItems = AlignItems::FlexStart;
    game::JustifyLines justifyLines = JustifyLines::Begin;
    float distanceBetweenElements = 0, distanceBetweenLines = 0;
    FIELDS(flexDirection, flexWrap, justifyContent, alignItems, justifyLines, distanceBetweenElements, distanceBetweenLines)
};

}  // namespace game
