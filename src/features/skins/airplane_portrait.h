#pragma once
#include "engine/ui_kit.h"

namespace game {

// An airplane in the air, in one of its paints, on a clear ground: "A320.Aurora". Null when it can't be had now.
//     if (auto portrait = co_await AirplanePortrait::Take(skinId)) m_picture->SetTexture(portrait);
struct AirplanePortrait {
    // How it is seen: large, from before its wing, or small among drawings, from the side as they are.
    struct Pose {
        int width, height;                            // pixels: more than is shown, so that its edges are smooth
        Vec3 from;                                    // its right, up and ahead
        float light;
    };
    static constexpr Pose Flying{1920, 1280, {1, 0.22f, 0.62f}, 2.4f}, Aside{960, 400, {1, 0.12f, 0.16f}, 3.4f};

    static Task<std::shared_ptr<Texture>> Take(std::string skinId, Pose pose = Flying);

    // In place of a drawing of the player's airplane, if it wears more than his airline's colours.
    static Task<> ShowWorn(Ref<Image> picture, std::string airplaneId);
    // The player's airplane as he flies it: in its paint, or in his airline's colours.
    static Task<std::shared_ptr<Sprite>> TakeOwn(std::string airplaneId);
};

}  // namespace game
