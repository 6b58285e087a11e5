#pragma once
#include "model/reward.h"

namespace game {

// Can he pay it? And if not, what is missing, and how much hard currency would make up for it. Before the login nothing is missing.
struct PurchasingUtils {
    INNER_ENUM(Status, OK, NEED_SOFT_CURRENCY, NEED_PILOT_POINTS, LICENSE_IN_PROGRESS)
    struct StatusInfo {
        PurchasingUtils::Status status = PurchasingUtils::Status::OK;
        int softCurrencyNeeded = 0, pilotPointsNeeded = 0;
        int VCPCostToCompleteInProgressLicense = 0;   // there is one exam at a time
        int premiumForBuySoftCurrencyNeeded() const { return ConvertVcsToVcp(softCurrencyNeeded); }
        int premiumForBuyPilotPointsNeeded() const { return ConvertPPToVcp(pilotPointsNeeded); }
        int premiumNeeded() const { return premiumForBuySoftCurrencyNeeded() + premiumForBuyPilotPointsNeeded(); }
        void LaunchGAEvent() const;                   // he pays it
    };
    static StatusInfo CheckSoftCurrency(int value, bool checkInProgressLicense = false);
    static StatusInfo CheckSoftCurrencyForLicense(int value) { return CheckSoftCurrency(value, true); }
    static StatusInfo CheckPilotPointsCurrency(int value);
    static int CheckPremiumCurrency(int value);       // these two: what is missing
    static int CheckCost(const Reward& cost);
    static int GetVCPCostToCompleteInProgressLicense();
    static int ConvertVcsToVcp(int vcs);
    static int ConvertPPToVcp(int PP);
    // Of a whole list, tickets included. What isn't there has enough.
    static std::map<RewardType, int> CheckMissingInventory(const std::vector<Reward>& inventoryNeeded);
};

}  // namespace game
