#include "career/player_wallet.h"

#include "model/server_time.h"

// The purse that he sees follows the server's, but never while calls are on their way whose effect it shows already, and never ahead of a
// page that counts up what he has earned.
namespace game {

static constexpr double longestWait = 30, longestReveal = 600;           // seconds of real time

bool PlayerWallet::HasPacc() const { return m_premiumAccount && m_premiumAccount->End > ServerNow(); }

void PlayerWallet::RefreshCurrencies(bool animated) {
    if (!m_refreshRequested) m_refreshRequested = Time::real;
    m_refreshAnimated |= animated;
    FollowServer();
}
void PlayerWallet::FollowServer() {
    if (!m_refreshRequested || (m_hasPendingRequests && m_hasPendingRequests() && Time::real - *m_refreshRequested < longestWait)) return;
    using enum CurrencyType;
    for (auto type : {SC, HC, PP, GQ}) if (!CurrenciesModel().Knows(type)) return;
    m_refreshRequested.reset();
    const bool animated = std::exchange(m_refreshAnimated, false);
    ForgetOldReveals();
    auto shown = [&](CurrencyType type) {
        int value = CurrenciesModel().GetCurrencyValue(type);
        for (auto& held : m_currenciesToReveal) if (held.type == type) value -= held.amount;
        return std::max(0, value);
    };
    userCurrency->SetUserCurrencies(shown(SC), shown(HC), shown(PP), shown(GQ), animated);
}

void PlayerWallet::HideFromCurrencyBar(const Ref<Object>& owner, CurrencyType type, int amount) {
    if (owner && amount > 0) m_currenciesToReveal.push_back({owner, type, amount, Time::real + longestReveal});
}
int PlayerWallet::Has(CurrencyType type) const {
    int has = userCurrency->Get(type);
    for (auto& held : m_currenciesToReveal) if (held.type == type) has += held.amount;
    return has;
}
bool PlayerWallet::ForgetOldReveals() {
    return std::erase_if(m_currenciesToReveal, [](auto& held) { return !held.owner || Time::real >= held.expiresAt; }) > 0;
}
int PlayerWallet::Reveal(const Ref<Object>& owner, CurrencyType type, int most) {
    // Who leaves the page open for long gets it all the same: the server knows of it.
    if (ForgetOldReveals()) RefreshCurrencies(true);

    int revealed = 0;
    for (auto& held : m_currenciesToReveal) {
        if (held.owner != owner || held.type != type) continue;
        const int part = std::min(held.amount, most - revealed);
        held.amount -= part;
        revealed += part;
    }
    std::erase_if(m_currenciesToReveal, [](auto& held) { return held.amount <= 0; });
    return revealed;
}
void PlayerWallet::RevealOnCurrencyBar(const Ref<Object>& owner, CurrencyType type, int amount) {
    const int revealed = Reveal(owner, type, amount);
    if (!revealed) return;
    userCurrency->AddCurrency(type, revealed);
    RefreshCurrencies(true);                           // he may have paid with it already
}
void PlayerWallet::RevealAllOnCurrencyBar(const Ref<Object>& owner) {
    for (int type = 0; type < 4; ++type) RevealOnCurrencyBar(owner, CurrencyType(type), INT_MAX);
}

}  // namespace game
