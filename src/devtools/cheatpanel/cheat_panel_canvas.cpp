/*
 * Draws the entries of a context as tabs, boxes and rows. A change of the context only sets a
 * flag, and the next update rebuilds the whole picture; a click on a tab or a choice from the list
 * rebuilds it at once. Init hands over the context and the way to close. The context is listened
 * to only between enabling and disabling.
 */
#include "devtools/cheatpanel/cheat_panel_canvas.h"

#include "devtools/cheatpanel/cheat_panel_service.h"

namespace game {

COMPONENT(CheatPanelCanvas)

void CheatPanelCanvas::OnCreate() { if (m_closeButton) m_closeButton->clicked.Add(this, [this] { m_close(); }); }
void CheatPanelCanvas::OnEnable() {
    if (m_context) m_context->OnChanged.Add(this, &CheatPanelCanvas::HandleContextOnChanged);
    // Changes made while it was disabled went unheard, so it draws afresh.
    m_scheduleUpdate = true;
}
void CheatPanelCanvas::OnDisable() { if (m_context) m_context->OnChanged.Remove(this, &CheatPanelCanvas::HandleContextOnChanged); }

void CheatPanelCanvas::Init(CheatPanelContext* context, Callback<> close) {
    if (!context) throw std::invalid_argument("Specified 'context' is null. Non-null value is expected");
    if (m_context) m_context->OnChanged.Remove(this, &CheatPanelCanvas::HandleContextOnChanged);
    m_context = context;
    m_close = close;
    // When it isn't running yet, OnEnable subscribes instead.
    if (Running()) m_context->OnChanged.Add(this, &CheatPanelCanvas::HandleContextOnChanged);
    BuildContext();
    if (m_closeButton) m_closeButton->SetInteractable(bool(close));
}

void CheatPanelCanvas::Reset() {
    m_categories.PutBack();
    m_groups.PutBack();
    m_entries.PutBack();
    m_selectValueItemsCanvas->Hide();
}
void CheatPanelCanvas::BuildContext() {
    m_scheduleUpdate = false;
    if (!m_context) {
        LogWarning("Init() was not called. Initializing the panel with the default context.");
        // Init comes back here with a context set, so this happens once. With no close callback
        // the button can't be pressed.
        return Init(CheatPanelService::DefaultContext.get(), {});
    }
    Reset();

    // This may rewrite m_selectedCategoryId, so it has to come before the tabs are compared with
    // it.
    const auto items = m_context->GetGroupedEntries(m_selectedCategoryId);
    int place = 0;
    for (auto& category : *items.ItemsByCategory) {
        const std::string& id = category.Definition->Id;
        m_categories.Take(m_categoryTemplate, *m_categoriesContainer, place++)
            .Init(*category.Definition, id == m_selectedCategoryId, {this, [this, id] { HandleCategoryClick(id); }});
    }

    auto makeRow = [this](const CheatPanelEntry::Entry& entry, Node& container, int row) {
        m_entries.Take(m_entryTemplate, container, row).Init(entry, {this, [this, entry] { HandleValueApplied(*entry); }},
                                                             {this, &CheatPanelCanvas::HandleValueSelectRequest});
    };
    place = 0;
    for (auto& group : items.SelectedCategoryItemsByGroup) m_groups.Take(m_groupTemplate, *m_groupsContainer, place++).Init(group, makeRow);
}

// Only a different id raises the event; drawing is left to the caller.
void CheatPanelCanvas::SetSelectedCategoryId(const std::string& id) { if (std::exchange(m_selectedCategoryId, id) != id) OnTabChanged(id); }
void CheatPanelCanvas::HandleCategoryClick(const std::string& categoryId) {
    SetSelectedCategoryId(categoryId);
    BuildContext();
}
void CheatPanelCanvas::HandleValueApplied(const CheatEntry& entry) { if (entry.Options.CloseAfterApply) m_close(); }
void CheatPanelCanvas::HandleValueSelectRequest(const CheatEntrySelectValue& entry) {
    using Element = CheatEntrySelectValue::Element;
    // The callback is copied: the list stays open after this call and mustn't depend on the entry
    // still being there.
    auto choose = [this, onValueSelected = entry.OnValueSelected](const Element& element) {
        onValueSelected(element);
        m_selectValueItemsCanvas->Hide();
        BuildContext();
    };
    auto& list = *m_selectValueItemsCanvas;
    list.Init(entry.Values(), {this, choose}, {&list, &CheatPanelSelectValueCanvas::Hide}, entry.SelectedValue());
    list.Show();
}

}  // namespace game
