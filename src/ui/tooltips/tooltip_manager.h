#pragma once
#include "foundation/singleton.h"

namespace game {

class UIManager;

// Short texts in a bubble beside what the player presses. Any widget becomes a trigger with a TooltipTriggerView.
class TooltipManager : public Singleton<TooltipManager> {
public:
    static constexpr const char* TOOLTIP_CONTENT_NAME = "TooltipViewContent";

    void Initialize(Ref<UIManager> uiManager);
    Event<std::string, Rect> ShowTooltip;                                // the text, and the widget's rectangle on the screen, pixels
    Event<> HideTooltip;

private:
    void OnShowTooltip(std::string text, Rect worldRect);
    Ref<UIManager> m_uiManager;
};

}  // namespace game
