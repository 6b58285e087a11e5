#include "career/wallet.h"

#include "services/user_acquisition.h"

namespace game {

using enum CurrencyType;

Currencies::Currencies(const ConfigData& config) : m_rechargeRate(Timer::DAY / std::max(config.RechargeRate, 1)) {
    m_rechargeTimer.OnTimerEnd.Add(this, &Currencies::Recharge);
}

void Currencies::SetCurrency(CurrencyType type, int target, bool animated) {
    const int previous = std::exchange(m_values[size_t(type)], target);
    if (previous != target) OnCurrencyUpdate.Safely("Currencies.OnCurrencyUpdate", {type, previous, target, animated});
}
void Currencies::SetUserCurrencies(int soft, int premium, int pilotPoints, int grindQuality, bool animated) {
    SetCurrency(SC, soft, animated);
    SetCurrency(HC, premium, animated);
    SetCurrency(GQ, grindQuality, animated);
    SetCurrency(PP, pilotPoints, animated);
}
void Currencies::AddCurrency(CurrencyType type, int amount, bool animated) {
    if (type == CurrencyType::HC && amount < 0) UserAcquisitionEvents::ReportFirstHcSpent(-amount);
    SetCurrency(type, int(std::clamp<int64_t>(int64_t(Get(type)) + amount, 0, INT_MAX)), animated);
}
void Currencies::AddReward(const Reward& reward, float multiplier) {
    const auto type = reward.clientRewardType;
    if (type == RewardType::SC || type == RewardType::HC || type == RewardType::PP)
        AddCurrency(CurrencyType(int(type)), RoundToInt(reward.value * multiplier));
}

void Currencies::SetRechargeInfo(const LoginResult::Recharge& recharge) {
    m_recharge = recharge;
    m_rechargeTimer.StartTimer(std::max(1, recharge.SecondsToRecharge));
}
void Currencies::Recharge() {
    m_rechargeTimer.StartTimer(m_rechargeRate);       // first: who hears of it asks how long the next one takes
    if (GrindQuality() < m_recharge.RechargeMax) AddCurrency(GQ, 1);
}
int Currencies::SecondsToRechargeGrindQuality() const {
    const int missing = std::max(0, m_recharge.RechargeMax - GrindQuality());
    return missing ? m_rechargeTimer.currentTiming() + (missing - 1) * m_rechargeRate : 0;
}
float Currencies::GrindQualityNormalized() const {
    return std::clamp(float(GrindQuality()) / float(std::max(m_recharge.RechargeMax, 1)), 0.0f, 1.0f);
}

std::string Currencies::ToString() const {
    return Format("SC: {0:0:00} | HC: {1:0:00} | PP: {2:0:00} | GQ {3:0:00}", SoftCurrency(), PremiumCurrency(), PilotPointCurrency(),
        GrindQuality());
}

}  // namespace game
