/*
 * Keeps the registered entries and sorts them into categories and groups for the panel. Each
 * registration goes into two lists, one in plain order and one by identifier, and both must change
 * together. Every change drops the sorted cache, counts the version up and raises OnChanged; the
 * next GetGroupedEntries sorts again. Definitions that nobody has given are made during sorting
 * and kept. While the library is switched off, registering, defining and taking out do nothing.
 */
#include "devtools/cheatpanel/cheat_panel_context.h"

#include "devtools/cheatpanel/cheat_panel_service.h"

namespace game {

// Its owner is nobody else's requestor.
const CheatIdentifier CheatPanelContext::CheatIdentifierEmpty = [] {
    // Only its address counts. Being static it stays for good, so no later object can get the same
    // one.
    static const char nobody = 0;
    return std::make_shared<CheatRegistration>(&nobody);
}();

// What is said here wins. An order of 0 counts as unsaid, even if it was set on purpose: 0 meets 5
// and becomes 5, while -1 stays.
void CheatContainerDefinition::MergeWith(const CheatContainerDefinition& other) {
    if (Name.empty()) Name = other.Name;
    if (Description.empty()) Description = other.Description;
    if (SortOrder == 0) SortOrder = other.SortOrder;
}

bool CheatPanelContext::IsSwitchedOn() { return CheatPanelService::Enabled; }
void CheatPanelContext::DispatchChange() {
    if (!IsSwitchedOn()) return;
    // The cache goes before the event, so that a listener who asks for the entries at once gets
    // the new ones.
    m_cachedItemsByCategory.reset();
    ++m_version;
    OnChanged();
}

// ---- Entries ----------------------------------------------------------------------------------------------------------------------------
CheatIdentifier CheatPanelContext::AddCheat(const void* requestor, std::shared_ptr<CheatEntry> entry) {
    if (!IsSwitchedOn()) return CheatIdentifierEmpty;
    auto identifier = std::make_shared<CheatRegistration>(requestor);
    m_entries.push_back(entry);
    m_entriesByIdentifiers.emplace_back(identifier, entry);
    DispatchChange();
    return identifier;
}
CheatIdentifier CheatPanelContext::RegisterButton(const void* requestor, std::function<void()> action, std::string hotkey,
                                                  std::vector<std::string> hotkeyModifiers, CheatOptions options) {
    return AddCheat(requestor,
        std::make_shared<CheatEntryButton>(std::move(action), std::move(hotkey), std::move(hotkeyModifiers), std::move(options)));
}
CheatIdentifier CheatPanelContext::RegisterButton(const void* requestor, std::function<void()> action, CheatOptions options) {
    return RegisterButton(requestor, std::move(action), "", {}, std::move(options));
}
CheatIdentifier CheatPanelContext::RegisterValue(
    const void* requestor, const BoxedType& type, Getter getValue, Setter setValue, CheatOptions options) {
    return AddCheat(requestor, std::make_shared<CheatEntryValue>(type, std::move(getValue), std::move(setValue), std::move(options)));
}
CheatIdentifier CheatPanelContext::RegisterValue(
    const void* requestor, const BoxedType& type, Getter getValue, bool scrollableByDragging, CheatOptions options) {
    return AddCheat(requestor, std::make_shared<CheatEntryValue>(type, std::move(getValue), scrollableByDragging, std::move(options)));
}

CheatIdentifier CheatPanelContext::RegisterSelectValue(const void* requestor, const BoxedType& type, CheatEntrySelectValue::List values,
    std::function<void(const Element&)> onValueSelected, std::function<std::optional<Element>()> selectedValue, bool addDefaultValue,
    CheatOptions options) {
    auto entry = std::make_shared<CheatEntrySelectValue>(type, std::move(options));
    entry->AddDefaultValue = addDefaultValue;
    entry->Values = values;
    // The default is put in front each time the list is read. A type without zero() gives a none,
    // which Element names "<null>"; an int gives "0". The type is held by reference and must
    // outlive the entry, as those from BoxedType::Of do.
    if (addDefaultValue) entry->Values = [&type, values] {
        const Boxed byItself = type.zero ? type.zero() : Boxed();
        std::vector<Element> all{{byItself.Text(), byItself}};
        std::ranges::move(values(), std::back_inserter(all));
        return all;
    };

    entry->SelectedValue = selectedValue;
    entry->OnValueSelected = onValueSelected;
    if (!selectedValue) {
        // Both functions share this one choice, and copies of them do too. The first reading
        // settles it: with "a" and "b" it is "a", and stays so if the list changes later. An empty
        // list settles nothing, and is asked again next time.
        auto chosen = std::make_shared<std::optional<Element>>();
        entry->SelectedValue = [chosen, list = entry->Values] {
            if (*chosen) return *chosen;
            if (auto all = list(); !all.empty()) *chosen = all[0];
            return *chosen;
        };
        entry->OnValueSelected = [chosen, onValueSelected](const Element& element) {
            *chosen = element;
            // Called last, so that it already finds the new choice if it reads the selected value.
            onValueSelected(element);
        };
    }
    return AddCheat(requestor, entry);
}

void CheatPanelContext::UnregisterCheat(const CheatIdentifier& identifier) {
    if (!IsSwitchedOn()) return;
    const auto found = std::ranges::find(m_entriesByIdentifiers, identifier, [](auto& known) { return known.first; });
    if (found == m_entriesByIdentifiers.end()) return;
    // First this list, while `found` still points at the entry; erasing the pair would take that
    // away.
    m_entries.erase(std::ranges::find(m_entries, found->second));
    m_entriesByIdentifiers.erase(found);
    DispatchChange();
}
void CheatPanelContext::UnregisterRequestor(const void* requestor) {
    // A copy, because UnregisterCheat erases from the list itself. Three entries taken out mean
    // three changes, each with its event.
    const auto all = m_entriesByIdentifiers;
    for (auto& [identifier, entry] : all) if (identifier->Requestor == requestor) UnregisterCheat(identifier);
}

// ---- Categories and groups --------------------------------------------------------------------------------------------------------------
void CheatPanelContext::DefineCategory(const CheatContainerDefinition& definition) {
    if (!IsSwitchedOn()) return;
    m_categoriesDefinitions[definition.Id] = std::make_shared<CheatContainerDefinition>(definition);
    DispatchChange();
}
void CheatPanelContext::DefineGroup(const std::string& categoryId, const CheatContainerDefinition& definition) {
    if (!IsSwitchedOn()) return;
    // When two categories define the same group id, both definitions stay, but an entry that names
    // no category goes to the later one.
    m_defaultCategoryByGroup[definition.Id] = categoryId;
    m_groupsDefinitions[categoryId][definition.Id] = std::make_shared<CheatContainerDefinition>(definition);
    DispatchChange();
}

static std::string Known(const std::map<std::string, std::string>& map, const std::string& key) {
    const auto found = map.find(key);
    return found == map.end() ? "" : found->second;
}
CheatContainer CheatPanelContext::GetCategoryDefinition(std::string id, const std::string& groupId) {
    if (id.empty() && !groupId.empty()) id = Known(m_defaultCategoryByGroup, groupId);
    if (id.empty()) id = DefaultCategoryId;
    // A missing definition is kept in the map, so the same id gives the same pointer each time,
    // and Sort tells categories apart by that pointer. With an order of -1 it comes before those
    // that leave theirs at 0.
    auto& definition = m_categoriesDefinitions[id];
    if (!definition) definition = std::make_shared<CheatContainerDefinition>(id, id, "", DefaultCategorySortOrder);
    return definition;
}
CheatContainer CheatPanelContext::GetGroupDefinition(std::string id, std::string categoryId) {
    if (categoryId.empty()) categoryId = Known(m_defaultCategoryByGroup, id);
    if (categoryId.empty()) categoryId = DefaultCategoryId;
    if (id.empty()) id = DefaultGroupId;
    auto& definition = m_groupsDefinitions[categoryId][id];
    if (!definition) definition = std::make_shared<CheatContainerDefinition>(id, id);
    return definition;
}

// The item with that key, added at the end when it is the first of its kind.
template<class Items, class Is> static auto& FindOrAdd(Items& items, Is is, CheatContainer definition) {
    if (const auto found = std::ranges::find_if(items, is); found != items.end()) return *found;
    return items.emplace_back(std::move(definition));
}
static float Order(const CheatContainer& definition) { return definition->SortOrder; }

std::vector<CheatCategoryItems> CheatPanelContext::Sort() {
    std::vector<CheatCategoryItems> categories;
    for (auto& entry : m_entries) {
        const auto& options = entry->Options;
        const auto category = GetCategoryDefinition(options.CategoryId.value_or(""), options.GroupId.value_or(""));
        // This refers into `categories`, and holds only until another category is added, so it is
        // fetched anew for each entry.
        auto& groups = FindOrAdd(categories, [&](auto& items) { return items.Definition == category; }, category).Groups;

        // No group and an empty one are two, though they look the same.
        auto isOurs = [&](auto& items) { return items.Entries[0]->Options.GroupId == options.GroupId; };
        // A new group gets its first entry right here; isOurs relies on Entries[0] being there.
        FindOrAdd(groups, isOurs, GetGroupDefinition(options.GroupId.value_or(""), category->Id)).Entries.push_back(entry);
    }

    // Stable, so equal orders keep the sequence in which their first entries were registered.
    std::ranges::stable_sort(categories, {}, [](auto& items) { return Order(items.Definition); });
    for (auto& category : categories) {
        std::ranges::stable_sort(category.Groups, {}, [](auto& items) { return Order(items.Definition); });
        for (auto& group : category.Groups)
            std::ranges::stable_sort(group.Entries, {}, [](auto& entry) { return entry->Options.SortOrder; });
    }
    return categories;
}
CheatPanelSortedItems CheatPanelContext::GetGroupedEntries(std::string& selectedCategoryId) {
    if (!IsSwitchedOn()) return {};
    if (!m_cachedItemsByCategory) m_cachedItemsByCategory = std::make_shared<std::vector<CheatCategoryItems>>(Sort());

    const auto& categories = *m_cachedItemsByCategory;
    auto selected = std::ranges::find(categories, selectedCategoryId, [](auto& items) { return items.Definition->Id; });
    if (selected == categories.end()) selected = categories.begin();
    selectedCategoryId = categories.empty() ? "" : selected->Definition->Id;
    // The caller shares the cached list, which therefore outlives a later change; the groups are
    // copied.
    return {m_cachedItemsByCategory, categories.empty() ? std::vector<CheatGroupItems>() : selected->Groups};
}

}  // namespace game
