#include "flight/controls/joypad_bridge.h"

#include "app/texts/localization.h"

namespace game {

// Signs and letters show themselves; what has a word has a text of that name.
std::string JoypadBridge::NameOfKey(const std::string& key) { return Localization::GetOrDefault("keyname_" + key, key); }
// Sticks and yokes only count what they have: "Axis3", "Button12".
static std::string NameOfCounted(const std::string& element) {
    const size_t number = element.find_first_of("0123456789");
    if (number == element.npos) return {};
    if (element.starts_with("Axis")) return Format(Localization::Get("padname_axis"), element.substr(number));
    if (element.starts_with("Button")) return Format(Localization::Get("padname_button"), element.substr(number));
    return {};
}
std::string JoypadBridge::NameOf(const Actions::Element& e) {
    std::string name = NameOfCounted(e.element);
    if (name.empty()) name = Localization::GetOrDefault("padname_" + e.element, NameOfKey(e.element));
    for (const std::string& modifier : e.modifiers) name += " + " + NameOfKey(modifier);
    return name;
}
static std::string FirstOn(const Actions::Map* map, std::string_view action) {
    if (map) for (const auto& e : map->elements) if (e.enabled && e.action == action) return JoypadBridge::NameOf(e);
    return {};
}
std::string JoypadBridge::getKeyCodeOf(std::string_view action) { return FirstOn(Actions::MapOf(Actions::Device::Keyboard), action); }
std::string JoypadBridge::ButtonOf(std::string_view action) {
    return FirstOn(Actions::MapOf(Actions::Device::Joystick, Actions::InHand()), action);
}

}  // namespace game
