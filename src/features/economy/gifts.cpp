#include "features/economy/gifts.h"

#include "backend/client/server_playfab.h"

namespace game {

std::vector<Reward> GiftClaimFactoryCreator::ClaimGifts(const std::vector<GiftCodeServiceResponse>& gifts) {
    std::vector<Reward> rewards;
    auto server = ServerPlayFab::current();
    for (auto& gift : gifts) {
        const bool soft = gift.currency == "SF", hard = gift.currency == "PM";
        if (!soft && !hard) continue;
        const CurrencyType currency = soft ? CurrencyType::SC : CurrencyType::HC;
        if (server && server->playerState()) server->playerState()->AddCurrency(currency, gift.change);
        rewards.push_back({RewardType(int(currency)), float(gift.change)});
    }
    return rewards;
}

}  // namespace game
