#pragma once
#include "engine/ui/blocks.h"
#include "model/reward.h"

namespace game {

// How much the player has of one currency, where a page shows it by itself. It counts to what the server tells.
class ShopCurrencyView : public Component {
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    void OnCurrencyChanged(CurrencyType currency);
    CurrencyType m_currencyType = CurrencyType::HC;
    float m_animationDuration = 0.6f;                  // seconds
    Ref<Label> m_currencyLabel;
    FIELDS(m_currencyType, m_animationDuration, m_currencyLabel)
    int m_currentValue = 0;                            // that it counts to, or shows
};

}  // namespace game
