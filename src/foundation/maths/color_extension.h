#pragma once
#include "engine/engine.h"

namespace game {

inline Color WithAlpha(const Color& color, float value) { return color.WithAlpha(Clamp01(value)); }
inline Color SetRGB(const Color& color, const Color& rgbColor) { return rgbColor.WithAlpha(color.a); }
inline std::string ToHex(const Color& color) { return color.Hex().substr(0, 6); }        // "RRGGBB"
// "#FF0000", "0xFF000080", "00FF00". What is no number counts as 0; throws when there are less than six digits or the alpha is none.
Color ToColor(std::string_view hex);

// In steps of 0 to 255.
inline Color Set(const Color&, int red, int green, int blue, int alpha) {
    return {red / 255.0f, green / 255.0f, blue / 255.0f, alpha / 255.0f};
}
inline int Red(const Color& color) { return ToInt(color.r * 255); }
inline int Green(const Color& color) { return ToInt(color.g * 255); }
inline int Blue(const Color& color) { return ToInt(color.b * 255); }
inline int Alpha(const Color& color) { return ToInt(color.a * 255); }

}  // namespace game
