#pragma once
#include "backend/client/game_initializer.h"
#include "backend/requests/advertisements.h"
#include "engagement/ads/ad_consent.h"
#include "engagement/ads/ad_service.h"
#include "foundation/singleton.h"

namespace game {

enum class AdType { Interstitial = 1, Rewarded = 2 };                    // comes by itself; the player chooses it, for a reward

// Where there may be a film. Items of the shop that cost one have placements of their own.
struct AdPlacements {
    static constexpr const char *START = "Start", *START_TUTORIAL = "Start_Tutorial", *END_TUTORIAL = "EndTutorial",
                                *END_TUTORIAL_FLIGHT = "EndTutorialFlight", *AFTER_TUTORIAL_FLIGHT_1 = "AfterTutorialFlight1",
                                *AFTER_TUTORIAL_FLIGHT_2 = "AfterTutorialFlight2", *AFTER_TUTORIAL_FLIGHT_3 = "AfterTutorialFlight3",
                                *LEVEL_UP = "LevelUp", *AFTER_FLIGHT = "AfterFlight";
    static constexpr const char *CONTRACT_BONUS = "ContractBonus", *OTHER_FLIGHTS_BONUS = "OtherFlightsBonus",
                                *PILOTS_BONUS = "PilotsBonus", *OTHER_FLIGHTS_TIME = "OtherFlightsTime", *LICENSE_TIME = "LicenseTime";
    // the server pays for these by itself
    static constexpr const char *MAP_AD = "MapAd", *OUT_OF_HC = "OutOfHC", *OUT_OF_SC = "OutOfSC";
};

// Films between the pages, and those that pay. The server says where there may be one, how often, and what it brings.
//     auto& ads = AdController::Instance();
//     key.SetActive(ads.CanOffer(AdPlacements::CONTRACT_BONUS));                        // no film, no key that promises one
//     ads.Watch(AdPlacements::CONTRACT_BONUS, {this, &FlightsContent::AddBonus});
class AdController : public Singleton<AdController>, public IInitialDataRequester {
public:
    // ---- Films that pay -----------------------------------------------------------------------------------------------------
    bool CanOffer(const std::string& placementId) const;                 // one is there, and the player may see it now
    // One of both is called, once: as soon as he has seen it to its end, which is before he closes it, or when nothing comes of it.
    void Watch(const std::string& placementId, Callback<> watched, Callback<> notWatched = {});
    // For placements that the server pays by itself: the money is in the purse then.
    void WatchForReward(const std::string& placementId, Callback<const AdRewardData&> paid = {}, Callback<> notPaid = {});
    // For badges: tells whether such a film is there, now and whenever that changes.
    void AddNotifier(Callback<bool> notifier);
    bool HasNotification() const { return m_service && m_service->IsRewardedReady(); }

    // ---- Any film -----------------------------------------------------------------------------------------------------------
    bool IsAdPlacementAvailable(const std::string& placementId) const;   // a film is there, whether it is time for it or not
    bool IsAdPlacementEnabled(const std::string& placementId) const;
    std::string WhyUnavailable(const std::string& placementId) const;    // for the log
    const AdPlacementData* GetAdPlacementData(const std::string& placementName) const;           // in any letter case; null: there is none
    int64_t GetNextAdShowTimestamp(const std::string& placementId) const;            // Unix seconds; 0: at any time
    int GetNextAdShowTimeleft(const std::string& placementId) const;     // seconds; below 1: now
    bool TryShowAd(const std::string& placementId);                      // false: nothing is shown
    bool IsShowingFullscreenAd = false;

    // ---- The session --------------------------------------------------------------------------------------------------------
    AdController();
    void InitAdService(const std::string& numericPlayerId);              // with each login
    void SetUpAdPlacements(Callback<> done = {});                        // anew, whether that works or not
    bool TryProcessResponse(const std::string& response) override;
    IAdService* Service() const { return m_service.get(); }              // null before the login
    // For developers.
    static inline bool paysAtOnce = false;            // each film counts as watched, and none is shown
    static inline bool ignoresSwitches = false;       // there are films where the server wants none
    const std::vector<AdPlacementData>& Placements() const { return m_placements; }

private:
    void GetAdReward(const std::string& placementId, Callback<const AdRewardData&> onSuccess, Callback<> onError);
    struct Viewer { Callback<> watched, notWatched; double since = 0; };
    void EndWatching(Callback<> Viewer::*end);
    void OnAdHidden(const std::string& placementId);
    void OnAdFailed(const std::string& placementId);
    void OnAdRewardedCompleted(const std::string& placementId);
    void OnAdRewardedNotCompleted(const std::string& placementId);

    void SayWhoWatches();

    AdConsent m_consent;
    std::string m_playerId;
    std::unique_ptr<IAdService> m_service;
    std::vector<AdPlacementData> m_placements;
    std::optional<Viewer> m_viewer;                   // who waits for the end of the film on screen
    Event<bool> m_notifiers;
};

}  // namespace game
