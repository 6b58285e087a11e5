#include "features/economy/shop_currency_view.h"

#include "career/player_wallet.h"
#include "foundation/app_utils.h"

namespace game {

COMPONENT(ShopCurrencyView)

void ShopCurrencyView::OnCreate() {
    if (auto player = PlayerWallet::Current()) player->CurrenciesModel().CurrencyChanged.Add(this, &ShopCurrencyView::OnCurrencyChanged);
}
void ShopCurrencyView::OnDestroy() {
    if (auto player = PlayerWallet::Current()) player->CurrenciesModel().CurrencyChanged.Remove(this, &ShopCurrencyView::OnCurrencyChanged);
}
void ShopCurrencyView::OnEnable() {
    auto player = PlayerWallet::Current();
    if (!player) return;
    m_currentValue = player->CurrenciesModel().GetCurrencyValue(m_currencyType);
    m_currencyLabel->SetText(AppUtils::FormatPrettyCurrencies(m_currentValue));
}
void ShopCurrencyView::OnCurrencyChanged(CurrencyType currency) {
    const int value = PlayerWallet::Current()->CurrenciesModel().GetCurrencyValue(m_currencyType);
    if (currency != m_currencyType || value == m_currentValue) return;
    const int before = std::exchange(m_currentValue, value);
    Tweens::Kill(this);
    Tweens::Value(this, float(before), float(value), m_animationDuration, [this](float shown) {
        m_currencyLabel->SetText(AppUtils::FormatPrettyCurrencies(std::round(shown)));
    }).SetEase(Ease::OutSine);
}

}  // namespace game
