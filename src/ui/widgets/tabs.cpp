/*
 * Runs a row of tab headers and shows the page of the chosen one. A press goes from the button to
 * TabItemButton, which sends its sibling index to TabManager, and that marks the header and
 * switches the pages. GenericTabButton instead hands its id to a callback and changes its state
 * only when its owner calls ToggleTab.
 */
#include "ui/widgets/tabs.h"

#include "foundation/feature_manager.h"
#include "model/localized.h"
#include "ui/scene_object_extension.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(TabItemButton)
COMPONENT(TabManager)
COMPONENT(GenericTabButton)

void TabItemButton::OnCreate() {
    m_tabButton->clicked.Add(this, &TabItemButton::OnClick);
    Translate();
    Texts::changed.Add(this, &TabItemButton::Translate);
    // SetSelected redraws only on a change, so a header that starts unselected would otherwise not
    // get its look.
    RefreshButton();
}
void TabItemButton::Translate() { m_tabButton->SetLabelString(m_name.GetLocalizedText()); }
void TabItemButton::RefreshButton() { m_tabButton->OwnBox()->SetLook(m_isActive ? m_activeBackground : m_inactiveBackground, 0.16f); }

void TabManager::OnCreate() {
    // Tabs that are off are hidden and dropped before the first selection, so no later loop shows
    // their pages again.
    std::erase_if(m_tabs, [](const TabContentData& tab) {
        const bool off = !tab.m_featureKey.empty() && !FeatureManager::GetFeatureValue(tab.m_featureKey);
        if (off) tab.m_tabButton->node->SetActive(false), Deactivate(tab.m_content);
        return off;
    });
    for (auto& tab : m_tabs) tab.m_tabButton->TabSelected.Add(this, &TabManager::SelectTabByIndex);
    SelectTabByIndex(0);
}
void TabManager::Refresh() {
    for (auto& tab : m_tabs) tab.m_tabButton->Translate();
    m_tabContent->Changed();
}
void TabManager::SelectTabByIndex(int index) {
    for (auto& tab : m_tabs) {
        // The number is the header's place among its siblings, so the order of m_tabs does not
        // matter.
        const bool chosen = tab.m_tabButton->Index() == index;
        chosen ? tab.m_tabButton->Select() : tab.m_tabButton->Deselect();
        ChangeActive(tab.m_content, chosen);
    }
    // Sent after the loop, when listeners find all pages switched.
    TabShown();
}

void GenericTabButton::OnCreate() { m_button->clicked.Add(this, &GenericTabButton::OnClick); }
void GenericTabButton::Initialize(std::string id, Callback<const std::string&> onClick, const std::string& tabLabel) {
    m_id = std::move(id);
    m_onClick = std::move(onClick);
    // An empty label leaves the button's text as it is.
    if (!tabLabel.empty()) m_button->SetLabelString(tabLabel);
}
void GenericTabButton::ToggleTab(bool isActive) { OnTabSelectionChanged(isActive); }
void GenericTabButtonAnimator::OnCreate() {
    node->Get<GenericTabButton>()->OnTabSelectionChanged.Add(this, &GenericTabButtonAnimator::OnSelectionChanged);
}

}  // namespace game
