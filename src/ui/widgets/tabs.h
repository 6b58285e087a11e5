#pragma once
#include "ui/localization_tuple.h"

namespace game {

class UIBaseButton;

// The header of one tab: its place among its siblings is its number.
class TabItemButton : public Component {
public:
    int Index() const { return node->SiblingIndex(); }
    Event<int> TabSelected;                                              // pressed while it was not the current one
    void Select() { SetSelected(true); }
    void Deselect() { SetSelected(false); }
    void RefreshButton();
protected:
    void OnCreate() override;
private:
    void OnClick() { if (!isActive) TabSelected(Index()); }
    void SetSelected(bool on) { if (std::exchange(isActive, on) != on) RefreshButton(); }
    std::string _inactiveBackground = "tab", _activeBackground = "tab.chosen";       // looks of the button's box
    LocalizationTuple _name;
    Ref<UIBaseButton> _tabButton;
    bool isActive = false;
    FIELDS(_inactiveBackground, _activeBackground, _name, _tabButton)
};

// Shows one page of several at a time. Tabs whose feature is off are not there.
class TabManager : public Component {
public:
    void SelectTabByIndex(int index);
    void Refresh() { _tabContent->Changed(); }                           // places the headers anew
protected:
    void OnCreate() override;
private:
    struct TabContentData {
        Ref<TabItemButton> _tabButton;
        Ref<Node> _content;
        std::string _featureKey;                                         // empty: it is always there
        FIELDS(_tabButton, _content, _featureKey)
    };
    Ref<LayoutGroup> _tabContent;                                        // the row of headers
    std::vector<TabContentData> _tabs;
    FIELDS(_tabContent, _tabs)
};

// A simpler header, known by an id. Whoever lists them says which is the current one.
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
    Ref<UIBaseButton> _button;
    Callback<const std::string&> _onClick;
    std::string _id;
    FIELDS(_button)
};
// Shows that on the same node.
class GenericTabButtonAnimator : public Component {
protected:
    void OnCreate() override;
    virtual void OnSelectionChanged(bool isActive) = 0;
};

}  // namespace game
