#pragma once
#include "engine/engine.h"

namespace game {

// Which features the server has switched on. All are off until the title data arrives at login.
class FeatureManager {
public:
    static inline bool IsGyroTutorialAvailable, IsGiftCodesEnabled, IsFlightPassEnabled, IsMissionsEnabled, AreOfferPacksEnabled,
        IsExtendedStoreEnabled, IsVipPlanesEnabled, IsNoAdsHCPacksEnabled, IsNoAdsFlightPassEnabled, IsAdsBeforeTutorialEnabled,
        IsNoAdsOnFailureFtueEnabled, IsNoAdsOnFirst5FailsEnabled, IsFreeFlightEnabled, IsCollectScoreDataEnabled, IsConsumablesEnabled,
        IsCharterFleetEnabled, IsPilotPointsPacksEnabled, IsSkillTreeEnabled, IsLiveOpsEventEnabled, IsAirplaneUpgradesEnabled,
        IsHangarUpgradesEnabled, IsMultiThread, IsStandardLogsEnabled, IsMemoryLogsEnabled, AreAssetBundlesEnabled,
        AreSkinsAssetBundlesEnabled, AreAirplanesAssetBundlesEnabled, UseSingleToolbox, IsFPIntoFace, IsFlightRewindEnabled,
        IsAITrafficDisabled, IsTrackNavigationEnabled, IsInboxEnabled, HasNoOffersFromOtherAirlines, HasNoChallenges, IsQuickFlightEnabled,
        IsRemoveUserEnabled, HasNewShop, DisableSCExchange, DisablePPExchange, TutorialSkip, HasPacc, HasPilotVault, EventTutEnabled,
        SkinPurchasingFromCustomisation, SkinIconPreview, HasClubs, HasCrosspromo, IsMenuLootBoxEnabled;
    static bool DisablePacc() { return !HasPacc; }

    static inline Event<> FeatureInitFinish;

    static void UpdateFeatureConfig(const std::vector<std::string>& featuresData);
    static bool GetFeatureValue(const std::vector<std::string>& featuresData, std::string_view featureKey);
    static bool GetFeatureValue(std::string_view featureKey);            // in the list that came last

    // Each of the flags above by its name, for developers.
    static std::vector<std::string> Names();
    static bool IsOn(std::string_view feature);
    static void Switch(std::string_view feature, bool on);               // until the next config

    // Two exceptions that the next login needs before any title data is there, so they are kept.
    static bool IsKeepDeviceLinkedEnabled() { return Preferences::GetInt("KeepDeviceLinked", 1) == 1; }
    static void SetKeepDeviceLinkedEnabled(bool on) { Preferences::SetInt("KeepDeviceLinked", on); }
    static bool IsFacebookLoginFixEnabled() { return Preferences::GetInt("FacebookLoginFix", 1) == 1; }
    static void SetFacebookLoginFixEnabled(bool on) { Preferences::SetInt("FacebookLoginFix", on); }
};

}  // namespace game
