#include "ui/widgets/tabs.h"

#include "app/feature_manager.h"
#include "ui/scene_object_extension.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

COMPONENT(TabItemButton)
COMPONENT(TabManager)
COMPONENT(GenericTabButton)

void TabItemButton::OnCreate() {
    _tabButton->clicked.Add(this, &TabItemButton::OnClick);
    _tabButton->SetLabelString(_name.GetLocalizedText());
    RefreshButton();
}
void TabItemButton::RefreshButton() { _tabButton->node->Get<Box>()->SetLook(isActive ? _activeBackground : _inactiveBackground, 0.16f); }

void TabManager::OnCreate() {
    std::erase_if(_tabs, [](const TabContentData& tab) {
        const bool off = !tab._featureKey.empty() && !FeatureManager::GetFeatureValue(tab._featureKey);
        if (off) tab._tabButton->node->SetActive(false), Deactivate(tab._content);
        return off;
    });
    for (auto& tab : _tabs) tab._tabButton->TabSelected.Add(this, &TabManager::SelectTabByIndex);
    SelectTabByIndex(0);
}
void TabManager::SelectTabByIndex(int index) {
    for (auto& tab : _tabs) {
        const bool chosen = tab._tabButton->Index() == index;
        chosen ? tab._tabButton->Select() : tab._tabButton->Deselect();
        ChangeActive(tab._content, chosen);
    }
}

void GenericTabButton::OnCreate() { _button->clicked.Add(this, &GenericTabButton::OnClick); }
void GenericTabButton::Initialize(std::string id, Callback<const std::string&> onClick, const std::string& tabLabel) {
    _id = std::move(id);
    _onClick = std::move(onClick);
    if (!tabLabel.empty()) _button->SetLabelString(tabLabel);
}
void GenericTabButton::ToggleTab(bool isActive) { OnTabSelectionChanged(isActive); }
void GenericTabButtonAnimator::OnCreate() {
    node->Get<GenericTabButton>()->OnTabSelectionChanged.Add(this, &GenericTabButtonAnimator::OnSelectionChanged);
}

}  // namespace game
