#include "ui/tooltips/tooltip_manager.h"

#include "ui/tooltips/tooltip_content.h"
#include "ui/ui_manager.h"

namespace game {

void TooltipManager::Initialize(Ref<UIManager> uiManager) {
    m_uiManager = std::move(uiManager);
    ShowTooltip.Add(this, &TooltipManager::OnShowTooltip);
}
void TooltipManager::OnShowTooltip(std::string text, Rect worldRect) {
    auto content = m_uiManager->GetOrLoadContentForCurrentPageFromTemplate<TooltipContent>(TOOLTIP_CONTENT_NAME);
    if (!content) return;
    content->Initialize(text, worldRect);
    content->Show();
}

}  // namespace game
