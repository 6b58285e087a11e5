#pragma once
#include "ui/localization_tuple.h"

namespace game {

// The header of one tab: its place among its siblings is its number.
class TabItemButton : public Component {
public:
    void Select() { SetSelected(true); }
    void Deselect() { SetSelected(false); }
    int Index() const { return node->SiblingIndex(); }
    Event<int> TabSelected;                                              // pressed while it was not the current one
protected:
    void OnCreate() override;
private:
    void OnClick() { if (!isActive) TabSelected(Index()); }
    void SetSelected(bool on);
    void RefreshButton();
    Ref<Node> _inactiveBackground, _activeBackground;
    LocalizationTuple _name;
    Ref<Label> _nameLabel;
    Ref<Button> _tabButton;
    bool isActive = false;
    FIELDS(_inactiveBackground, _activeBackground, _name, _nameLabel, _tabButton)
};

// Shows one page of several at a time. Tabs whose feature is off are not there.
class TabManager : public Component {
public:
    struct TabContentData {
        Ref<TabItemButton> _tabButton;
        Ref<Node> _content;
        bool _managedByFeature = false, _isEnabled = true;
        std::string _featureKey;
        void Show(bool selected) const;
        FIELDS(_tabButton, _content, _managedByFeature, _featureKey)
    };
    void SelectTabByIndex(int index);
protected:
    void OnCreate() override;
private:
    std::vector<TabContentData> _tabs;
    FIELDS(_tabs)
};

// A simpler header, known by an id.
class GenericTabButton : public Component {
public:
    void Initialize(std::string id, Callback<const std::string&> onClick, const std::string& tabLabel);
    void ToggleTab(bool isActive);
    const std::string& Id() const { return _id; }
    Event<bool> OnTabSelectionChanged;
protected:
    void OnCreate() override;
private:
    void OnClick() { _onClick(_id); }
    Ref<Label> _label;
    Ref<Button> _button;
    Callback<const std::string&> _onClick;
    std::string _id;
    bool _isActive = false;
    FIELDS(_label, _button)
};
class GenericTabButtonAnimator : public Component {
protected:
    void OnCreate() override { node->Get<GenericTabButton>()->OnTabSelectionChanged.Add(this, &GenericTabButtonAnimator::OnSelectionChanged); }
    virtual void OnSelectionChanged(bool isActive) = 0;
};

// Does something when the button on the same node is pressed.
class BaseButton : public Component {
protected:
    void OnCreate() override { node->Get<Button>()->clicked.Add(this, &BaseButton::OnButtonClicked); }
    virtual void OnButtonClicked() = 0;
};

// Shrinks under the finger, and bounces when it lets go.
class DefaultButtonAnimation : public Component, public IPointerDown, public IPointerUp {
public:
    void OnPointerDown(PointerEvent& e) override;
    void OnPointerUp(PointerEvent& e) override;
    void OnInteractable(bool interactable) { if (auto group = node->Get<CanvasGroup>()) group->SetInteractable(interactable); }
protected:
    void OnStart() override;
    void OnDestroy() override { if (_animationTarget) Tweens::Kill(_animationTarget.Get()); }
private:
    bool Answers() const;
    Ref<Node> _animationTarget;
    float _animationStrength = 0.1f;
    Vec3 _originalScale{1};
    FIELDS(_animationTarget, _animationStrength)
};

}  // namespace game
