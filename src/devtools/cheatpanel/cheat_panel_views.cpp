/*
 * Fills tabs, groups, rows and the list of values with what they have to show, and carries the
 * user's input back. Init of a row picks the controls for the kind of entry and then reads the
 * entry into them; OnUpdate repeats the reading for entries that ask for it. The handlers go the
 * other way: they change or run the entry and then call back. A failure inside Try is shown in the
 * row itself.
 */
#include "devtools/cheatpanel/cheat_panel_views.h"

#include "devtools/cheatpanel/cheat_table.h"
#include "ui/scene_object_extension.h"

namespace game {

COMPONENT(CheatPanelCategory)
COMPONENT(CheatPanelEntry)
COMPONENT(CheatPanelGroup)
COMPONENT(CheatPanelSelectValueCanvasItem)
COMPONENT(CheatPanelSelectValueCanvas)

// A view serves again and again, and does only what it was told last.
static void Bind(Button& button, Callback<> call) {
    button.clicked.RemoveAll();
    button.clicked.Add(std::move(call));
}
static void ShowChosen(Box& box, bool chosen) { box.SetLook(chosen ? "tab.chosen" : "tab"); }

void CheatPanelCategory::Init(const CheatContainerDefinition& definition, bool isSelected, Callback<> onSelection) {
    m_label->SetText(definition.Name);
    ShowChosen(*m_selectedView, isSelected);
    Bind(*m_button, onSelection);
}

void CheatPanelGroup::Init(const CheatGroupItems& group, const EntryFactory& entryFactory) {
    SetTextOrDisable(*m_label, group.Definition->Name);
    SetTextOrDisable(*m_description, group.Definition->Description);
    // The index is the place, so rows stand in the order of Entries.
    for (int i = 0; i < int(group.Entries.size()); ++i) entryFactory(group.Entries[size_t(i)], *m_itemsContainer, i);
}

// ---- A row ------------------------------------------------------------------------------------------------------------------------------
void CheatPanelEntry::Init(Entry entry, Callback<> onApplied, Callback<const CheatEntrySelectValue&> onSelectValueRequest) {
    // The first height is remembered because Set overwrites it: 40 with a HeightMult of 2 gives
    // 80, and a later use with 1 gives 40 again, not 80.
    if (!m_initialHeight) m_initialHeight = m_layoutElement->Sizes(1).preferred;
    const float height = *m_initialHeight * entry->Options.HeightMult;
    m_layoutElement->Set(1, {height, height, -1});

    m_data = std::move(entry);
    m_onApplied = onApplied;
    m_onSelectValueRequest = onSelectValueRequest;
    // A reused row must not wait out the period of the entry it showed before.
    m_lastUpdateTime.reset();
    UpdateVisibility();

    m_valueText->ended.Add(this, &CheatPanelEntry::HandleValueEndEdit);
    m_toggle->changed.Add(this, &CheatPanelEntry::HandleToggleChanged);
    m_button->clicked.Add(this, &CheatPanelEntry::HandleButtonClick);
    m_selectValueButton->clicked.Add(this, &CheatPanelEntry::HandleSelectValueClicked);
    Update();
}
void CheatPanelEntry::OnUpdate() {
    if (!m_data || (!m_data->Options.AutoUpdate && !m_data->Options.AutoUpdatePeriod)) return;
    // With a period of 0.5 and a last update at 10.0, frames up to and including 10.5 are passed
    // over. Without a last update nothing is held back.
    if (m_data->Options.AutoUpdatePeriod && m_lastUpdateTime && Time::real <= *m_lastUpdateTime + m_data->Options.AutoUpdatePeriod) return;
    Update();
    m_lastUpdateTime = Time::real;
}
void CheatPanelEntry::Update() {
    // Each of the three returns at once if the entry is not of its kind.
    UpdateButton();
    UpdateValue();
    UpdateSelectValue();
}

// The complaint is shown and logged in either case; SuppressExceptions decides only whether the
// exception goes on to the caller.
template<class F> void CheatPanelEntry::Try(const char* complaint, F work) {
    try {
        work();
    } catch (const std::exception& error) {
        SetExceptionInfo(complaint, error);
        if (!m_data->Options.SuppressExceptions) throw;
    }
}
void CheatPanelEntry::SetExceptionInfo(const std::string& message, const std::exception& error) {
    // UpdateVisibility may have hidden the texts of a row without name and description. The
    // message replaces the description until the next Init.
    m_texts->SetActive(true);
    SetTextOrDisable(*m_description, message);
    LogError(message + "\n" + error.what());
}

void CheatPanelEntry::UpdateVisibility() {
    Try("Can not update visibility", [&] {
        const auto* value = Data<CheatEntryValue>();
        // A button carries its name itself, so the label stays empty for it. A bool gets the
        // toggle instead of the text field.
        const bool isButton = Data<CheatEntryButton>(), isToggle = value && &value->ValueType == &BoxedType::Of<bool>();
        SetTextOrDisable(*m_label, isButton ? "" : m_data->Options.Name);
        SetTextOrDisable(*m_description, m_data->Options.Description);
        // This reads what the two calls above have just switched, so it has to follow them.
        m_texts->SetActive(m_label->node->ActiveSelf() || m_description->node->ActiveSelf());

        m_button->node->SetActive(isButton);
        m_toggle->node->SetActive(isToggle);
        m_infoTextContainer->SetActive(value && value->ScrollableByDragging);
        m_valueText->node->SetActive(value && !isToggle && !value->ScrollableByDragging);
        m_selectValueButton->node->SetActive(Data<CheatEntrySelectValue>());
    });
}
void CheatPanelEntry::UpdateValue() {
    auto* entry = Data<CheatEntryValue>();
    if (!entry) return;
    Try("Can not update value", [&] {
        const Boxed value = entry->GetValue();
        // What is being typed is left alone; the field catches up at an update after it has lost
        // the focus.
        if (!m_valueText->Focused()) m_valueText->SetTextSilently(value.Text());
        m_infoText->SetText(value.Text());
        if (&entry->ValueType == &BoxedType::Of<bool>()) m_toggle->SetOnSilently(value.As<bool>());       // nobody has pressed it
        m_toggle->SetInteractable(IsEnabled());
        m_valueText->SetInteractable(IsEnabled());
        m_valueText->readOnly = !IsEnabled();
    });
}
void CheatPanelEntry::UpdateButton() {
    if (!Data<CheatEntryButton>()) return;
    m_buttonLabel->SetText(m_data->Options.Name);
    m_button->SetInteractable(IsEnabled());
}
void CheatPanelEntry::UpdateSelectValue() {
    auto* entry = Data<CheatEntrySelectValue>();
    if (!entry) return;
    Try("Can not update selectable value", [&] {
        const auto selected = entry->SelectedValue();
        m_selectValueText->SetText(selected ? selected->Name : "");
        m_selectValueButton->SetInteractable(IsEnabled());
    });
}

void CheatPanelEntry::HandleValueEndEdit(const std::string& text) {
    auto* entry = Data<CheatEntryValue>();
    // The state of the control dates from the last Update, so the entry is asked again.
    if (!entry || !IsEnabled()) return;
    // Try takes a plain pointer, so the text is built here and outlives the call.
    const std::string complaint = "Could not convert value '" + text + "' to '" + entry->ValueType.name + "'";
    Try(complaint.c_str(), [&] {
        bool changed;
        try {
            changed = entry->TrySetValue(text);
        } catch (const std::exception&) {                                // field and value agree again
            // The former value is not kept: the entry takes the default of its type, and the
            // rethrow brings the complaint into the row.
            const Boxed usual = CheatPanelReflectionUtils::DefaultValue(entry->ValueType);
            entry->SetValue(usual);
            m_valueText->SetTextSilently(usual.Text());
            throw;
        }
        if (!changed) return;
        m_valueText->SetTextSilently(entry->GetValue().Text());          // "03" is 3
        m_onApplied();
    });
}
void CheatPanelEntry::HandleToggleChanged(bool isOn) {
    auto* entry = Data<CheatEntryValue>();
    if (!entry || !IsEnabled() || !entry->SetValue) return;
    entry->SetValue(isOn);
    m_onApplied();
}
void CheatPanelEntry::HandleButtonClick() {
    auto* entry = Data<CheatEntryButton>();
    if (!entry || !IsEnabled()) return;
    Try("Could not perform the click", [&] {
        entry->InvokeAction();
        m_onApplied();
    });
}
void CheatPanelEntry::HandleSelectValueClicked() {
    auto* entry = Data<CheatEntrySelectValue>();
    if (entry && IsEnabled()) Try("Could not perform the selection", [&] { m_onSelectValueRequest(*entry); });
}

// ---- The list to choose from ------------------------------------------------------------------------------------------------------------
void CheatPanelSelectValueCanvasItem::Init(const Element& element, Callback<const Element&> onSelection, bool selected) {
    m_label->SetText(element.Name);
    ShowChosen(*m_selectedView, selected);
    // The element is copied into the callback, so the caller's list need not outlive this call.
    Bind(*m_button, {this, [onSelection, element] { onSelection(element); }});
}
void CheatPanelSelectValueCanvas::Init(const std::vector<Element>& elements, Callback<const Element&> onSelection, Callback<> close,
                                       const std::optional<Element>& selectedItem) {
    m_close = close;
    // The old items go back first, so that they are taken again below instead of staying beside
    // new ones.
    m_items.PutBack();
    // Elements are compared by Value, not by Name: all that equal the selected value look chosen.
    const Boxed selected = selectedItem ? selectedItem->Value : Boxed();
    for (int i = 0; i < int(elements.size()); ++i) {
        const Element& element = elements[size_t(i)];
        m_items.Take(m_itemTemplate, *m_itemsContainer, i).Init(element, onSelection, element.Value == selected);
    }
}

}  // namespace game
