#include "flight/controls/joypad_bridge.h"

#include "app/texts/localization.h"

namespace game {

// Signs and letters show themselves; what has a word has a text of that name.
std::string JoypadBridge::NameOfKey(const std::string& key) { return Localization::GetOrDefault("keyname_" + key, key); }
std::string JoypadBridge::NameOf(const Actions::Element& e) {
    std::string name = Localization::GetOrDefault("padname_" + e.element, NameOfKey(e.element));
    for (const std::string& modifier : e.modifiers) name += " + " + NameOfKey(modifier);
    return name;
}
std::string JoypadBridge::getKeyCodeOf(std::string_view action) {
    const auto* map = Actions::MapOf(Actions::Device::Keyboard);
    if (map) for (const auto& e : map->elements) if (e.enabled && e.action == action) return NameOf(e);
    return {};
}

}  // namespace game
