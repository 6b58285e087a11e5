#pragma once
#include "world/map/map_renderers.h"

namespace game {

// All air routes of the player.
class UIRoutesRenderer : public MapFollowingLayer {
protected:
    void Draw(Paint& paint) override;
};

// Those that a list has chosen.
class UISelectedRoutesRenderer : public MapRouteLayer {
protected:
    void Draw(Paint& paint) override;
};

}  // namespace game
