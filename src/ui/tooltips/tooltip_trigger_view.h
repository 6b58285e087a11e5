#pragma once
#include "ui/localization_tuple.h"

namespace game {

// Shows a text beside its widget while somebody presses that. Put it on the node that catches the touch.
class TooltipTriggerView : public Component, public IPointerDown {
public:
    std::string Text() const { return _text.GetLocalizedText(); }
    const RectTransform& RelativeTo() const { return _relativeTo ? *_relativeTo : *node->Rectangle(); }
    void OnPointerDown(PointerEvent& e) override;
private:
    LocalizationTuple _text;
    Ref<RectTransform> _relativeTo;                                      // the bubble is beside this; its own rectangle when none is named
    FIELDS(_text, _relativeTo)
};

// Also tells the server what the player wanted to know.
class TooltipTrackableTriggerView : public TooltipTriggerView {
public:
    static inline Event<std::string, std::string> ItemClicked;           // item, scenario: the player's tracker listens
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
    Ref<Button> _overlayButton;                                          // a touch beside it closes it, too
    FIELDS(_tooltipHolder, _overlayButton)
};

}  // namespace game
