/*
 * Breaks children into lines and places them along and across those lines. Flow makes the lines
 * from the sorted children; the size across and Place both start from it, so they agree on where
 * lines break. Along a line, Justify shares out the room that is left; across, the lines are
 * stacked and each child is aligned within its own. Lines are made anew for each call, so nothing
 * has to be kept up to date.
 */
#include "layouts/groups/flex_box_layout_group.h"

namespace game {

COMPONENT(FlexBoxLayoutGroup, PlacingLayoutGroup)

std::vector<RectTransform*> FlexBoxLayoutGroup::GetChildren(int axis) const {
    auto children = Settled(axis);
    // Stable, so children of equal order, and those without a LayoutOrder, which count as 0, keep
    // their order in the node.
    std::ranges::stable_sort(children, {}, [](RectTransform* child) {
        auto order = child->node->Get<LayoutOrder>();
        return order ? order->Order() : 0;
    });
    return children;
}
std::vector<FlexBoxLayoutGroup::Line> FlexBoxLayoutGroup::Flow(int axis) const {
    const float room = RectTransform::Of(*node).Size()[Main()];
    std::vector<Line> lines(1);
    float at = 0;
    auto next = [&] { lines.emplace_back(); at = 0; };
    for (RectTransform* rect : GetChildren(axis)) {
        const float size = rect->Size()[Main()], across = rect->Size()[1 - Main()];
        // The distance before a child counts, the one after it doesn't: in a room of 100 with
        // distance 10, children of 40 begin at 0 and 50, and a third at 100 would end at 140, so
        // it wraps. One that is wider than the room stays in a line that is still empty, or it
        // would leave a blank line before it.
        const bool full = at + size > room || rect->node->Get<LayoutPutMeInNewLine>();
        if (full && m_flexWrap != FlexWrap::NoWrap && !lines.back().children.empty()) next();
        lines.back().children.push_back({rect, at, size, across});
        lines.back().size = std::max(lines.back().size, across);
        at += size + m_distanceBetweenElements;
        if (rect->node->Get<LayoutBreakLineAfterMe>()) next();
    }
    return lines;
}
// Lines that wrap upwards take as much room as others.
float FlexBoxLayoutGroup::Across(const std::vector<Line>& lines) const {
    float all = 0;
    for (auto& line : lines) all += line.size + m_distanceBetweenLines;
    return all;
}
LayoutSizes FlexBoxLayoutGroup::Sizes(int axis) const {
    const float size = axis == Main() ? RectTransform::Of(*node).Size()[axis] : Across(Flow(axis));
    return {size, size, size};
}

void FlexBoxLayoutGroup::Justify(Line& line) const {
    if (line.children.empty()) return;
    const float count = float(line.children.size()), end = line.children.back().at + line.children.back().size;
    // A line that is too long has nothing to share, so its children keep their places from Flow.
    const float left = std::max(0.0f, RectTransform::Of(*node).Size()[Main()] - end);
    float before = 0, between = 0;
    // With 60 left and three children, SpaceBetween puts 30 between them; SpaceAround 20 between
    // and 10 at the ends; SpaceEvenly 15 everywhere. A single child has no gap, hence the check
    // for SpaceBetween.
    switch (m_justifyContent) {
        case JustifyContent::FlexStart: break;
        case JustifyContent::FlexEnd: before = left; break;
        case JustifyContent::Center: before = left / 2; break;
        case JustifyContent::SpaceBetween: between = count > 1 ? left / (count - 1) : 0; break;
        case JustifyContent::SpaceAround: between = left / count; before = between / 2; break;
        case JustifyContent::SpaceEvenly: before = between = left / (count + 1); break;
    }
    for (auto& child : line.children) {
        child.at += before;
        // Each child moves by all the gaps before it too, not just its own.
        before += between;
    }
}
void FlexBoxLayoutGroup::Place(int axis) {
    auto lines = Flow(axis);
    const Vec2 room = RectTransform::Of(*node).Size();
    if (axis == Main()) {
        for (auto& line : lines) {
            Justify(line);
            // Reverse directions mirror the place: in a room of 100, a child of 40 at 0 goes to
            // 60.
            for (auto& c : line.children) SetChild(*c.rect, axis, Backwards() ? room[axis] - c.at - c.size : c.at);
        }
        return;
    }
    const float left = room[axis] - Across(lines);
    float cursor = m_justifyLines == JustifyLines::End ? left : m_justifyLines == JustifyLines::Center ? left / 2 : 0;
    for (auto& line : lines) {
        for (auto& c : line.children) {
            const bool stretched = m_alignItems == AlignItems::Stretch;
            // A line is as thick as its thickest child: beside one of 50, a child of 20 has 30 to
            // spare, or is stretched to 50.
            const float size = stretched ? line.size : c.across, spare = line.size - size;
            const float at = cursor + (m_alignItems == AlignItems::FlexEnd ? spare : m_alignItems == AlignItems::Center ? spare / 2 : 0);
            // WrapReverse mirrors across the lines, so the first line ends up at the far edge.
            // Only Stretch passes a size on; the others pass -1.
            SetChild(*c.rect, axis, m_flexWrap == FlexWrap::WrapReverse ? room[axis] - at - size : at, stretched ? size : -1);
        }
        cursor += line.size + m_distanceBetweenLines;
    }
}

}  // namespace game
