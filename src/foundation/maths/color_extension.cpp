/*
 * Reads colours from hex text, two digits to a channel, once the prefixes are removed.
 */
#include "foundation/maths/color_extension.h"

#include "foundation/string_ext.h"

#include <charconv>
#include <stdexcept>

namespace game {

// "80" is 128 / 255, about 0.502. Both characters must be used up, so "1G" gives none, and so does
// "-1", which parses as a negative number.
static std::optional<float> Channel(std::string_view hex, size_t at) {
    int value = 0;
    auto end = hex.data() + at + 2;
    auto [stop, error] = std::from_chars(hex.data() + at, end, value, 16);
    if (error != std::errc() || stop != end || value < 0) return {};
    return float(value) / 255;
}
Color ToColor(std::string_view hex) {
    std::string digits = RemoveAll(RemoveAll(std::string(hex), "0x"), "#");
    // Also keeps the three reads below within the text.
    if (digits.size() < 6) throw std::invalid_argument("no colour: " + std::string(hex));
    Color color(Channel(digits, 0).value_or(0), Channel(digits, 2).value_or(0), Channel(digits, 4).value_or(0));
    if (digits.size() == 8) {
        auto alpha = Channel(digits, 6);
        if (!alpha) throw std::invalid_argument("no colour: " + std::string(hex));
        color.a = *alpha;
    }
    return color;
}

}  // namespace game
