/*
 * Folds a panel open and shut with an animation and keeps the page's list of back actions in step.
 * SetReferences has to come before the first tap, as ToggleVisibility does nothing without the
 * list. The key and the back action both end in Unfold, which sets the state and swaps the
 * content.
 */
#include "pages/events/unfolding_panel.h"

#include "app/texts/text_localized.h"

namespace game {

COMPONENT(UnfoldingPanel)

void UnfoldingPanel::SetReferences(
    BackActions& backButtonActions, Ref<CanvasGroup> bottomCanvasGroup, Callback<bool> onBackButtonInteraction) {
    // Only the address is kept, so the list has to outlive its use here.
    m_backButtonActions = &backButtonActions;
    m_bottomCanvasGroup = std::move(bottomCanvasGroup);
    m_onBackButtonInteraction = std::move(onBackButtonInteraction);
}
void UnfoldingPanel::OnCreate() {
    m_showAllButton->clicked.Add(this, &UnfoldingPanel::ToggleVisibility);
    NameKey();
}

void UnfoldingPanel::OnEnable() {
    // An animation cut short when the panel was disabled may have left this off.
    m_canvasGroup->SetInteractable(true);
    if (!std::exchange(m_areDetailsDisplayed, false)) return;
    NameKey();
    m_hideAllAnimation->JumpToEnd();
    if (m_bottomCanvasGroup) m_bottomCanvasGroup->SetBlocksRaycasts(true);
    ShowPreview();
}

void UnfoldingPanel::ToggleVisibility() {
    const Callback<> fold(this, &UnfoldingPanel::OnBackButtonPressed);
    if (!m_backButtonActions) return;
    // The action is found by equality: a new Callback with the same object and method matches the
    // one added earlier.
    if (m_areDetailsDisplayed) std::erase(*m_backButtonActions, fold);
    else m_backButtonActions->push_back(fold);
    Unfold(!m_areDetailsDisplayed);
}
void UnfoldingPanel::OnBackButtonPressed() { if (m_areDetailsDisplayed) Unfold(false); }

void UnfoldingPanel::NameKey() {
    m_showAllButton->node->GetBelow<TextLocalized>()->SetKey(m_areDetailsDisplayed ? "liveops_rewards_hide" : m_showAllText);
}

// Nothing answers while it moves: neither the panel nor the back key.
void UnfoldingPanel::Unfold(bool unfold) {
    m_areDetailsDisplayed = unfold;
    NameKey();
    m_canvasGroup->SetInteractable(false);
    m_onBackButtonInteraction(false);
    if (m_bottomCanvasGroup) m_bottomCanvasGroup->SetBlocksRaycasts(!unfold);
    (unfold ? m_showAllAnimation : m_hideAllAnimation)->Play({this, [this] {
        m_canvasGroup->SetInteractable(true);
        m_onBackButtonInteraction(true);
    }});
    // Swaps the content as the animation starts, not when it ends.
    Show();
}

}  // namespace game
