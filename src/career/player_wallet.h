#pragma once
#include "career/common_player_model.h"
#include "career/wallet.h"

namespace game {

// What he can spend, and whether he has a premium account: one part of PlayerData, for those who ask for no more.
class PlayerWallet {
public:
    static PlayerWallet* Current();                   // null before the login
    static inline Event<> PremiumAccountUpdated;

    std::unique_ptr<Currencies> userCurrency;
    CommonPlayerModel commonPlayerModel;              // the server's last word
    game::CurrenciesModel& CurrenciesModel() { return commonPlayerModel.Currencies; }
    game::OfferPacksModel& OfferPacksModel() { return commonPlayerModel.OfferPacks; }
    std::vector<std::string> UserInventory;           // what was bought with money
    bool HasMadePurchase() const { return !UserInventory.empty(); }

    bool HasPacc() const;                             // a premium account runs, by the server's clock: that of a device can be set
    int64_t PaccEnd() const { return m_premiumAccount ? m_premiumAccount->End : 0; }

    void RefreshCurrencies(bool animated);            // to what the server says, as soon as all calls are answered
    // Money that a page counts up before the player's eyes: it is held back from the purse until the page, its owner, reveals it.
    void HideFromCurrencyBar(const Ref<Object>& owner, CurrencyType type, int amount);
    int Has(CurrencyType type) const;                 // in his purse, or held back from it: he can pay with both
    void RevealOnCurrencyBar(const Ref<Object>& owner, CurrencyType type, int amount);
    void RevealAllOnCurrencyBar(const Ref<Object>& owner);

protected:
    PlayerWallet(const ConfigData& config, std::function<bool()> hasPendingRequests) :
        userCurrency(std::make_unique<Currencies>(config)), m_hasPendingRequests(std::move(hasPendingRequests)) {}
    void FollowServer();                              // if that was asked for, and nothing is on its way any more

    std::optional<PremiumAccount> m_premiumAccount;

private:
    struct CurrencyToReveal { Ref<Object> owner; CurrencyType type; int amount; double expiresAt; };
    int Reveal(const Ref<Object>& owner, CurrencyType type, int most);   // takes so much of what is held back
    bool ForgetOldReveals();                          // false: there were none

    std::function<bool()> m_hasPendingRequests;
    std::vector<CurrencyToReveal> m_currenciesToReveal;
    std::optional<double> m_refreshRequested;         // real time at which the purse was to follow the server
    bool m_refreshAnimated = false;
};

}  // namespace game
