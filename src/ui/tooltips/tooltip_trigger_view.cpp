#include "ui/tooltips/tooltip_trigger_view.h"

#include "ui/screen/rect_transform_extensions.h"
#include "ui/tooltips/tooltip_manager.h"

namespace game {

COMPONENT(TooltipTriggerView)
COMPONENT(TooltipTrackableTriggerView, TooltipTriggerView)
COMPONENT(TooltipHideOnDrag)

void TooltipTriggerView::OnPointerDown(PointerEvent&) {
    if (const std::string text = Text(); !text.empty()) TooltipManager::Instance().ShowTooltip(text, GetWorldRect(RelativeTo()));
}
void TooltipTrackableTriggerView::OnPointerDown(PointerEvent& e) {
    TooltipTriggerView::OnPointerDown(e);
    ItemClicked(m_trackId, m_scenario);
}

void TooltipHideOnDrag::OnCreate() {
    Hide();
    m_overlayButton->clicked.Add(this, &TooltipHideOnDrag::Hide);
}

}  // namespace game
