#pragma once
#include "engine/ui_kit.h"

namespace game {

// A panel of the event's page that unfolds over the others, by its own key. That key folds it up again, and so does the back key, whose
// next steps the page keeps: the last one is taken first.
class UnfoldingPanel : public Component {
public:
    using BackActions = std::vector<Callback<>>;
    void SetReferences(BackActions& backButtonActions, Ref<CanvasGroup> bottomCanvasGroup, Callback<bool> onBackButtonInteraction);

protected:
    void OnCreate() override;
    void OnEnable() override;                          // a page begins with it folded up
    virtual void ShowPreview() = 0;                    // folded up
    virtual void ShowAll() = 0;
    void Show() { m_areDetailsDisplayed ? ShowAll() : ShowPreview(); }

private:
    void ToggleVisibility();
    void OnBackButtonPressed();
    void Unfold(bool unfold);
    void NameKey();
    Ref<Button> m_showAllButton;
    std::string m_showAllText;                         // its words while it is folded up
    Ref<Sequencer> m_showAllAnimation, m_hideAllAnimation;
    Ref<CanvasGroup> m_canvasGroup;
    FIELDS(m_showAllButton, m_showAllText, m_showAllAnimation, m_hideAllAnimation, m_canvasGroup)
    BackActions* m_backButtonActions = nullptr;
    Ref<CanvasGroup> m_bottomCanvasGroup;              // what lies below it takes no touches meanwhile
    Callback<bool> m_onBackButtonInteraction;
    bool m_areDetailsDisplayed = false;
};

}  // namespace game
