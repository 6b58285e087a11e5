#include "engine/ui/look.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/ordered_map.h"
#include "engine/files/files.h"

#include <map>

namespace engine {

namespace {
// As the file has it. An entry starts as a copy of the one it is "like", with that one's states.
struct BoxEntry {
    std::string like;
    std::map<std::string, Json> states;
    FIELDS(like, states)
};
struct TextEntry { std::string like; FIELDS(like) };
struct LookFile {
    OrderedMap<std::string, Json> colors;
    Json focus;                                       // of boxes that have none of their own
    OrderedMap<std::string, Json> boxes, texts;
    FIELDS(colors, focus, boxes, texts)
};
// A box and the colour of what is written on it.
struct WrittenBox : BoxLook {
    Color text;
    FIELDS(BASE(BoxLook), text)
};

struct Looks {
    std::map<std::string, Color, std::less<>> colors;
    LookFile file;
    std::map<std::string, WrittenBox, std::less<>> boxes;                // "key.yellow:pressed", as they were asked for
    std::map<std::string, TextStyle, std::less<>> texts;

    // The texts of an entry, those that it is based on first.
    template<class Entry>
    std::vector<std::pair<Entry, const Json*>> Chain(const OrderedMap<std::string, Json>& all, std::string_view name) {
        std::vector<std::pair<Entry, const Json*>> chain;
        for (std::string at(name); !at.empty() && chain.size() < 16;) {
            auto found = all.find(at);
            if (found == all.end()) { LogError("Look.json: there is no \"" + at + '"'); break; }
            chain.insert(chain.begin(), {found->second.template As<Entry>(), &found->second});
            at = chain.front().first.like;
        }
        return chain;
    }
    const WrittenBox& Box(std::string_view name, std::string_view state) {
        const std::string key = std::string(name) + ':' + std::string(state);
        if (auto known = boxes.find(key); known != boxes.end()) return known->second;
        WrittenBox box;
        if (auto text = colors.find("text"); text != colors.end()) box.text = text->second;
        const auto chain = name.empty() ? decltype(Chain<BoxEntry>(file.boxes, name))() : Chain<BoxEntry>(file.boxes, name);
        for (auto& [entry, json] : chain) json->To(box);
        const size_t dot = std::min(state.find('.'), state.size());      // "off.focus": both
        for (std::string_view one : {state.substr(0, dot), state.substr(std::min(dot + 1, state.size()))}) {
            bool has = false;
            for (auto& [entry, json] : chain)
                if (auto it = entry.states.find(std::string(one)); it != entry.states.end()) has = it->second.To(box);
            if (!has && one == "focus") file.focus.To(box);
        }
        return boxes.emplace(key, box).first->second;
    }
    const TextStyle& Text(std::string_view name) {
        if (auto known = texts.find(name); known != texts.end()) return known->second;
        TextStyle style;
        for (auto& [entry, json] : Chain<TextEntry>(file.texts, name)) json->To(style);
        return texts.emplace(name, style).first->second;
    }
};

Looks* looks = nullptr;
Looks& All() {
    if (looks) return *looks;
    looks = new Looks;                                // known from here on: the colours below may name each other
    const std::string path = Files::Content() + "/Look.json";
    if (auto text = Files::ReadText(path); !text || !FromJson(*text, looks->file)) LogError("damaged or missing: " + path);
    for (auto& [name, value] : looks->file.colors) looks->colors.emplace(name, value.As<Color>());
    return *looks;
}
const Color* Named(std::string_view name) {
    auto& colors = All().colors;
    auto found = colors.find(name);
    return found == colors.end() ? nullptr : &found->second;
}
ENGINE_AT_START((Color::named = Named) != nullptr)
}  // namespace

const Color& Look::NamedColor(std::string_view name) {
    static const Color unknown(1, 0, 1);
    if (const Color* color = Named(name)) return *color;
    LogError("unknown colour \"" + std::string(name) + '"');
    return unknown;
}
const BoxLook& Look::Box(std::string_view name, std::string_view state) { return All().Box(name, state); }
const Color& Look::TextColor(std::string_view box, std::string_view state) { return All().Box(box, state).text; }
const TextStyle& Look::Text(std::string_view name) { return All().Text(name); }
bool Look::Has(std::string_view box) { return All().file.boxes.contains(box); }
void Look::Reload() { delete std::exchange(looks, nullptr); }

}  // namespace engine
