#pragma once
#include "engine/draw/paint.h"

namespace engine {

// The shared colours, box looks and text styles of content/Look.json: a change of style is a change in one place.
struct Look {
    static const Color& NamedColor(std::string_view name);               // "amber"
    // "key.yellow", "pressed"; missing states show the rest
    static const BoxLook& Box(std::string_view name, std::string_view state = {});
    static const Color& TextColor(std::string_view box, std::string_view state = {});            // of what is written on that box
    static const TextStyle& Text(std::string_view name);                 // "title"
    static bool Has(std::string_view box);
    static void Reload();
};

}  // namespace engine
