#pragma once
#include "engine/ui_kit.h"
#include "ui/localization_tuple.h"

namespace game {

// Shows a text beside its widget while somebody presses that. Put it on the node that catches the touch.
class TooltipTriggerView : public Component, public IPointerDown {
public:
    void SetKey(const std::string& key) { m_text = {key, ""}; }
    void SetText(const std::string& text) { m_text = {"", text}; }        // the same in all languages; empty: it has nothing to say
    std::string Text() const { return m_text.GetLocalizedText(); }
    const RectTransform& RelativeTo() const { return m_relativeTo ? *m_relativeTo : *node->Rectangle(); }
    void OnPointerDown(PointerEvent& e) override;
private:
    LocalizationTuple m_text;
    Ref<RectTransform> m_relativeTo;                                      // the bubble is beside this; its own rectangle when none is named
    FIELDS(m_text, m_relativeTo)
};

// Also tells the server what the player wanted to know.
class TooltipTrackableTriggerView : public TooltipTriggerView {
public:
    static inline Event<std::string, std::string> ItemClicked;           // item, scenario: the player's tracker listens
    void OnPointerDown(PointerEvent& e) override;
private:
    std::string m_trackId, m_scenario;
    FIELDS(m_trackId, m_scenario)
};

// Closes a bubble that is part of a list when the list is dragged.
class TooltipHideOnDrag : public Component, public IBeginDrag {
public:
    void OnBeginDrag(PointerEvent&) override { Hide(); }
protected:
    void OnCreate() override;
private:
    void Hide() { m_tooltipHolder->SetActive(false); }
    Ref<Node> m_tooltipHolder;
    Ref<Button> m_overlayButton;                                          // a touch beside it closes it, too
    FIELDS(m_tooltipHolder, m_overlayButton)
};

}  // namespace game
