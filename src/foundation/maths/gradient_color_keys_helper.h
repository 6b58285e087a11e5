/*
 * Turns stops with hex colours into the engine's gradient keys, in the order given. ToColor throws
 * on a malformed colour, so one bad stop fails the whole list.
 */
#pragma once
#include "foundation/maths/color_extension.h"

namespace game {

struct GradientButtonColorKey {
    std::string hexColor;
    float time = 0;                                   // 0 to 1
    FIELDS(hexColor, time)
};

struct GradientColorKeysHelper {
    static std::vector<Gradient::ColorKey> ColorKeys(const std::vector<GradientButtonColorKey>& keys) {
        std::vector<Gradient::ColorKey> colorKeys;
        for (auto& key : keys) colorKeys.push_back({ToColor(key.hexColor), key.time});
        return colorKeys;
    }
};

}  // namespace game
