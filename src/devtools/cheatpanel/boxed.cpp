/*
 * Turns text that somebody has typed into a number or a bool, or throws invalid_argument with the
 * refused text in quotes. The readers for numbers share one strict parser, and then check their
 * own range.
 */
#include "devtools/cheatpanel/boxed.h"

#include "foundation/string_ext.h"

#include <charconv>

namespace game::boxing {

[[noreturn]] static void Refuse(const std::string& text) { throw std::invalid_argument("\"" + text + "\" is no such value"); }
template<class T> static T Number(std::string text) {
    const std::string typed = text;
    // Spaces go wherever they stand, so "1 000" reads as 1000. from_chars takes no plus sign,
    // hence the next step.
    std::erase(text, ' ');
    if (text.starts_with('+')) text.erase(0, 1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) Refuse(typed);
    return value;
}

bool ReadBool(const std::string& text) {
    const std::string word = Lower(text);
    if (word != "true" && word != "false") Refuse(text);
    return word == "true";
}
int64_t ReadWhole(const std::string& text, int64_t min, int64_t max) {
    const auto value = Number<int64_t>(text);
    if (value < min || value > max) Refuse(text);
    return value;
}
uint64_t ReadPositive(const std::string& text, uint64_t max) {
    const auto value = Number<uint64_t>(text);
    if (value > max) Refuse(text);
    return value;
}
double ReadReal(const std::string& text, double max) {
    std::string number = text;
    // A half, written in the device's culture, shows its point: "0,5" gives a comma, and then
    // "2,5" is parsed as 2.5.
    const std::string point = Format(Culture::Device(), "{0:0.0}", 0.5).substr(1, 1);
    if (point == ",") std::ranges::replace(number, ',', '.');
    const auto value = Number<double>(number);
    if (std::abs(value) > max) Refuse(text);
    return value;
}

}  // namespace game::boxing
