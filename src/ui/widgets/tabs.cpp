#include "ui/widgets/tabs.h"

#include "app/feature_manager.h"
#include "ui/scene_object_extension.h"

namespace game {

COMPONENT(TabItemButton)
COMPONENT(TabManager)
COMPONENT(GenericTabButton)
COMPONENT(DefaultButtonAnimation)

void TabItemButton::OnCreate() {
    _tabButton->clicked.Add(this, &TabItemButton::OnClick);
    if (_nameLabel) _nameLabel->SetText(_name.GetLocalizedText());
}
void TabItemButton::SetSelected(bool on) {
    if (std::exchange(isActive, on) != on) RefreshButton();
}
void TabItemButton::RefreshButton() {
    ChangeActive(_inactiveBackground, !isActive);
    ChangeActive(_activeBackground, isActive);
}

void TabManager::TabContentData::Show(bool selected) const {
    if (selected) _tabButton->Select(); else _tabButton->Deselect();
    ChangeActive(_content, selected);
}
void TabManager::OnCreate() {
    std::erase_if(_tabs, [](const TabContentData& tab) {
        bool off = tab._managedByFeature && !FeatureManager::GetFeatureValue(tab._featureKey);
        if (off) Deactivate(Ref<Node>(tab._tabButton->node)), Deactivate(tab._content);
        return off;
    });
    for (auto& tab : _tabs) tab._tabButton->TabSelected.Add(this, &TabManager::SelectTabByIndex);
    SelectTabByIndex(0);
}
void TabManager::SelectTabByIndex(int index) { for (auto& tab : _tabs) tab.Show(tab._isEnabled && tab._tabButton->Index() == index); }

void GenericTabButton::OnCreate() { _button->clicked.Add(this, &GenericTabButton::OnClick); }
void GenericTabButton::Initialize(std::string id, Callback<const std::string&> onClick, const std::string& tabLabel) {
    _id = std::move(id);
    _onClick = std::move(onClick);
    if (!tabLabel.empty()) _label->SetText(tabLabel);
}
void GenericTabButton::ToggleTab(bool isActive) {
    _isActive = isActive;
    OnTabSelectionChanged(isActive);
}

// ---- Press and bounce -----------------------------------------------------------------------------------------------------
void DefaultButtonAnimation::OnStart() {
    if (!_animationTarget) _animationTarget = node;
    _originalScale = _animationTarget->LocalScale();
    if (!node->Get<Button>()) LogWarning("[DefaultButtonAnimation] There is no TapButton script attached. Please fix this and try again");
}
bool DefaultButtonAnimation::Answers() const {
    auto button = node->Get<Button>();
    return _animationTarget && (!button || button->IsInteractable());
}
void DefaultButtonAnimation::OnPointerDown(PointerEvent&) {
    if (!Answers()) return;
    Tweens::Kill(_animationTarget.Get());
    Tweens::Scale(_animationTarget, _originalScale * (1 - _animationStrength), 0.05f);
}
void DefaultButtonAnimation::OnPointerUp(PointerEvent& e) {
    if (!Answers()) return;
    Tweens::Kill(_animationTarget.Get());
    if (e.dragging) { Tweens::Scale(_animationTarget, _originalScale, 0.1f); return; }
    Sequence().Append(Tweens::Scale(_animationTarget, _originalScale * (1 + _animationStrength), 0.1f))
              .Append(Tweens::Scale(_animationTarget, _originalScale, 0.05f)).Play();
}

}  // namespace game
