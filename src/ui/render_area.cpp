#include "ui/render_area.h"

#include "ui/safe_area_conf.h"

namespace game {

COMPONENT(RenderArea)
COMPONENT(ResizeToSafeArea)
COMPONENT(ReverseRenderArea)

RectTransform& RenderArea::Of(Canvas& canvas) {
    auto found = canvas.node->Find("RenderArea");
    if (found && found->Rectangle()) return *found->Rectangle();
    auto& area = Node::Make("RenderArea", canvas.node).Add<RectTransform>();
    area.node->Add<RenderArea>();
    Fit(area, StaticConf::SafeAreaConf::GetSafeSize());
    return area;
}
void RenderArea::Fit(RectTransform& area, Vec2 safePixels, Vec2 offsetPixels) {
    auto canvas = area.node->GetAbove<Canvas>();
    float unit = canvas ? canvas->ScaleFactor() : 1;
    area.SetAnchors(Vec2(0), Vec2(1));
    area.SetSizeDelta((safePixels - Vec2(Screen::width, Screen::height)) / unit);
    area.SetAnchoredPosition(offsetPixels / unit);
}

void ResizeToSafeArea::OnStart() { RenderArea::Fit(*node->Rectangle(), StaticConf::SafeAreaConf::GetSafeSize()); }

void ReverseRenderArea::OnStart() { StartRoutine(ReverseWhenLaidOut()); }
Routine ReverseRenderArea::ReverseWhenLaidOut() {
    Canvas::UpdateAll();
    co_await EndOfFrame();
    Reverse();
}
void ReverseRenderArea::Reverse() {
    auto area = node->GetAbove<RenderArea>();
    if (!area) return;
    auto& own = *node->Rectangle();
    Vec2 margin(area->node->Rectangle()->SizeDelta().x / 2, 0);          // zero or negative
    own.SetOffsets(own.OffsetMin() + (m_reverseMargins == ReverseMargins::RIGHT ? Vec2(0) : margin),
                   own.OffsetMax() - (m_reverseMargins == ReverseMargins::LEFT ? Vec2(0) : margin));
}

}  // namespace game
