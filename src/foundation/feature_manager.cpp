#include "foundation/feature_manager.h"

namespace game {

static constexpr std::pair<bool*, std::string_view> flags[] = {
    {&FeatureManager::IsGyroTutorialAvailable, "TutorialGyro"}, {&FeatureManager::IsGiftCodesEnabled, "GiftCodes"},
    {&FeatureManager::IsFlightPassEnabled, "FlightPass"}, {&FeatureManager::IsMissionsEnabled, "Missions"},
    {&FeatureManager::AreOfferPacksEnabled, "OfferPacks"}, {&FeatureManager::IsExtendedStoreEnabled, "ExtendedStore"},
    {&FeatureManager::IsVipPlanesEnabled, "VipPlanes"}, {&FeatureManager::IsNoAdsHCPacksEnabled, "NoAdsHCPacks"},
    {&FeatureManager::IsNoAdsFlightPassEnabled, "NoAdsFlightPass"}, {&FeatureManager::IsAdsBeforeTutorialEnabled, "AdsBeforeTutorial"},
    {&FeatureManager::IsNoAdsOnFailureFtueEnabled, "NoAdsOnFailureFtue"},
    {&FeatureManager::IsNoAdsOnFirst5FailsEnabled, "NoAdsOnFirst5Fails"}, {&FeatureManager::IsFreeFlightEnabled, "FreeFlights"},
    {&FeatureManager::IsCollectScoreDataEnabled, "CollectScoreData"}, {&FeatureManager::IsConsumablesEnabled, "IsConsumables"},
    {&FeatureManager::IsCharterFleetEnabled, "CharterFleet"}, {&FeatureManager::IsPilotPointsPacksEnabled, "PilotPointsPacks"},
    {&FeatureManager::IsSkillTreeEnabled, "SkillTree"}, {&FeatureManager::IsLiveOpsEventEnabled, "LiveOpsEvent"},
    {&FeatureManager::IsAirplaneUpgradesEnabled, "AirplaneUpgrades"}, {&FeatureManager::IsHangarUpgradesEnabled, "HangarUpgrades"},
    {&FeatureManager::IsMultiThread, "MultiThread"}, {&FeatureManager::IsStandardLogsEnabled, "StandardLogs"},
    {&FeatureManager::IsMemoryLogsEnabled, "MemoryLogs"}, {&FeatureManager::AreAssetBundlesEnabled, "AssetBundlesGlobal"},
    {&FeatureManager::AreSkinsAssetBundlesEnabled, "AssetBundlesSkins"},
    {&FeatureManager::AreAirplanesAssetBundlesEnabled, "AssetBundlesAirplanes"}, {&FeatureManager::UseSingleToolbox, "UseSingleToolbox"},
    {&FeatureManager::IsFPIntoFace, "IsFPIntoFace"}, {&FeatureManager::IsFlightRewindEnabled, "FlightRewind"},
    {&FeatureManager::IsAITrafficDisabled, "AITrafficDisabled"}, {&FeatureManager::IsTrackNavigationEnabled, "TrackNavigation"},
    {&FeatureManager::IsInboxEnabled, "InboxEnabled"}, {&FeatureManager::HasNoOffersFromOtherAirlines, "NoOffersFromOtherAirlines"},
    {&FeatureManager::HasNoChallenges, "NoChallenges"}, {&FeatureManager::IsQuickFlightEnabled, "QuickFlightEnabled"},
    {&FeatureManager::IsRemoveUserEnabled, "RemoveUserEnabled"}, {&FeatureManager::HasNewShop, "NewShop"},
    {&FeatureManager::DisableSCExchange, "DisableSCExchange"}, {&FeatureManager::DisablePPExchange, "DisablePPExchange"},
    {&FeatureManager::TutorialSkip, "TutorialSkipDisabled"}, {&FeatureManager::HasPacc, "PremiumAccount"},
    {&FeatureManager::HasPilotVault, "PilotVaultEnabled"}, {&FeatureManager::EventTutEnabled, "EventTutEnabled"},
    {&FeatureManager::SkinPurchasingFromCustomisation, "SkinPurchasingFromCustomisation"},
    {&FeatureManager::SkinIconPreview, "SkinIconPreview"}, {&FeatureManager::HasClubs, "Clubs"},
    {&FeatureManager::HasCrosspromo, "Crosspromo"}, {&FeatureManager::IsMenuLootBoxEnabled, "MenuLootBox"}};

std::vector<std::string> FeatureManager::Names() {
    std::vector<std::string> names;
    for (auto& [flag, name] : flags) names.emplace_back(name);
    return names;
}
bool FeatureManager::IsOn(std::string_view feature) {
    return std::ranges::any_of(flags, [&](auto& one) { return one.second == feature && *one.first; });
}
void FeatureManager::Switch(std::string_view feature, bool on) { for (auto& [flag, name] : flags) if (name == feature) *flag = on; }

static std::vector<std::string> latest;

bool FeatureManager::GetFeatureValue(const std::vector<std::string>& featuresData, std::string_view featureKey) {
    return !featureKey.empty() && std::find(featuresData.begin(), featuresData.end(), featureKey) != featuresData.end();
}
bool FeatureManager::GetFeatureValue(std::string_view featureKey) { return GetFeatureValue(latest, featureKey); }

void FeatureManager::UpdateFeatureConfig(const std::vector<std::string>& featuresData) {
    latest = featuresData;
    for (auto& [flag, name] : flags) *flag = GetFeatureValue(name);
    SetKeepDeviceLinkedEnabled(!GetFeatureValue("KeepDeviceLinkedDisabled"));
    SetFacebookLoginFixEnabled(!GetFeatureValue("FacebookLoginFixDisabled"));
    FeatureInitFinish();
}

}  // namespace game
