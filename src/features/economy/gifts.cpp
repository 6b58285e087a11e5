#include "features/economy/gifts.h"

#include "backend/client/server_playfab.h"
#include "features/economy/reward_views.h"

namespace game {

void GiftClaimFactoryCreator::ClaimGift(const GiftCodeServiceResponse& gift, Node& parent) {
    const bool soft = gift.currency == "SF", hard = gift.currency == "PM";
    if (!soft && !hard) return;
    if (auto server = ServerPlayFab::current(); server && server->playerState())
        server->playerState()->AddCurrency(soft ? CurrencyType::SC : CurrencyType::HC, gift.change);
    Instantiate<RewardItemView>("UIViews/RewardItemView", &parent).Initialize({soft ? RewardType::SC : RewardType::HC, float(gift.change)});
}

}  // namespace game
