#pragma once
#include "devtools/cheatpanel/cheat_panel_views.h"

namespace game {

// The cheat panel: a tab for each category, a box for each group, a row for each entry. It follows its context.
//     panel.Init(&context, {this, &Page::Close});
class CheatPanelCanvas : public Component {
public:
    Event<const std::string&> OnTabChanged;                              // with the category's id

    void Init(CheatPanelContext* context, Callback<> close);
    void Reset();                                                        // an empty panel
    const std::string& SelectedCategoryId() const { return m_selectedCategoryId; }
    void SetSelectedCategoryId(const std::string& id);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override { if (m_scheduleUpdate) BuildContext(); }

private:
    void BuildContext();
    void HandleCategoryClick(const std::string& categoryId);
    void HandleValueApplied(const CheatEntry& entry);
    void HandleValueSelectRequest(const CheatEntrySelectValue& entry);
    void HandleContextOnChanged() { m_scheduleUpdate = true; }           // many changes, one new picture

    Ref<Node> m_categoriesContainer, m_groupsContainer;
    Ref<CheatPanelSelectValueCanvas> m_selectValueItemsCanvas;
    Ref<CheatPanelCategory> m_categoryTemplate;
    Ref<CheatPanelGroup> m_groupTemplate;
    Ref<CheatPanelEntry> m_entryTemplate;
    Ref<Button> m_closeButton;
    FIELDS(m_categoriesContainer, m_groupsContainer, m_selectValueItemsCanvas, m_categoryTemplate, m_groupTemplate, m_entryTemplate,
        m_closeButton)

    Ref<CheatPanelContext> m_context;
    Callback<> m_close;
    bool m_scheduleUpdate = false;
    std::string m_selectedCategoryId;                                    // empty: none
    CheatViews<CheatPanelCategory> m_categories;
    CheatViews<CheatPanelGroup> m_groups;
    CheatViews<CheatPanelEntry> m_entries;
};

}  // namespace game
