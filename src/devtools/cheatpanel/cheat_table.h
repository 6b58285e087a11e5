#pragma once
#include "devtools/cheatpanel/cheat_entry.h"

namespace game {

struct CheatContainerDefinition;

// ---- What a class says about its cheats -------------------------------------------------------------------------------------------------
struct CheatCategoryAttribute {
    std::string Id, Name;                                                // without a name it is called by its id
    float SortOrder = 0;
    CheatContainerDefinition GetDefinition() const;
};
struct CheatGroupAttribute {
    std::string Id, Name, Description;
    float SortOrder = 0;
    std::optional<std::string> CategoryId;
    CheatContainerDefinition GetDefinition() const;
};
struct CheatAttribute {
    std::string Name, Description;                                       // without a name it is called like its member
    std::optional<std::string> CategoryId, GroupId;                      // none: the member's, or the class's
    float SortOrder = 0, HeightMult = 1;
    bool CloseAfterApply = false, AutoUpdate = false;
    float AutoUpdatePeriod = 0;                                          // seconds
    // Other members, by name: bool() says whether it can be used now; what there is to choose from; how a choice is called.
    std::string ActivityFunctionName, GetValuesFunctionName, GetValueNameFunctionName;
    bool SuppressExceptions = true;
    std::string Hotkey;                                                  // of buttons
    std::vector<std::string> HotkeyModifiers;
    bool HideName = false, ScrollableByDragging = false;                 // of values
    CheatOptions GetOptions() const;
};

// A member of such a class. `self` is null for what is static.
struct CheatMember {
    enum Kind { Method, Property, Field } kind;
    std::string name;
    bool isStatic;
    const BoxedType* type;                                               // of its value, or of what it returns; null: nothing
    std::vector<const BoxedType*> parameters;
    std::function<Boxed(void* self)> get;                                // none: it can only be written
    std::function<void(void* self, const Boxed&)> set;                   // none: it can only be read
    std::function<Boxed(void* self, const Boxed& argument)> call;        // of a method with one parameter at most

    enum class As { Button, Value, Info };
    std::vector<std::pair<As, CheatAttribute>> attributes;               // an entry for each
    std::optional<CheatCategoryAttribute> category;
    std::vector<CheatGroupAttribute> groups;
    CheatMember& In(CheatCategoryAttribute attribute) { category = std::move(attribute); return *this; }
    CheatMember& In(CheatGroupAttribute attribute) { groups.push_back(std::move(attribute)); return *this; }
};

// Which members of a class are cheats, and how they look in the panel. In the class's .cpp, by itself:
//
//     CHEATS(FuelCheats, "Game") {                                        "Game": the module that they are registered with
//         Category({.Id = "Airplane"});
//         Value(MEMBER(Liters), {.AutoUpdate = true});                   a variable
//         Value(MEMBER(Tank), &Self::SetTank, {.GetValuesFunctionName = "AllTanks"});               a function, and the one that writes
//         Button(MEMBER(Fill), {.Name = "Fill up", .SortOrder = 1});
//         Function(MEMBER(AllTanks));                                    only named by others
//     }
//
// For an object the table lists what its class has inherited, too.
class CheatTable {
public:
    const std::string name, module;
    const std::type_info& type;
    std::optional<CheatCategoryAttribute> category;
    std::vector<CheatGroupAttribute> groups;
    std::vector<CheatMember> members;                                    // methods first, then properties, then fields

    static const std::vector<const CheatTable*>& All();                  // by name
    static const CheatTable* Of(const std::type_info& type);

protected:
    CheatTable(const char* name, const char* module, const std::type_info& type) : name(name), module(module), type(type) {}
    bool Register();

    void Category(CheatCategoryAttribute attribute) { category = std::move(attribute); }
    void Group(CheatGroupAttribute attribute) { groups.push_back(std::move(attribute)); }
    template<class M> CheatMember& Button(const char* name, M method, CheatAttribute attribute = {}) {
        return Add(Describe(name, method), CheatMember::As::Button, std::move(attribute));
    }
    template<class M> CheatMember& Value(const char* name, M member, CheatAttribute attribute = {}) {
        return Add(Read(name, member), CheatMember::As::Value, std::move(attribute));
    }
    template<class M> CheatMember& Info(const char* name, M member, CheatAttribute attribute = {}) {
        return Add(Read(name, member), CheatMember::As::Info, std::move(attribute));
    }
    template<class M, class S>
    requires(!std::same_as<S, CheatAttribute>) CheatMember& Value(const char* name, M getter, S setter, CheatAttribute attribute = {}) {
        CheatMember property = Read(name, getter);
        property.set = Writer(setter);
        return Add(std::move(property), CheatMember::As::Value, std::move(attribute));
    }
    template<class M> CheatMember& Function(const char* name, M method) { return Place(Describe(name, method)); }

private:
    CheatMember& Place(CheatMember member);
    CheatMember& Add(CheatMember member, CheatMember::As as, CheatAttribute attribute);

    // ---- What the compiler knows of a member --------------------------------------------------------------------------------------------
    template<class T> using Plain = std::remove_cvref_t<T>;
    template<class T> static const BoxedType* TypeOf() {
        if constexpr (std::is_void_v<T>) return nullptr;
        else return &BoxedType::Of<Plain<T>>();
    }
    template<class F> static Boxed Result(F run) {
        if constexpr (std::is_void_v<decltype(run())>) return run(), Boxed();
        else return run();
    }

    template<class R, class... A> static CheatMember DescribeMethod(const char* name, bool isStatic, auto run) {
        CheatMember method{CheatMember::Method, name, isStatic, TypeOf<R>(), {TypeOf<A>()...}};
        if constexpr (sizeof...(A) == 0) method.call = [run](void* self, const Boxed&) { return Result([&] { return run(self); }); };
        if constexpr (sizeof...(A) == 1)
            method.call = [run](void* self, const Boxed& argument) {
                return Result([&] { return run(self, argument.As<Plain<A>>()...); });
            };
        return method;
    }
    template<class R, class... A> static CheatMember Describe(const char* name, R (*f)(A...)) {
        return DescribeMethod<R, A...>(name, true, [f](void*, A... a) { return f(a...); });
    }
    template<class C, class R, class... A> static CheatMember Describe(const char* name, R (C::*f)(A...)) {
        return DescribeMethod<R, A...>(name, false, [f](void* self, A... a) { return (static_cast<C*>(self)->*f)(a...); });
    }
    template<class C, class R, class... A> static CheatMember Describe(const char* name, R (C::*f)(A...) const) {
        return DescribeMethod<R, A...>(name, false, [f](void* self, A... a) { return (static_cast<C*>(self)->*f)(a...); });
    }

    template<class T> requires(!std::is_function_v<T>) static CheatMember Read(const char* name, T* field) {
        return {CheatMember::Field, name, true, TypeOf<T>(), {}, [field](void*) -> Boxed { return *field; },
            [field](void*, const Boxed& value) { *field = value.As<T>(); }};
    }
    template<class C, class T> requires(!std::is_function_v<T>) static CheatMember Read(const char* name, T C::*field) {
        return {CheatMember::Field, name, false, TypeOf<T>(), {}, [field](void* self) -> Boxed { return static_cast<C*>(self)->*field; },
                [field](void* self, const Boxed& value) { static_cast<C*>(self)->*field = value.As<T>(); }};
    }
    template<class M>
    requires(std::is_function_v<std::remove_pointer_t<M>> || std::is_member_function_pointer_v<M>) static CheatMember
        Read(const char* name, M getter) {
        CheatMember property = Describe(name, getter);
        property.kind = CheatMember::Property;
        property.get = [call = std::exchange(property.call, {})](void* self) { return call(self, {}); };
        return property;
    }
    template<class T> static std::function<void(void*, const Boxed&)> Writer(void (*setter)(T)) {
        return [setter](void*, const Boxed& value) { setter(value.As<Plain<T>>()); };
    }
    template<class C, class T> static std::function<void(void*, const Boxed&)> Writer(void (C::*setter)(T)) {
        return [setter](void* self, const Boxed& value) { (static_cast<C*>(self)->*setter)(value.As<Plain<T>>()); };
    }
};
#define MEMBER(name) #name, &Self::name
#define CHEATS(Class, module)                                                                \
    struct CheatsOf##Class : CheatTable {                                                    \
        using Self = Class;                                                                  \
        CheatsOf##Class() : CheatTable(#Class, module, typeid(Class)) { List(); }            \
        void List();                                                                         \
        static const bool registered;                                                        \
    };                                                                                       \
    const bool CheatsOf##Class::registered = (new CheatsOf##Class)->Register();              \
    void CheatsOf##Class::List()

// Turns tables into entries of a panel.
class CheatPanelContext;
struct CheatPanelReflectionUtils {
    // what is static, module by module
    static void InitAttributedCheats(CheatPanelContext& context, const std::vector<std::string>& modules);
    // the members of one object
    static void InitAttributedCheats(CheatPanelContext& context, Object& instance);
    static void InitAttributedCheats(CheatPanelContext& context, const CheatTable& table, Object* instance);
    static Boxed DefaultValue(const BoxedType& type) { return type.zero ? type.zero() : Boxed(); }
    static bool AlwaysFalse() { return false; }
    static void ErrorAction();
};

}  // namespace game
