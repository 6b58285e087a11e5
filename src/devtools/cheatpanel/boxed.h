#pragma once
#include "foundation/text_form.h"

#include <any>

namespace game {

class Boxed;

// What the cheat panel has to know of a type: enough to show its values, to compare them, and to read one that somebody has typed.
struct BoxedType {
    std::string name;                                                    // "int", "PlayFabServerType"
    std::string (*text)(const std::any& value);
    bool (*equal)(const std::any& a, const std::any& b);
    Boxed (*read)(const std::string& text) = nullptr;                    // throws what is wrong with the text; null: nobody can type one
    Boxed (*zero)() = nullptr;                                           // null: it begins as none
    std::vector<Boxed> (*all)() = nullptr;                               // of an enum, ordered by its numbers
    template<class T> static const BoxedType& Of();
};

// A value of any type, or none. A cheat's value travels in it between its class, the panel and whoever types.
class Boxed {
public:
    Boxed() = default;
    Boxed(const char* text) : Boxed(std::string(text)) {}
    template<class T> requires(!std::same_as<T, Boxed>) Boxed(T value) : m_type(&BoxedType::Of<T>()), m_value(std::move(value)) {}

    explicit operator bool() const { return m_type; }                    // false: none
    const BoxedType* Type() const { return m_type; }
    std::string Text() const { return m_type ? m_type->text(m_value) : ""; }
    template<class T> T As() const {                                     // none: T's default. Throws when it is of another type
        if constexpr (std::same_as<T, Boxed>) return *this;
        else return m_type ? std::any_cast<T>(m_value) : T();
    }
    friend bool operator==(const Boxed& a, const Boxed& b) {
        return a.m_type == b.m_type && (!a.m_type || a.m_type->equal(a.m_value, b.m_value));
    }

private:
    const BoxedType* m_type = nullptr;
    std::any m_value;
};

// ---- Inside -----------------------------------------------------------------------------------------------------------------------------
namespace boxing {
bool ReadBool(const std::string& text);                                  // "true" or "false", in any letter case
int64_t ReadWhole(const std::string& text, int64_t min, int64_t max);
uint64_t ReadPositive(const std::string& text, uint64_t max);
double ReadReal(const std::string& text, double max);                    // with the point of the player's language

// The types that can be typed. Others are shown, and chosen from a list.
template<class T> concept Typed = std::is_arithmetic_v<T> || std::same_as<T, std::string>;
template<Typed T> Boxed Read(const std::string& text) {
    using Limits = std::numeric_limits<T>;
    if constexpr (std::same_as<T, std::string>) return text;
    else if constexpr (std::same_as<T, bool>) return ReadBool(text);
    else if constexpr (std::is_floating_point_v<T>) return T(ReadReal(text, Limits::max()));
    else if constexpr (std::is_signed_v<T>) return T(ReadWhole(text, Limits::min(), Limits::max()));
    else return T(ReadPositive(text, Limits::max()));
}
template<NamedEnum T> std::vector<Boxed> All() {
    auto items = NamesOf(T()).items;
    std::ranges::stable_sort(items, {}, [](auto& item) { return unsigned(item.second); });
    std::vector<Boxed> values;
    for (auto& [name, number] : items) values.push_back(T(number));
    return values;
}
}  // namespace boxing

template<class T> const BoxedType& BoxedType::Of() {
    static const BoxedType type = [] {
        BoxedType type{
            .name = NameOf(typeid(T)),
            .text = [](const std::any& value) -> std::string {
                if constexpr (NamedEnum<T> || std::constructible_from<Arg, T>) return TextForm(std::any_cast<const T&>(value));
                else return NameOf(typeid(T));
            },
            .equal = [](const std::any& a, const std::any& b) {
                if constexpr (std::equality_comparable<T>) return std::any_cast<const T&>(a) == std::any_cast<const T&>(b);
                else return &a == &b;
            }};
        if constexpr (boxing::Typed<T>) type.read = boxing::Read<T>;
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) type.zero = []() -> Boxed { return T(); };
        if constexpr (NamedEnum<T>) type.all = boxing::All<T>;
        return type;
    }();
    return type;
}

}  // namespace game
