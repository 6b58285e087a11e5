#pragma once
#include "engine/ui_kit.h"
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
    void Translate();
protected:
    void OnCreate() override;
private:
    void OnClick() { if (!m_isActive) TabSelected(Index()); }
    void SetSelected(bool on) { if (std::exchange(m_isActive, on) != on) RefreshButton(); }
    std::string m_inactiveBackground = "tab", m_activeBackground = "tab.chosen";       // looks of the button's box
    LocalizationTuple m_name;
    Ref<UIBaseButton> m_tabButton;
    bool m_isActive = false;
    FIELDS(m_inactiveBackground, m_activeBackground, m_name, m_tabButton)
};

// Shows one page of several at a time. Tabs whose feature is off are not there.
class TabManager : public Component {
public:
    Event<> TabShown;                                                    // what is in it can be measured now
    void SelectTabByIndex(int index);
    void Refresh();                                                      // names and places of the headers
protected:
    void OnCreate() override;
private:
    struct TabContentData {
        Ref<TabItemButton> m_tabButton;
        Ref<Node> m_content;
        std::string m_featureKey;                                         // empty: it is always there
        FIELDS(m_tabButton, m_content, m_featureKey)
    };
    Ref<LayoutGroup> m_tabContent;                                        // the row of headers
    std::vector<TabContentData> m_tabs;
    FIELDS(m_tabContent, m_tabs)
};

// A simpler header, known by an id. Whoever lists them says which is the current one.
class GenericTabButton : public Component {
public:
    void Initialize(std::string id, Callback<const std::string&> onClick, const std::string& tabLabel);
    void ToggleTab(bool isActive);
    const std::string& Id() const { return m_id; }
    Event<bool> OnTabSelectionChanged;
protected:
    void OnCreate() override;
private:
    void OnClick() { m_onClick(m_id); }
    Ref<UIBaseButton> m_button;
    Callback<const std::string&> m_onClick;
    std::string m_id;
    FIELDS(m_button)
};
// Shows that on the same node.
class GenericTabButtonAnimator : public Component {
protected:
    void OnCreate() override;
    virtual void OnSelectionChanged(bool isActive) = 0;
};

}  // namespace game
