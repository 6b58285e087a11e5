#pragma once
#include "ui/ui_content.h"

namespace game {

// The bubble. It places itself left of the widget, or right where there is no room, and keeps inside its parent.
class TooltipView : public Component {
public:
    void ShowTooltip(const std::string& text, const Rect& worldRect);    // of the widget: pixels on the screen
    void HideTooltip(bool animate);
    bool IsActive() const { return node->ActiveSelf(); }                 // until it has gone

private:
    void FitTooltipOnScreen(const Rect& worldRect);
    Tween& Animate(float to, float seconds, Ease ease);
    void Hide() { node->SetActive(false); }

    float _offsetY = 50;                                                 // how far the bubble hangs below the widget's centre line
    Vec2 _margin{0};                                                     // kept free at the edges of its parent
    float _showDuration = 0.15f, _hideDuration = 0.15f;                  // seconds
    Ref<Label> _tooltipText;
    Ref<RectTransform> _tooltipRect, _tooltipStart;                      // the bubble; its pointer, as high as it is long
    Ref<RectTransform> _tooltipParent;                                   // the area to fit in
    Tween _sequence;
    FIELDS(_offsetY, _margin, _showDuration, _hideDuration, _tooltipText, _tooltipRect, _tooltipStart, _tooltipParent)
};

// Catches the touch that closes the bubble.
class TooltipOverlayView : public Component, public IPointerClick {
public:
    void OnPointerClick(PointerEvent&) override;
};

class TooltipContent : public UIContent {
public:
    void Initialize(const std::string& text, const Rect& worldRect);
protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override;
private:
    void OnHide();
    Ref<TooltipView> _tooltipView;
    Ref<TooltipOverlayView> _overlayView;
    FIELDS(_tooltipView, _overlayView)
};

}  // namespace game
