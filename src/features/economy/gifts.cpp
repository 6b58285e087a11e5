#include "features/economy/gifts.h"

#include "backend/client/server_playfab.h"

namespace game {

COMPONENT(MoneyGiftItemView)

void GiftClaimFactoryCreator::ClaimGift(const GiftCodeServiceResponse& gift, Node& parent) {
    const bool soft = gift.currency == "SF", hard = gift.currency == "PM";
    if (!soft && !hard) return;
    if (auto server = ServerPlayFab::current(); server && server->playerState())
        server->playerState()->AddCurrency(soft ? CurrencyType::SC : CurrencyType::HC, gift.change);
    Instantiate<MoneyGiftItemView>(soft ? "UIViews/SoftCurrencyGiftItemView" : "UIViews/PremiumCurrencyGiftItemView", &parent)
        .Setup(gift.change);
}

}  // namespace game
