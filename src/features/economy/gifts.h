#pragma once
#include "backend/client/gift_codes.h"
#include "model/reward.h"

namespace game {

struct GiftClaimFactoryCreator {
    // Adds gifts to the player's purse, and answers them to be shown. Those of an unknown currency are left out.
    static std::vector<Reward> ClaimGifts(const std::vector<GiftCodeServiceResponse>& gifts);
};

}  // namespace game
