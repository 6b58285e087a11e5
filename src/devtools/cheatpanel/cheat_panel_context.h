#pragma once
#include "devtools/cheatpanel/cheat_entry.h"

namespace game {

// Who has registered an entry. Each registration has one of its own, which takes the entry out again.
struct CheatRegistration { const void* Requestor = nullptr; };
using CheatIdentifier = std::shared_ptr<const CheatRegistration>;

// A category, which is a tab of the panel, or a group, which is a box in it.
struct CheatContainerDefinition {
    std::string Id, Name, Description;
    float SortOrder = 0;
    void MergeWith(const CheatContainerDefinition& other);               // takes over what it doesn't say itself
};
using CheatContainer = std::shared_ptr<const CheatContainerDefinition>;

// All entries in the order in which they are shown.
struct CheatGroupItems {
    CheatContainer Definition;
    std::vector<std::shared_ptr<CheatEntry>> Entries;
};
struct CheatCategoryItems {
    CheatContainer Definition;
    std::vector<CheatGroupItems> Groups;
};
struct CheatPanelSortedItems {
    std::shared_ptr<const std::vector<CheatCategoryItems>> ItemsByCategory = std::make_shared<std::vector<CheatCategoryItems>>();
    std::vector<CheatGroupItems> SelectedCategoryItemsByGroup;
};

// What the cheat panel shows: buttons, values and choices, which code fills in and takes out.
//     context.RegisterValue<int>(this, [] { return fuel; }, [](int liters) { fuel = liters; }, {.Name = "Fuel", .GroupId = "Airplane"});
//     context.UnregisterRequestor(this);
class CheatPanelContext : public Object {
public:
    static constexpr float DefaultCategorySortOrder = -1;
    static constexpr const char *DefaultCategoryId = "(Auto)", *DefaultGroupId = "(Auto)";
    static constexpr const char *NullValueName = "<null>", *EmptyValueName = "<empty_name>";
    static const CheatIdentifier CheatIdentifierEmpty;                   // of what was not registered: the library is switched off

    int Version() const { return m_version; }                            // one more with each change
    Event<> OnChanged;
    const std::vector<std::shared_ptr<CheatEntry>>& Entries() const { return m_entries; }                // as they were registered

    // ---- Buttons and values. Whoever registers something takes it out before he goes. ---------------------------------------------------
    using Getter = CheatEntryValue::Getter;
    using Setter = CheatEntryValue::Setter;
    using Element = CheatEntrySelectValue::Element;
    CheatIdentifier RegisterButton(const void* requestor, std::function<void()> action, std::string hotkey,
        std::vector<std::string> hotkeyModifiers, CheatOptions options);
    CheatIdentifier RegisterButton(const void* requestor, std::function<void()> action, CheatOptions options);
    CheatIdentifier RegisterValue(const void* requestor, const BoxedType& type, Getter getValue, Setter setValue, CheatOptions options);
    CheatIdentifier RegisterValue(
        const void* requestor, const BoxedType& type, Getter getValue, bool scrollableByDragging, CheatOptions options);
    template<class T> CheatIdentifier RegisterValue(
        const void* requestor, std::function<T()> getValue, std::type_identity_t<std::function<void(T)>> setValue, CheatOptions options) {
        return RegisterValue(
            requestor, BoxedType::Of<T>(), [getValue]() -> Boxed { return getValue(); },
            Setter([setValue](const Boxed& value) { setValue(value.As<T>()); }), std::move(options));
    }
    template<class T>
    CheatIdentifier RegisterValue(const void* requestor, std::function<T()> getValue, bool scrollableByDragging, CheatOptions options) {
        return RegisterValue(
            requestor, BoxedType::Of<T>(), [getValue]() -> Boxed { return getValue(); }, scrollableByDragging, std::move(options));
    }

    // ---- One of several. Without `selectedValue` the entry remembers what was chosen, at first the first one. ---------------------------
    CheatIdentifier RegisterSelectValue(const void* requestor, const BoxedType& type, CheatEntrySelectValue::List values,
        std::function<void(const Element&)> onValueSelected, std::function<std::optional<Element>()> selectedValue, bool addDefaultValue,
        CheatOptions options);
    template<class T> CheatIdentifier RegisterSelectValue(const void* requestor, std::function<std::vector<T>()> values,
        std::type_identity_t<std::function<void(T)>> onValueSelected, bool addDefaultValue, CheatOptions options,
        std::type_identity_t<std::function<std::string(const T&)>> getItemName = {},
        std::type_identity_t<std::function<T()>> selectedValue = {}) {
        auto element = [getItemName](const T& item) { return Element(getItemName ? getItemName(item) : Boxed(item).Text(), item); };
        std::function<std::optional<Element>()> selected;
        if (selectedValue) selected = [=] { return std::optional(element(selectedValue())); };
        auto list = [=] {
            std::vector<Element> elements;
            for (const T& item : values()) elements.push_back(element(item));
            return elements;
        };
        return RegisterSelectValue(
            requestor, BoxedType::Of<T>(), list, [=](const Element& chosen) { onValueSelected(chosen.Value.As<T>()); }, selected,
            addDefaultValue, std::move(options));
    }

    void UnregisterCheat(const CheatIdentifier& identifier);
    void UnregisterRequestor(const void* requestor);                     // all that is his

    // ---- Categories and groups ----------------------------------------------------------------------------------------------------------
    void DefineCategory(const CheatContainerDefinition& definition);
    void DefineGroup(const std::string& categoryId, const CheatContainerDefinition& definition);
    CheatContainer GetCategoryDefinition(std::string id, const std::string& groupId);                    // made when there is none
    CheatContainer GetGroupDefinition(std::string id, std::string categoryId);
    CheatPanelSortedItems GetGroupedEntries(std::string& selectedCategoryId);        // becomes the first one when there is none of that id

    // ---- What is said once for all members of a type ------------------------------------------------------------------------------------
    struct ValueAdapter {                                                // they are shown as something else
        const BoxedType *TypeFrom, *TypeTo;
        std::function<Boxed(const Boxed& source)> Get;
        std::function<void(const Boxed& source, const Boxed& value)> Set;
    };
    using NameAdapter = std::function<std::string(const Boxed&)>;
    using ValuesSource = std::function<std::vector<Boxed>()>;
    template<class From, class To> void AddValueAdapter(std::function<To(From)> getter, std::function<void(From, To)> setter) {
        Keep(ValueAdapters, BoxedType::Of<From>(), ValueAdapter{&BoxedType::Of<From>(), &BoxedType::Of<To>(),
            [getter](const Boxed& source) -> Boxed { return getter(source.As<From>()); },
            [setter](const Boxed& source, const Boxed& value) { setter(source.As<From>(), value.As<To>()); }});
    }
    template<class T> void AddNameAdapter(std::function<std::string(T)> getName) {
        Keep(NameAdapters, BoxedType::Of<T>(), NameAdapter([getName](const Boxed& value) {
            try { return getName(value.As<T>()); } catch (const std::exception&) { return "getName(" + value.Text() + ") Exception"; }
        }));
    }
    template<class T> void AddValuesSource(std::function<std::vector<T>()> getValues) {
        Keep(ValuesSources, BoxedType::Of<T>(), ValuesSource([getValues] {
            const auto values = getValues();
            return std::vector<Boxed>(values.begin(), values.end());
        }));
    }
    std::map<const BoxedType*, ValueAdapter> ValueAdapters;
    std::map<const BoxedType*, NameAdapter> NameAdapters;
    std::map<const BoxedType*, ValuesSource> ValuesSources;

private:
    static bool IsSwitchedOn();                                          // the whole library
    template<class M, class V> static void Keep(M& map, const BoxedType& type, V value) {                // the first one counts
        if (!IsSwitchedOn()) return;
        if (!map.emplace(&type, std::move(value)).second) throw std::invalid_argument("there is one for " + type.name + " already");
    }
    CheatIdentifier AddCheat(const void* requestor, std::shared_ptr<CheatEntry> entry);
    void DispatchChange();
    std::vector<CheatCategoryItems> Sort();

    int m_version = 0;
    std::vector<std::shared_ptr<CheatEntry>> m_entries;
    std::vector<std::pair<CheatIdentifier, std::shared_ptr<CheatEntry>>> m_entriesByIdentifiers;
    std::map<std::string, CheatContainer> m_categoriesDefinitions;
    std::map<std::string, std::map<std::string, CheatContainer>> m_groupsDefinitions;                    // by category, by group
    std::map<std::string, std::string> m_defaultCategoryByGroup;
    std::shared_ptr<const std::vector<CheatCategoryItems>> m_cachedItemsByCategory;                      // null: something has changed
};

}  // namespace game
