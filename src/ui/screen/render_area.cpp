#include "ui/screen/render_area.h"

namespace game {

COMPONENT(RenderArea, SafeArea)
COMPONENT(ReverseRenderArea)

RectTransform& RenderArea::Of(Canvas& canvas) {
    auto found = canvas.node->Find("RenderArea");
    if (!found) found = &Node::Make("RenderArea", canvas.node);
    found->GetOrAdd<RenderArea>();
    return *found->Rectangle();
}

void ReverseRenderArea::OnEnable() {
    auto area = node->GetAbove<RenderArea>();
    if (area) area->node->Rectangle()->sizeChanged.Add(this, &ReverseRenderArea::Reverse);
    Reverse();
}
void ReverseRenderArea::Reverse() {
    auto area = node->GetAbove<RenderArea>();
    if (!area || !Running()) return;
    const auto &margins = *area->node->Rectangle();
    const float left = m_reverseMargins == ReverseMargins::RIGHT ? 0 : margins.OffsetMin().x;
    const float right = m_reverseMargins == ReverseMargins::LEFT ? 0 : -margins.OffsetMax().x;
    auto& own = *node->Rectangle();
    own.SetOffsets(
        own.OffsetMin() - Vec2(left - std::exchange(m_left, left), 0), own.OffsetMax() + Vec2(right - std::exchange(m_right, right), 0));
}

}  // namespace game
