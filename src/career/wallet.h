#pragma once
#include "backend/backend.h"
#include "backend/titledata/config_data.h"
#include "backend/titledata/shop_data.h"
#include "foundation/jobs/timer.h"

namespace game {

// The player's money as he sees it. Calls change it at once, and the server's answers set it right (PlayerWallet::RefreshCurrencies).
class Currencies : public Object {
public:
    static inline Event<const CurrencyUpdateData&> OnCurrencyUpdate;     // of whoever plays

    explicit Currencies(const ConfigData& config);

    int Get(CurrencyType type) const { return m_values[size_t(type)]; }
    int SoftCurrency() const { return Get(CurrencyType::SC); }
    int PremiumCurrency() const { return Get(CurrencyType::HC); }
    int PilotPointCurrency() const { return Get(CurrencyType::PP); }
    int GrindQuality() const { return Get(CurrencyType::GQ); }
    void SetCurrency(CurrencyType type, int target, bool animated);
    void SetUserCurrencies(int soft, int premium, int pilotPoints, int grindQuality, bool animated);
    void AddCurrency(CurrencyType type, int amount, bool animated = true);           // below 0: spent, as far as there is any
    void AddReward(const Reward& reward, float multiplier = 1);          // if it is money that doesn't come back by itself

    // ---- Grind quality comes back by itself ----
    void SetRechargeInfo(const LoginResult::Recharge& recharge);
    int RechargeMaxGrindQuality() const { return m_recharge.RechargeMax; }
    float GrindQualityNormalized() const;             // 0 to 1
    int SecondsToRechargeGrindQuality() const;         // until it is full

    std::string ToString() const;

private:
    void Recharge();
    std::array<int, 4> m_values{};
    LoginResult::Recharge m_recharge;
    int m_rechargeRate;                               // seconds for one more
    Timer m_rechargeTimer;
};

}  // namespace game
