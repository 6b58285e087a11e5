#pragma once
#include "backend/client/gift_codes.h"
#include "engine/ui_kit.h"

namespace game {

// An amount of money that was a gift. Templates "UIViews/SoftCurrencyGiftItemView" and "UIViews/PremiumCurrencyGiftItemView".
class MoneyGiftItemView : public Component {
public:
    void Setup(int amount) { m_amountLabel->SetText(std::to_string(amount)); }

private:
    Ref<Label> m_amountLabel;
    FIELDS(m_amountLabel)
};

struct GiftClaimFactoryCreator {
    // Adds a gift to the player's purse, and a view of it to the parent. Of an unknown currency it is left out.
    static void ClaimGift(const GiftCodeServiceResponse& gift, Node& parent);
};

}  // namespace game
