/*
 * Shortens texts, writes memory sizes in steps of 1024, and removes or splits at a given text.
 */
#include "foundation/string_ext.h"

#include <bit>

namespace game {

std::string StringExt::TruncateWithThreeDots(std::string_view str, int maxSize) {
    // The dots count towards maxSize: 10 keeps 7 characters.
    return int(Length(str)) < maxSize ? std::string(str) : Part(str, 0, std::max(maxSize - 3, 0)) + "...";
}
std::string StringExt::FormatMemSize(int64_t bytes) {
    if (bytes < 1024) return Format("{0} B", bytes);
    // The bit width less 1 is the whole part of log2: 1536 gives 10, so step 1 and "1.50 KB".
    int step = (std::bit_width(uint64_t(bytes)) - 1) / 10;               // 1: kilo, 2: mega ...
    return Format("{0:F2} {1}B", std::ldexp(double(bytes), -10 * step), std::string(1, "KMGTPE"[step - 1]));
}
std::string RemoveAll(std::string self, std::string_view values) {
    // An empty value would match forever. The search goes on at the gap, so taking "ab" out of
    // "aabb" leaves "ab".
    if (!values.empty()) for (size_t at = 0; (at = self.find(values, at)) != self.npos;) self.erase(at, values.size());
    return self;
}

std::vector<std::string> Split(std::string_view text, char at) {
    std::vector<std::string> parts;
    for (size_t end; (end = text.find(at)) != text.npos; text.remove_prefix(end + 1)) parts.emplace_back(text.substr(0, end));
    parts.emplace_back(text);
    return parts;
}

}  // namespace game
