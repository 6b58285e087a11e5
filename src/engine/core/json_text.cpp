#include "engine/core/json_text.h"

#include <algorithm>
#include <charconv>

namespace engine {

struct JsonText::Parser {
    std::string_view text;
    std::vector<JsonValue::Place>& places;
    size_t at = 0;
    const char* wrong = nullptr;

    char Peek() const { return at < text.size() ? text[at] : '\0'; }
    bool Fail(const char* what) { if (!wrong) wrong = what; return false; }
    bool Take(char c) { return Peek() == c && at < text.size() && ++at; }

    void SkipSpace() {
        while (at < text.size()) {
            if (uint8_t(text[at]) <= ' ') ++at;
            else if (text[at] != '/') return;
            else if (text.substr(at, 2) == "//") at = std::min(text.find('\n', at), text.size());
            else if (text.substr(at, 2) == "/*") at = std::min(text.find("*/", at + 2), text.size() - 2) + 2;
            else return;
        }
    }
    bool Value(int depth) {
        if (depth > 200) return Fail("nested too deeply");
        SkipSpace();
        size_t place = places.size();
        places.push_back({uint32_t(at), 0, 1, JsonValue::None, false});
        JsonValue::Kind kind = JsonValue::None;
        switch (Peek()) {
        case '{': kind = JsonValue::Object; if (!Items('}', depth)) return false; break;
        case '[': kind = JsonValue::List; if (!Items(']', depth)) return false; break;
        case '"': kind = JsonValue::Text; if (!String(places[place].escaped)) return false; break;
        case 't': kind = JsonValue::True; if (!Word("true")) return false; break;
        case 'f': kind = JsonValue::False; if (!Word("false")) return false; break;
        case 'n': kind = JsonValue::Null; if (!Word("null")) return false; break;
        default: kind = JsonValue::Number; if (!Number()) return false;
        }
        auto& p = places[place];
        p.kind = kind;
        p.end = uint32_t(at);
        p.size = uint32_t(places.size() - place);
        return true;
    }
    bool Items(char close, int depth) {
        ++at;
        for (;;) {
            SkipSpace();
            if (Take(close)) return true;
            if (close == '}') {
                if (Peek() != '"') return Fail("a name in quotes is missing");
                if (!Value(depth + 1)) return false;
                SkipSpace();
                if (!Take(':')) return Fail("a colon is missing");
            }
            if (!Value(depth + 1)) return false;
            SkipSpace();
            if (!Take(',') && Peek() != close) return Fail(close == '}' ? "a comma or } is missing" : "a comma or ] is missing");
        }
    }
    bool Word(std::string_view word) { return text.substr(at, word.size()) == word ? at += word.size() : Fail("unknown word"); }
    bool Number() {
        auto digits = [&] { size_t from = at; while (Peek() >= '0' && Peek() <= '9') ++at; return at > from; };
        Take('-');
        if (!digits()) return Fail("a value is missing");
        if (Take('.') && !digits()) return Fail("digits are missing");
        if (Take('e') || Take('E')) {
            if (!Take('-')) Take('+');
            if (!digits()) return Fail("digits are missing");
        }
        return true;
    }
    bool String(bool& escaped) {
        size_t from = at++;
        for (; at < text.size(); ++at) {
            if (text[at] == '"') return ++at;
            if (text[at] != '\\') continue;
            escaped = true;
            char c = ++at < text.size() ? text[at] : '\0';
            if (c == 'u') {
                const std::string_view digits = text.substr(at + 1, 4);
                constexpr const char* hex = "0123456789abcdefABCDEF";
                if (digits.size() < 4 || digits.find_first_not_of(hex) != digits.npos) return Fail("\\u needs four digits");
                at += 4;
            } else if (std::string_view("\"\\/bfnrt").find(c) == std::string_view::npos) return Fail("unknown escape");
        }
        at = from;                                                       // the line where it began says more than the last one
        return Fail("a quote is missing");
    }
};

JsonText::JsonText(std::string_view text) : text_(text) {
    Parser parser{text, places_};
    if (text.starts_with("\xEF\xBB\xBF")) parser.at = 3;
    if (text.size() >= UINT32_MAX) parser.Fail("too long");
    else if (parser.Value(0)) {
        parser.SkipSpace();
        if (parser.at < text.size()) parser.Fail("more text after the end");
    }
    if (!parser.wrong) return;
    const std::string_view before = text.substr(0, parser.at);
    error_ = std::to_string(1 + std::count(before.begin(), before.end(), '\n')) + ": " + parser.wrong;
}

int JsonValue::Line() const { return 1 + int(std::count(text_, text_ + place_->begin, '\n')); }

JsonValue JsonValue::operator[](std::string_view name) const {
    JsonValue found;                                                     // of equal names the last one holds
    std::string room;
    if (Is() == Object) for (JsonValue item : *this) if (item.Name().AsText(room) == name) found = item;
    return found;
}

static void AppendUtf8(std::string& out, uint32_t c) {
    auto more = [&](int shift) { out += char(0x80 | (c >> shift & 63)); };
    if (c < 0x80) out += char(c);
    else if (c < 0x800) { out += char(0xC0 | c >> 6); more(0); }
    else if (c < 0x10000) { out += char(0xE0 | c >> 12); more(6); more(0); }
    else { out += char(0xF0 | c >> 18); more(12); more(6); more(0); }
}
std::string_view JsonValue::AsText(std::string& room) const {
    std::string_view raw = Raw();
    if (Is() != Text) return raw;
    raw = raw.substr(1, raw.size() - 2);
    if (!place_->escaped) return raw;
    room.clear();
    auto code = [&](size_t at) { uint32_t c = 0; std::from_chars(&raw[at], &raw[at] + 4, c, 16); return c; };
    for (size_t i = 0; i < raw.size(); ++i) {
        if (raw[i] != '\\') { room += raw[i]; continue; }
        char c = raw[++i];
        if (c != 'u') {
            const size_t which = std::string_view("bfnrt").find(c);
            room += which == std::string_view::npos ? c : "\b\f\n\r\t"[which];
            continue;
        }
        uint32_t value = code(i + 1);
        i += 4;
        bool high = value >= 0xD800 && value < 0xDC00;
        uint32_t low = high && raw.substr(i + 1, 2) == "\\u" ? code(i + 3) : 0;
        if (low >= 0xDC00 && low < 0xE000) { value = 0x10000 + ((value - 0xD800) << 10) + (low - 0xDC00); i += 6; }
        else if (value >= 0xD800 && value < 0xE000) value = 0xFFFD;      // half a character
        AppendUtf8(room, value);
    }
    return room;
}

}  // namespace engine
