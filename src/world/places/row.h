#pragma once
#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>
#include <string>
#include <string_view>

namespace game {

inline std::string_view Trimmed(std::string_view text) {
    while (!text.empty() && uint8_t(text.back()) <= ' ') text.remove_suffix(1);
    while (!text.empty() && uint8_t(text.front()) <= ' ') text.remove_prefix(1);
    return text;
}

// A line of a table, read field by field: "45.5;9.25;E;ABC". Throws what is wrong with it.
class Row {
public:
    explicit Row(std::string_view line) : m_rest(line) {}

    std::string_view Text() {
        if (m_done) throw std::invalid_argument("field " + std::to_string(m_fields + 1) + " is missing");
        size_t end = m_rest.find(';');
        auto field = m_rest.substr(0, end);
        m_done = end == m_rest.npos;
        if (!m_done) m_rest.remove_prefix(end + 1);
        ++m_fields;
        return field;
    }
    template<class T> T Number() {                     // blanks around it are fine
        auto field = Text(), text = Trimmed(field);
        if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
        T number{};
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(double(number)))
            throw std::invalid_argument("\"" + std::string(field) + "\" is no number");
        return number;
    }

private:
    std::string_view m_rest;
    int m_fields = 0;
    bool m_done = false;
};

// f(line) for each line of a text, without its line feed. What follows the last one counts, too, unless it is empty.
template<class F> void EachLine(std::string_view text, F f) {
    while (!text.empty()) {
        size_t end = std::min(text.find('\n'), text.size());
        f(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
}

}  // namespace game
