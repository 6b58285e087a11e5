#include "career/purchasing_utils.h"

#include "backend/rules.h"
#include "backend/titledata/datasets.h"
#include "career/ga_events.h"
#include "career/player_belongings.h"
#include "career/player_wallet.h"
#include "services/r_analytics.h"
#include "world/flights/player_career.h"

namespace game {

using enum CurrencyType;

static int Missing(CurrencyType currency, int value) {
    auto player = PlayerWallet::Current();
    return player ? std::max(0, value - player->Has(currency)) : 0;
}
PurchasingUtils::StatusInfo PurchasingUtils::CheckSoftCurrency(int value, bool checkInProgressLicense) {
    StatusInfo info;
    if ((info.softCurrencyNeeded = Missing(SC, value))) info.status = Status::NEED_SOFT_CURRENCY;
    if (checkInProgressLicense && (info.VCPCostToCompleteInProgressLicense = GetVCPCostToCompleteInProgressLicense()))
        info.status = Status::LICENSE_IN_PROGRESS;
    return info;
}
PurchasingUtils::StatusInfo PurchasingUtils::CheckPilotPointsCurrency(int value) {
    StatusInfo info;
    if ((info.pilotPointsNeeded = Missing(PP, value))) info.status = Status::NEED_PILOT_POINTS;
    return info;
}
int PurchasingUtils::CheckPremiumCurrency(int value) { return Missing(HC, value); }
int PurchasingUtils::CheckCost(const Reward& cost) {
    const auto type = cost.clientRewardType;
    const bool money = type == RewardType::SC || type == RewardType::HC || type == RewardType::PP;
    return money ? Missing(CurrencyType(int(type)), int(cost.value)) : PlayerWallet::Current() ? std::max(0, int(cost.value)) : 0;
}
int PurchasingUtils::GetVCPCostToCompleteInProgressLicense() {
    auto player = PlayerCareer::Current();
    auto exam = player ? player->GetInProgressLicense("") : nullptr;
    return exam ? player->GetFinishLicenseInstantCost(*exam) + exam->VCPSkipExam : 0;
}
int PurchasingUtils::ConvertVcsToVcp(int vcs) {
    auto tables = Datasets::current();
    return tables ? Rules::SoftToHard(tables->configData, vcs) : 0;
}
int PurchasingUtils::ConvertPPToVcp(int PP) {
    auto tables = Datasets::current();
    return tables ? Rules::PointsToHard(tables->configData, PP) : 0;
}

std::map<RewardType, int> PurchasingUtils::CheckMissingInventory(const std::vector<Reward>& needed) {
    std::map<RewardType, int> missing;
    auto player = PlayerBelongings::Current();
    for (auto& cost : player ? needed : std::vector<Reward>()) {
        const bool ticket = cost.clientRewardType == RewardType::Consumable;
        const int left = ticket                                 ? int(cost.value) - player->ConsumableCount(cost.itemId)
            : int(cost.clientRewardType) <= int(RewardType::PP) ? CheckCost(cost)
                                                                : 0;
        if (left > 0) missing[cost.clientRewardType] += left;
    }
    return missing;
}

void PurchasingUtils::StatusInfo::LaunchGAEvent() const {
    using Money = RAnalytics::Currencies;
    constexpr auto item = RAnalytics::ItemTypes::MoneyConv;
    if (status == PurchasingUtils::Status::OK) return;
    const std::string page = GAEvents::GetCurrentMainView(), level = GAEvents::PlayerLevel();
    RAnalytics::DesignEvents("MONEYCONVERSION", "Confirm", level);
    RAnalytics::DesignEvents("MONEYCONVERSION", "ConfirmFrom", page, level);
    // Whatever the status says is missing is at least 1: there is no sink without a reason.
    const int exam = status == PurchasingUtils::Status::LICENSE_IN_PROGRESS ? VCPCostToCompleteInProgressLicense : 0;
    RAnalytics::SinkResource(Money::Hard, float(premiumNeeded() + exam), item, page);
    if (softCurrencyNeeded) RAnalytics::SourceResource(Money::Soft, float(softCurrencyNeeded), item, page);
    else if (pilotPointsNeeded) RAnalytics::SourceResource(Money::FP, float(pilotPointsNeeded), item, page);
}

}  // namespace game
