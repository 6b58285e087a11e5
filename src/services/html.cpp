#include "services/html.h"
#include "engine/text/format.h"

#include <algorithm>

namespace game {

namespace html {
using Words = std::initializer_list<std::string_view>;
bool OneOf(std::string_view word, Words words) { return std::find(words.begin(), words.end(), word) != words.end(); }
std::string Small(std::string_view text) {            // tags are ASCII
    std::string small(text);
    for (char& c : small) if (c >= 'A' && c <= 'Z') c += 32;
    return small;
}

// "&eacute;" and the like: the few that stand for what people can't type. Others are shown as written.
std::string Decoded(std::string_view text) {
    static constexpr std::pair<std::string_view, std::string_view> names[] = {
        {"amp", "&"}, {"lt", "<"}, {"gt", ">"}, {"quot", "\""}, {"apos", "'"}, {"nbsp", " "}, {"copy", "©"}, {"reg", "®"},
        {"trade", "™"}, {"euro", "€"}, {"ndash", "–"}, {"mdash", "—"}, {"hellip", "…"}, {"lsquo", "‘"}, {"rsquo", "’"}, {"ldquo", "“"},
        {"rdquo", "”"}, {"bull", "•"}, {"middot", "·"}};
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        size_t end = text[i] == '&' ? text.substr(0, i + 10).find(';', i) : text.npos;
        if (end == text.npos) { out += text[i]; continue; }
        std::string_view name = text.substr(i + 1, end - i - 1);
        if (name.starts_with('#')) {
            bool hex = name.size() > 1 && (name[1] | 32) == 'x';
            auto code = std::strtoul(std::string(name.substr(hex ? 2 : 1)).c_str(), nullptr, hex ? 16 : 10);
            if (code && code < 0x110000) out += engine::Encode(std::u32string(1, char32_t(code)));
            i = end;
            continue;
        }
        auto known = std::find_if(std::begin(names), std::end(names), [&](auto& n) { return n.first == name; });
        if (known == std::end(names)) { out += '&'; continue; }
        out += known->second;
        i = end;
    }
    return out;
}

// The value of one attribute in ' href="/more" class=x'.
std::string Attribute(std::string_view tag, std::string_view name) {
    const std::string small = Small(tag);
    for (size_t at = 0; (at = small.find(name, at)) != tag.npos; ++at) {
        size_t value = at + name.size();
        if (at == 0 || !(tag[at - 1] <= ' ') || value >= tag.size() || tag[value] != '=') continue;
        char quote = ++value < tag.size() ? tag[value] : 0;
        if (quote != '"' && quote != '\'') return Decoded(tag.substr(value, tag.find_first_of(" \t\r\n", value) - value));
        return Decoded(tag.substr(value + 1, tag.find(quote, value + 1) - value - 1));
    }
    return {};
}
// Behind the next "</script>" or the like; the end when there is none.
size_t Close(std::string_view page, size_t from, std::string_view name) {
    for (size_t at = from; (at = page.find("</", at)) != page.npos; at += 2)
        if (Small(page.substr(at + 2, name.size())) == name) return std::min(page.find('>', at), page.size() - 1) + 1;
    return page.size();
}
}  // namespace html

std::vector<Paragraph> ReadHtml(std::string_view page, const std::string& language) {
    using namespace html;
    const std::string mine = page.find("<section lang=\"" + language + '"') == page.npos ? "en" : language;
    auto forOthers = [&](std::string_view section) { auto lang = Attribute(section, "lang"); return !lang.empty() && lang != mine; };
    static constexpr Words WithinText = {"a", "b", "i", "u", "em", "strong", "span", "small", "font", "sup", "sub", "code", "mark", "img",
                                         "wbr"};
    std::vector<Paragraph> all;
    Paragraph now;
    size_t room = 200'000;                            // bytes of text: ten times a long policy
    auto finish = [&](Paragraph::Kind next) {
        while (!now.text.empty() && now.text.back() <= ' ' && now.text.back() >= 0) now.text.pop_back();
        now.text = Decoded(now.text);
        const size_t cost = now.text.size() + 100;    // a row costs something, however short it is
        if (cost > room) {
            size_t end = std::min(now.text.size(), room);
            while (end && end < now.text.size() && (now.text[end] & 0xC0) == 0x80) --end;      // not within a letter
            now.text.resize(end);
        }
        if (!now.text.empty()) all.push_back(std::move(now)), room -= std::min(room, cost);
        if (!room) all.push_back({Paragraph::Cut, {}, {}});
        now = {next, {}, {}};
    };
    for (size_t i = 0; i < page.size() && room;) {
        if (page[i] != '<') {
            bool blank = page[i] >= 0 && page[i] <= ' ';
            if (!blank) now.text += page[i];
            else if (!now.text.empty() && now.text.back() != ' ' && now.text.back() != '\n') now.text += ' ';
            ++i;
            continue;
        }
        if (page.substr(i).starts_with("<!--")) {
            i = std::min(page.find("-->", i), page.size() - 3) + 3;
            continue;
        }
        size_t end = i + 1;
        for (char quote = 0; end < page.size() && (quote || page[end] != '>'); ++end) {
            if (quote ? page[end] == quote : page[end] == '"' || page[end] == '\'') quote = quote ? 0 : page[end];
        }
        std::string_view tag = page.substr(i + 1, end - i - 1);
        std::string name = Small(tag.substr(0, tag.find_first_of(" \t\r\n/", 1)));
        i = std::min(end + 1, page.size());
        bool silent = OneOf(name, {"script", "style", "head", "title", "svg", "template"}) || (name == "section" && forOthers(tag));
        if (silent) i = Close(page, i, name);         // nothing to read until it is closed
        else if (name == "br") now.text += '\n';
        else if (name == "a") { if (now.link.empty()) now.link = Attribute(tag, "href"); }
        else if (name == "li") finish(Paragraph::Item);
        else if (name.size() == 2 && name[0] == 'h' && name[1] >= '1' && name[1] <= '6') finish(Paragraph::Heading);
        else if (!OneOf(std::string_view(name).substr(name.starts_with('/')), WithinText)) finish(Paragraph::Text);
    }
    if (room) finish(Paragraph::Text);
    return all;
}

}  // namespace game
