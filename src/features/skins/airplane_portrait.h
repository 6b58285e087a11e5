#pragma once
#include "engine/ui_kit.h"

namespace game {

// An airplane in the air, in one of its paints, on a clear ground: "A320.Aurora". Null when it can't be had now.
//     if (auto portrait = co_await AirplanePortrait::Take(skinId)) m_picture->SetTexture(portrait);
struct AirplanePortrait {
    static constexpr int Width = 1920, Height = 1280; // pixels: twice what is shown, so that its edges are smooth
    static Task<std::shared_ptr<Texture>> Take(std::string skinId);

    // In place of a drawing of the player's airplane, if it wears more than his airline's colours.
    static Task<> ShowWorn(Ref<Image> picture, std::string airplaneId);
};

}  // namespace game
