#pragma once
#include "foundation/singleton.h"
#include "ui/localization_tuple.h"
#include "ui/ui_content.h"

// Short texts in a bubble beside what the player presses. Any widget becomes a trigger with a TooltipTriggerView.
namespace game {

class TooltipManager : public Singleton<TooltipManager> {
public:
    static constexpr const char* TOOLTIP_CONTENT_NAME = "TooltipViewContent";

    void Initialize(Ref<UIManager> uiManager);
    Event<std::string, Rect> ShowTooltip;                                // the text, and the widget's rectangle in the world
    Event<> HideTooltip;

private:
    void OnShowTooltip(std::string text, Rect worldRect);
    Ref<UIManager> _uiManager;
};

// The bubble. Places itself left of the widget, or right where there is no room, and keeps inside its parent.
class TooltipView : public Component {
public:
    void ShowTooltip(const std::string& text, Rect worldRect);
    void HideTooltip(bool animate);
    bool IsActive() const { return _isActive; }

private:
    void Show() { _isActive = true; node->SetActive(true); }
    void Hide() { _isActive = false; node->SetActive(false); }
    Routine Place(Rect worldRect);
    void FitTooltipOnScreen(Rect worldRect);
    void Animate(float scale, float alpha, float seconds, Ease ease, Callback<> done);

    float _offsetY = 50;                                                 // how far the bubble hangs below the widget's centre line
    Vec2 _margin{0};                                                     // kept free at the left edge and at the top
    float _showDuration = 0.15f, _hideDuration = 0.15f;                  // seconds
    Ref<Label> _tooltipText;
    Ref<RectTransform> _tooltipRect, _tooltipStart, _tooltipParent;      // the bubble, its pointer, the area it must fit in
    bool _isActive = false;
    Tween _sequence;
    FIELDS(_offsetY, _margin, _showDuration, _hideDuration, _tooltipText, _tooltipRect, _tooltipStart, _tooltipParent)
};

// Catches the touch that closes the bubble.
class TooltipOverlayView : public Component, public IPointerClick {
public:
    void OnPointerClick(PointerEvent&) override { TooltipManager::Instance().HideTooltip(); }
};

class TooltipContent : public UIContent {
public:
    void Initialize(const std::string& text, Rect worldRect);
protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override;
private:
    void OnHide();
    Ref<TooltipView> _tooltipView;
    Ref<TooltipOverlayView> _overlayView;
    FIELDS(_tooltipView, _overlayView)
};

class TooltipTriggerView : public Component, public IPointerDown {
public:
    std::string Text() const { return _text.GetLocalizedText(); }
    const RectTransform& RelativeTo() const { return _relativeTo ? *_relativeTo : *node->Rectangle(); }
    void OnPointerDown(PointerEvent& e) override;
private:
    LocalizationTuple _text;
    Ref<RectTransform> _relativeTo;
    FIELDS(_text, _relativeTo)
};

// Also tells the server what the player wanted to know.
class TooltipTrackableTriggerView : public TooltipTriggerView {
public:
    static inline Event<std::string, std::string> ItemClicked;           // item, scenario
    void OnPointerDown(PointerEvent& e) override;
private:
    std::string _trackId, _scenario;
    FIELDS(_trackId, _scenario)
};

// Closes a bubble that is part of a list when the list is dragged.
class TooltipHideOnDrag : public Component, public IBeginDrag {
public:
    void OnBeginDrag(PointerEvent&) override { Hide(); }
protected:
    void OnCreate() override;
private:
    void Hide() { _tooltipHolder->SetActive(false); }
    Ref<Node> _tooltipHolder;
    Ref<Button> _overlayButton;
    FIELDS(_tooltipHolder, _overlayButton)
};

}  // namespace game
