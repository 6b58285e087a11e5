/*
 * Declares the parts the cheat panel is built of, and the pool that lets them serve again.
 * CheatViews hands out a waiting view or a copy of the original, and the view's Init then has to
 * fill it, because it may still carry what it showed before. Input leaves a view through the
 * callbacks given to Init. The list to choose from keeps a pool of its own for its items.
 */
#pragma once
#include "devtools/cheatpanel/cheat_panel_context.h"
#include "engine/ui_kit.h"

#include <deque>

namespace game {

// What waited longest, or a new one.
template<class T> Ref<T> GetPooledItem(std::deque<Ref<T>>& pool, const std::function<Ref<T>()>& itemFactory) {
    if (pool.empty()) return itemFactory();
    // The reference is copied before pop_front destroys the front element.
    Ref<T> item = pool.front();
    pool.pop_front();
    return item;
}

// The views of one kind that are shown now, and those that wait for their next use: none is ever destroyed.
template<class T> class CheatViews {
public:
    // The parent is set before the place, because a place counts among the children of one parent;
    // the view is switched on last, once it stands there.
    T& Take(const Ref<T>& original, Node& parent, int place) {
        Ref<T> view = GetPooledItem<T>(m_pool, [&]() -> Ref<T> { return &Instantiate(*original, &parent); });
        if (view->node->Parent() != &parent) view->node->SetParent(&parent);
        view->node->SetSiblingIndex(place);
        view->node->SetActive(true);
        // This refers to the view, not to the slot in m_current, so it stays good when the vector
        // grows.
        return *m_current.emplace_back(view);
    }
    // Views go back in the order in which they were taken: if the pool was empty, views 1, 2, 3
    // are taken next time as 1, 2, 3.
    void PutBack() {
        for (auto& view : m_current) {
            // A view that is gone by now is dropped and does not reach the pool.
            if (!view) continue;
            view->node->SetActive(false);
            m_pool.push_back(view);
        }
        m_current.clear();
    }
    const std::vector<Ref<T>>& Current() const { return m_current; }
private:
    std::deque<Ref<T>> m_pool;
    std::vector<Ref<T>> m_current;
};

// A tab.
class CheatPanelCategory : public Component {
public:
    void Init(const CheatContainerDefinition& definition, bool isSelected, Callback<> onSelection);
private:
    Ref<Button> m_button;
    Ref<Caption> m_label;
    Ref<Box> m_selectedView;                                             // changes its look
    FIELDS(m_button, m_label, m_selectedView)
};

// A row: what it is called, and the control that suits its kind.
class CheatPanelEntry : public Component {
public:
    using Entry = std::shared_ptr<CheatEntry>;
    void Init(Entry entry, Callback<> onApplied, Callback<const CheatEntrySelectValue&> onSelectValueRequest);

    void HandleValueEndEdit(const std::string& text);
    void HandleToggleChanged(bool isOn);
    void HandleButtonClick();
    void HandleSelectValueClicked();
    void SetExceptionInfo(const std::string& message, const std::exception& error);

protected:
    void OnUpdate() override;                                            // those that keep up with their value

private:
    // Null if there is no entry or it is of another kind. The pointer belongs to m_data, so it
    // should not be kept beyond the next Init.
    template<class T> T* Data() const { return dynamic_cast<T*>(m_data.get()); }
    template<class F> void Try(const char* complaint, F work);           // what goes wrong is shown here
    bool IsEnabled() const { return m_data && m_data->IsEnabled(); }
    void Update();
    void UpdateVisibility();
    void UpdateValue();
    void UpdateButton();
    void UpdateSelectValue();

    Ref<LayoutElement> m_layoutElement;
    Ref<Label> m_label, m_description, m_infoText;
    Ref<InputField> m_valueText;
    Ref<Toggle> m_toggle;
    Ref<Button> m_button, m_selectValueButton;
    Ref<Caption> m_buttonLabel, m_selectValueText;
    Ref<Node> m_texts, m_infoTextContainer;
    FIELDS(m_layoutElement, m_label, m_description, m_infoText, m_valueText, m_toggle, m_button, m_selectValueButton, m_buttonLabel,
        m_selectValueText, m_texts, m_infoTextContainer)

    std::optional<float> m_initialHeight;
    // Shared, so an entry removed from its context stays alive while a row still shows it.
    Entry m_data;
    Callback<> m_onApplied;
    Callback<const CheatEntrySelectValue&> m_onSelectValueRequest;
    std::optional<double> m_lastUpdateTime;                              // seconds of real time
};

// A box with the rows of one group.
class CheatPanelGroup : public Component {
public:
    using EntryFactory = std::function<void(const CheatPanelEntry::Entry&, Node& container, int place)>;
    // Makes no rows itself: entryFactory gets each entry with the container and its place there.
    void Init(const CheatGroupItems& group, const EntryFactory& entryFactory);
private:
    Ref<Label> m_label, m_description;
    Ref<Node> m_itemsContainer;
    FIELDS(m_label, m_description, m_itemsContainer)
};

// The list to choose a value from.
class CheatPanelSelectValueCanvasItem : public Component {
public:
    using Element = CheatEntrySelectValue::Element;
    void Init(const Element& element, Callback<const Element&> onSelection, bool selected);
private:
    Ref<Button> m_button;
    Ref<Caption> m_label;
    Ref<Box> m_selectedView;
    FIELDS(m_button, m_label, m_selectedView)
};
class CheatPanelSelectValueCanvas : public Component {
public:
    using Element = CheatEntrySelectValue::Element;
    void Init(const std::vector<Element>& elements, Callback<const Element&> onSelection, Callback<> close,
        const std::optional<Element>& selectedItem);
    void Show() { node->SetActive(true); }
    void Hide() { node->SetActive(false); }
private:
    // This only calls back and does not hide the list itself, so Init must have set m_close
    // before.
    void Close() { m_close(); }
    METHODS(Close)
    Ref<Node> m_itemsContainer;
    // The original that m_items copies when no item is waiting.
    Ref<CheatPanelSelectValueCanvasItem> m_itemTemplate;
    FIELDS(m_itemsContainer, m_itemTemplate)
    CheatViews<CheatPanelSelectValueCanvasItem> m_items;
    Callback<> m_close;
};

}  // namespace game
