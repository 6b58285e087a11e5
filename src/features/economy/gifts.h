#pragma once
#include "backend/client/gift_codes.h"
#include "engine/ui_kit.h"

namespace game {

struct GiftClaimFactoryCreator {
    // Adds a gift to the player's purse, and a view of it to the parent. Of an unknown currency it is left out.
    static void ClaimGift(const GiftCodeServiceResponse& gift, Node& parent);
};

}  // namespace game
