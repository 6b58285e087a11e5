/*
 * Keeps the tables that describe the members of classes, and turns them into entries of a context.
 * A table registers in a list sorted by name; InitAttributedCheats goes through it, first for
 * categories and groups, then for one entry per attribute of a member. CheatSource ties a table to
 * an object, or to none for static members, and finds the members that an attribute names. The
 * resulting functions point into the table and at the object, so tables must stay where they are
 * and an object's entries must be removed before it goes.
 */
#include "devtools/cheatpanel/cheat_table.h"

#include "devtools/cheatpanel/cheat_panel_context.h"

namespace game {

using Utils = CheatPanelReflectionUtils;
using List = std::vector<Boxed>;

// ---- The tables -------------------------------------------------------------------------------------------------------------------------
CheatContainerDefinition CheatCategoryAttribute::GetDefinition() const { return {Id, Name, "", SortOrder}; }
CheatContainerDefinition CheatGroupAttribute::GetDefinition() const { return {Id, Name, Description, SortOrder}; }
CheatOptions CheatAttribute::GetOptions() const {
    return {.Name = Name,
        .Description = Description,
        .CategoryId = CategoryId,
        .GroupId = GroupId,
        .SortOrder = SortOrder,
        .HeightMult = HeightMult,
        .CloseAfterApply = CloseAfterApply,
        .AutoUpdate = AutoUpdate,
        .AutoUpdatePeriod = AutoUpdatePeriod,
        .SuppressExceptions = SuppressExceptions};
}

// The list is made at the first call, so a table can register while statics are being initialised,
// in whatever order that happens.
static std::vector<const CheatTable*>& Tables() {
    static std::vector<const CheatTable*> all;
    return all;
}
const std::vector<const CheatTable*>& CheatTable::All() { return Tables(); }
// Only the exact type counts: an object of a derived class does not find the table of its base.
const CheatTable* CheatTable::Of(const std::type_info& type) {
    for (auto* table : All()) if (table->type == type) return table;
    return nullptr;
}
bool CheatTable::Register() {
    // Sorting moves members, so references returned by Add must not be used after this. Members of
    // one kind keep their order.
    std::ranges::stable_sort(members, {}, &CheatMember::kind);
    auto& all = Tables();
    // Both sides are compared in lower case: Bee goes between ant and Cat. The list holds the
    // address, so the table must not move afterwards.
    all.insert(std::ranges::lower_bound(all, Lower(name), {}, [](auto* table) { return Lower(table->name); }), this);
    return true;
}

// A value may have several attributes; a second method of a name is another one.
CheatMember& CheatTable::Place(CheatMember member) {
    if (member.kind != CheatMember::Method) for (auto& known : members) if (known.name == member.name) return known;
    return members.emplace_back(std::move(member));
}
CheatMember& CheatTable::Add(CheatMember member, CheatMember::As as, CheatAttribute attribute) {
    CheatMember& placed = Place(std::move(member));
    placed.attributes.emplace_back(as, std::move(attribute));
    return placed;
}

// ---- Members that others name -----------------------------------------------------------------------------------------------------------
// One table, and the object whose members it lists, if it is not about static ones.
struct CheatSource {
    const CheatTable& table;
    Object* instance;
    // This is the start of the whole object, which can differ from the address of its Object part.
    // The accessors get only a void pointer, and the table was found by the exact type, so this
    // address fits.
    void* Self() const { return instance ? dynamic_cast<void*>(instance) : nullptr; }

    const CheatMember* Find(const std::string& name, bool methodsOnly = false) const {
        // The search goes on after a match, because a second one has to throw: two overloads of a
        // name can not be told apart.
        const CheatMember* found = nullptr;
        for (auto& member : table.members) {
            if (member.name != name || (methodsOnly && member.kind != CheatMember::Method)) continue;
            if (found) throw std::invalid_argument("Ambiguous match found: " + table.name + "." + name);
            found = &member;
        }
        return found;
    }

    // What a member answers that takes nothing: a method, a property or a field.
    template<class T> std::function<T()> GetFunction(const std::string& name, std::function<T()> fallback) const {
        // An empty name gives the fallback, and so does a method or property that does not fit,
        // after a logged error. An unknown name or a field of the wrong type gives an empty
        // function instead.
        if (name.empty()) return fallback;
        const auto* member = Find(name);
        const bool fits = member && member->type == &BoxedType::Of<T>();
        if (member && !fits) LogError(Format("Return type '{0}' is expected for member '{1}'", BoxedType::Of<T>().name, name));
        if (!member || (!fits && member->kind == CheatMember::Field))
            return LogError("Specified member '" + name + "' was not found"), nullptr;
        if (!member->parameters.empty()) LogError("No parameters are expected for member '" + name + "'");
        if (!fits || !member->parameters.empty()) return fallback;
        return [member, self = Self()] { return (member->get ? member->get(self) : member->call(self, {})).template As<T>(); };
    }

    // How a value is called, by a method that takes it.
    std::function<std::string(const Boxed&)> GetNameFunction(
        const std::string& name, std::function<std::string(const Boxed&)> fallback) const {
        if (name.empty()) return fallback;
        // Only methods are looked at, so a field of the same name does not make the match
        // ambiguous.
        const auto* method = Find(name, true);
        if (!method) return LogError("Specified member '" + name + "' was not found"), nullptr;
        const auto& expected = BoxedType::Of<Boxed>();
        if (method->type != &BoxedType::Of<std::string>()) {
            LogError(Format("Return type '{0}' is expected for member '{1}'", BoxedType::Of<std::string>().name, name));
            return fallback;
        }
        if (method->parameters.size() != 1) return LogError("Only parameter is expected for member '" + name + "'"), fallback;
        if (method->parameters[0] != &expected) return LogError("Parameter[0] is not '" + expected.name + "'"), fallback;
        return [method, self = Self()](const Boxed& value) { return method->call(self, value).As<std::string>(); };
    }
};

// ---- Entries ----------------------------------------------------------------------------------------------------------------------------
struct CategoryAndGroup { std::optional<std::string> CategoryId, GroupId; };

// Stands behind a button whose method takes parameters: the button is still listed, but only logs.
void Utils::ErrorAction() { LogError("No action was registered to this button. Please check the console for errors;"); }

// For a component with Id 12 on node Door, with hotkey K and modifier Ctrl, this gives Door #12
// and then (Ctrl+K), both in grey. Another kind of object gives just #12 before the hotkey, a
// static member only the hotkey.
static std::string GetNamePostfix(Object* caller, const CheatAttribute& attribute) {
    std::string postfix;
    if (caller) {
        const auto* component = dynamic_cast<Component*>(caller);
        postfix += "<color=#888888>" + (component ? " " + component->node->name : "") + " #" + std::to_string(caller->Id()) + "</color>";
    }
    if (!attribute.Hotkey.empty()) {
        postfix += "   <color=#888888>(";
        for (auto& modifier : attribute.HotkeyModifiers) postfix += modifier + "+";
        postfix += attribute.Hotkey + ")</color>";
    }
    return postfix;
}
static CheatOptions BuildOptions(
    const CheatSource& source, const CheatMember& member, const CheatAttribute& attribute, const CategoryAndGroup& place, bool hideName) {
    CheatOptions options = attribute.GetOptions();
    options.Name = hideName ? "" : (attribute.Name.empty() ? member.name : attribute.Name) + GetNamePostfix(source.instance, attribute);
    // The attribute's own category and group win; place holds those of the member or, failing
    // that, of the table.
    if (!options.CategoryId) options.CategoryId = place.CategoryId;
    if (!options.GroupId) options.GroupId = place.GroupId;
    // A method of the wrong type or with parameters falls back to AlwaysFalse, so the entry is off
    // rather than on.
    if (!attribute.ActivityFunctionName.empty())
        options.Enabled = source.GetFunction<bool>(attribute.ActivityFunctionName, Utils::AlwaysFalse);
    return options;
}
// An object's entries stand under its Object address and not under Self, because
// UnregisterInstanceCheats passes the former. Static entries stand under the context itself.
static const void* Requestor(const CheatPanelContext& context, const CheatSource& source) {
    return source.instance ? static_cast<const void*>(source.instance) : &context;
}

static void RegisterButton(CheatPanelContext& context, const CheatSource& source, const CheatMember& method,
    const CheatAttribute& attribute, const CategoryAndGroup& place) {
    std::function<void()> action = Utils::ErrorAction;
    if (method.parameters.empty()) action = [&method, self = source.Self()] { method.call(self, {}); };
    else LogError("Member '" + method.name + "' is expected to have no parameters");
    context.RegisterButton(Requestor(context, source), action, attribute.Hotkey, attribute.HotkeyModifiers,
        BuildOptions(source, method, attribute, place, false));
}

static void RegisterValue(CheatPanelContext& context, const CheatSource& source, const CheatMember& member, CheatMember::As as,
    const CheatAttribute& attribute, const CategoryAndGroup& place) {
    const bool isInfo = as == CheatMember::As::Info;
    const void* requestor = Requestor(context, source);
    CheatOptions options = BuildOptions(source, member, attribute, place, attribute.HideName || isInfo);

    const BoxedType* type = member.type;
    CheatEntryValue::Getter get;
    CheatEntryValue::Setter set;
    if (member.get) get = [&member, self = source.Self()] { return member.get(self); };
    if (member.set) set = [&member, self = source.Self()](const Boxed& value) { member.set(self, value); };
    // This comes after BuildOptions and overrides the activity function: what can not be set stays
    // disabled.
    if (!set) options.Enabled = Utils::AlwaysFalse;
    if (!get) {
        LogError("Can not find getter for member '" + member.name + "'");
        // The pointer is copied before an adapter changes type below, so the default is still of
        // the member's own type.
        get = [type] { return Utils::DefaultValue(*type); };
    }

    // An adapter writes into the value itself, not into the member.
    if (const auto found = context.ValueAdapters.find(type); found != context.ValueAdapters.end()) {
        const auto& adapter = found->second;
        // The order matters: the setter needs the getter of the unadapted value, which the next
        // line replaces. A missing setter stays missing.
        if (set) set = [adapter, get](const Boxed& value) { adapter.Set(get(), value); };
        get = [adapter, get] { return adapter.Get(get()); };
        type = adapter.TypeTo;
    }

    const auto known = context.ValuesSources.find(type);
    const bool isOfSource = attribute.GetValuesFunctionName.empty() && known != context.ValuesSources.end();
    // Values come from the named function first, then from the source known for the type, then
    // from the type's own list in all. If there is none of these, a setter makes a plain editable
    // value, and without one it is only shown.
    if (attribute.GetValuesFunctionName.empty() && !isOfSource) {
        if (type->all) context.RegisterSelectValue<Boxed>(requestor, type->all, set, false, options, {}, get);
        else if (set) context.RegisterValue(requestor, *type, get, set, options);
        else context.RegisterValue(requestor, *type, get, isInfo && attribute.ScrollableByDragging, options);
        return;
    }
    const auto values = isOfSource ? known->second : source.GetFunction<List>(attribute.GetValuesFunctionName, [] { return List(); });
    const auto name = context.NameAdapters.find(type);
    // A named function beats the adapter for the type; with neither, GetNameFunction gets an empty
    // name and returns Boxed::Text.
    const auto nameOf = attribute.GetValueNameFunctionName.empty() && name != context.NameAdapters.end()
        ? name->second : source.GetNameFunction(attribute.GetValueNameFunctionName, &Boxed::Text);
    context.RegisterSelectValue<Boxed>(requestor, values, set, isOfSource, options, nameOf, get);
}

// ---- A whole class ----------------------------------------------------------------------------------------------------------------------
static void TryToDefineCategoriesAndGroups(CheatPanelContext& context, const std::optional<CheatCategoryAttribute>& category,
    const std::vector<CheatGroupAttribute>& groups, const std::optional<std::string>& defaultCategory) {
    if (category) {
        auto definition = category->GetDefinition();
        definition.MergeWith(*context.GetCategoryDefinition(category->Id, ""));
        context.DefineCategory(definition);
    }
    for (auto& group : groups) {
        // A group without a CategoryId goes to the category declared beside it, then to the
        // default, then to the empty one.
        const std::string owner = group.CategoryId ? *group.CategoryId : category ? category->Id : defaultCategory.value_or("");
        auto definition = group.GetDefinition();
        definition.MergeWith(*context.GetGroupDefinition(group.Id, owner));
        context.DefineGroup(owner, definition);
    }
}

void Utils::InitAttributedCheats(CheatPanelContext& context, const CheatTable& table, Object* instance) {
    // The last group of the table counts, and a group's non-empty category replaces the one
    // before. With category A, group G1 in B and group G2 without a category, the default is B and
    // G2.
    CategoryAndGroup byDefault;
    if (table.category) byDefault.CategoryId = table.category->Id;
    for (auto& group : table.groups) {
        byDefault.GroupId = group.Id;
        if (group.CategoryId && !group.CategoryId->empty()) byDefault.CategoryId = group.CategoryId;
    }

    TryToDefineCategoriesAndGroups(context, table.category, table.groups, byDefault.CategoryId);
    for (auto& member : table.members)
        if (!instance || !member.isStatic) TryToDefineCategoriesAndGroups(context, member.category, member.groups, byDefault.CategoryId);

    // The source lives only during this call, so the functions capture the member and the object's
    // address, never the source.
    const CheatSource source{table, instance};
    for (auto& member : table.members) {
        // Static members are registered without an object and the others with one, so the static
        // ones do not come again with each instance.
        if (member.isStatic == bool(instance)) continue;
        CategoryAndGroup place = byDefault;
        if (member.category) place.CategoryId = member.category->Id;
        // Here the first group counts, while the table's default takes the last.
        if (!member.groups.empty()) place.GroupId = member.groups[0].Id;
        for (auto& [as, attribute] : member.attributes) {
            if (as == CheatMember::As::Button) RegisterButton(context, source, member, attribute, place);
            else RegisterValue(context, source, member, as, attribute, place);
        }
    }
}
void Utils::InitAttributedCheats(CheatPanelContext& context, const std::vector<std::string>& modules) {
    for (auto& module : modules)
        for (auto* table : CheatTable::All()) if (table->module == module) InitAttributedCheats(context, *table, nullptr);
}
// An object whose class has no table is passed over without an error.
void Utils::InitAttributedCheats(CheatPanelContext& context, Object& instance) {
    if (auto* table = CheatTable::Of(typeid(instance))) InitAttributedCheats(context, *table, &instance);
}

}  // namespace game
