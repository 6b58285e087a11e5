/*
 * Shows ads between pages to players without a purchase, at once, within a short wait, or after a
 * flight. The start ad instead takes its turn in the popup queue, where its provider tries again
 * until an ad is there or the time is up. Both waits take their length from the remote config.
 */
#include "features/ads/ads_between_pages.h"

#include "app/remote_config_helper.h"
#include "career/player_wallet.h"
#include "engagement/ads/ad_controller.h"
#include "foundation/feature_manager.h"
#include "foundation/jobs/common_jobs.h"
#include "foundation/jobs/global_timer.h"
#include "ui/annoying_popups_manager.h"

namespace game {

static bool MaySee(const std::string& placement) {
    auto player = PlayerWallet::Current();
    return player && !player->HasMadePurchase() && AdController::Instance().IsAdPlacementAvailable(placement);
}
// The whole text must be a number: "2.5" gives 2.5, while "3s" or an empty text gives the default
// of 2.
static double LongestWait() {                          // seconds
    const std::string text = RemoteConfigHelper::InterstitialAdMaxWaitingTime();
    char* end = nullptr;
    const float wait = std::strtof(text.c_str(), &end);
    if (!text.empty() && !*end) return wait;
    LogWarning("Cannot parse InterstitialAdMaxWaitingTime. Applying default vaule");
    return 2;
}

bool AdsBetweenPages::TryShow(const std::string& placement) { return MaySee(placement) && AdController::Instance().TryShowAd(placement); }
void AdsBetweenPages::TryShowSoon(const std::string& placement) {
    // The deadline is fixed when the job starts. The condition itself shows the ad, and ends the
    // job by being true.
    WaitForConditionJob::Start([placement, end = Time::real + LongestWait()] { return TryShow(placement) || Time::real > end; }, {});
}
void AdsBetweenPages::TryShowAfterFlight(bool failed) {
    constexpr const char* failures = "post_ftue_fail_ad_count";
    constexpr int free = 5;                            // who is still learning isn't bothered
    const int count = Preferences::GetInt(failures);
    // Failures that find a count of 0 to 4 only raise it, so the sixth is the first that may bring
    // an ad. Flights that succeed neither raise nor reset it.
    if (failed && FeatureManager::IsNoAdsOnFirst5FailsEnabled && count < free) return Preferences::SetInt(failures, count + 1);
    TryShow(AdPlacements::AFTER_FLIGHT);
}

// The last of the greetings, once a run: it waits a moment for a film that is still being loaded.
class AdAnnoyingPopupProvider : public AnnoyingPopupProviderBase, public Object {
public:
    bool CanShowPopup() override { return !m_isShown && MaySee(AdPlacements::START); }
    void TryShowPopup(Callback<> moveToNextProvider) override {
        const int64_t now = GlobalTimer::Instance().CurrentTimeStamp();
        // Set on the first try only; the retries below come through here again and would otherwise
        // push the deadline on for ever.
        if (!m_waitEndingTimestamp) m_waitEndingTimestamp = double(now) + LongestWait();
        LogInfo("[PopupQueue] TryShowPopup | AdAnnoyingPopupProvider");
        if (CanShowPopup()) return ShowPopup();
        auto player = PlayerWallet::Current();
        // Hands the queue on when waiting is pointless or the time is over; otherwise it looks
        // again in half a second.
        if (m_isShown || !player || player->HasMadePurchase() || double(now) > *m_waitEndingTimestamp) return moveToNextProvider();
        constexpr float interval = 0.5f;
        DeferredExecutionJob::Start(interval, {this, [=, this] {
            if (CanShowPopup()) AnnoyingPopupsManager::DequeuePopup();   // he may be elsewhere by now: it looks
            else TryShowPopup(moveToNextProvider);
        }});
    }

private:
    void ShowPopup() override {
        m_isShown = true;
        AdController::Instance().TryShowAd(AdPlacements::START);
    }
    std::optional<double> m_waitEndingTimestamp;       // Unix seconds
    bool m_isShown = false;
};
[[maybe_unused]] static const auto before = AnnoyingPopupsManager::Join<AdAnnoyingPopupProvider>(AnnoyingPopupsManager::Turn::Ad);

}  // namespace game
