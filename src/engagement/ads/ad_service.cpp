#include "engagement/ads/ad_service.h"

#include "foundation/boot_timer.h"
#include "foundation/feature_manager.h"
#include "foundation/logger.h"
#include "services/social_network.h"
#include "services/user_acquisition.h"

namespace game {

LOG_SETTINGS(AdService, "AdService")

static void LogAdEvent(const std::string& text) {
    Logger::Log(typeid(AdService), FeatureManager::IsStandardLogsEnabled ? Logs::Level::Verbose : Logs::Level::Info, text);
}

void AdService::SetUserId(const std::string& value) {
    LogAdEvent("User ID set " + value);
    AdNetwork::Get().SetUserId(value);
}
void AdService::SetConsent(bool value) {
    LogAdEvent(Format("SetConsent({0})", value));
    AdNetwork::Get().SetConsent(value);
}

void AdService::Init() {
    LogAdEvent("Registering SDK callbacks...");
    AdNetwork::Get().initialized.Add(this, &AdService::OnAgentInit);
    auto timed = BootTimer::Scope("ads_max_initsdk_call");
    AdNetwork::Get().Initialize();
}
void AdService::OnAgentInit(const AdNetwork::Config& config) {
    BootTimer::EndSpan("ads_init_total");
    // There are no advertisements in this run.
    if (!config.success) return LogAdEvent(Format("Init FAILED | Config: success={0}, country={1}", config.success, config.country));
    LogAdEvent("Init COMPLETE. Setting up ads");
    m_country = config.country;
    SetUp(m_rewarded);
    SetUp(m_interstitial);
}

void AdService::SetUp(Kind& kind) {
    auto say = [this, &kind](const char* what) {
        LogAdEvent(std::string(kind.words) + " ad " + what + " | Placement: " + m_currentPlacement);
    };
    auto& unit = kind.Unit();
    unit.loaded.Add(this, [this, &kind](const AdNetwork::Ad& ad) {
        LogAdEvent(std::string(kind.words) + "Ad READY | " + ad.unitId);
        kind.ready = ad;
        OnAdAvailable(kind.name);
    });
    unit.loadFailed.Add(this, [this, &kind] {
        LogAdEvent(std::string(kind.words) + " ad load FAILED");
        OnAdFetchFailed(kind.name);
    });
    unit.displayed.Add(this, [this, say] {
        say("OPENED");
        OnAdShown(m_currentPlacement);
    });
    unit.displayFailed.Add(this, [this, say, &kind] {
        say("FAILED");
        OnAdFailed(kind.name);
        LoadNext(kind);
    });
    unit.rewarded.Add(this, [this, say] {
        say("COMPLETED");
        m_wasRewarded = true;
        OnAdRewardedCompleted(m_currentPlacement);
    });
    unit.hidden.Add(this, [this, say, &kind] {
        if (!std::exchange(m_wasRewarded, false) && &kind == &m_rewarded) {
            say("NOT COMPLETED");
            OnAdRewardedNotCompleted(m_currentPlacement);
        }
        say(&kind == &m_rewarded ? "HIDDEN" : "CLOSED");
        OnAdHidden(m_currentPlacement);
        LoadNext(kind);
    });
    unit.revenuePaid.Add(this, [this, &kind](const AdNetwork::Ad& ad) { ReportRevenue(kind, ad); });
    AdNetwork::Get().Load(unit);
}
void AdService::LoadNext(Kind& kind) {
    kind.ready.reset();
    AdNetwork::Get().Load(kind.Unit());
}

bool AdService::Show(Kind& kind, const std::string& placementId) {
    m_currentPlacement = placementId;
    if (!kind.ready) {
        LogAdEvent(std::string(kind.words) + " ad show failed | Placement: " + placementId);
        OnAdFailed(placementId);
        return false;
    }
    LogAdEvent("Showing " + Lower(kind.words) + " ad | Placement: " + placementId);
    AdNetwork::Get().Show(kind.Unit(), placementId);
    return true;
}

void AdService::ReportRevenue(const Kind& kind, const AdNetwork::Ad& ad) const {
    SocialNetwork::Get().LogEvent("AdImpression", float(ad.revenue), {{"fb_currency", "USD"}});
    UserAcquisitionEvents::ReportAdRevenue({ad.network, "mediation", "USD", ad.revenue},
        {{"country", m_country}, {"ad_unit", ad.unitId}, {"ad_type", kind.revenueName}, {"placement", m_currentPlacement}});
}

// ---- For developers -----------------------------------------------------------------------------------------------------

bool LocalAdService::ShowInterstitialAd(const std::string&) {
    m_hasInterstitialAd = false;
    return true;
}
bool LocalAdService::ShowRewardedAd(const std::string& placementId) {
    OnAdShown(placementId);
    OnAdHidden(placementId);
    OnAdRewardedCompleted(placementId);
    m_hasRewardedAd = false;
    return true;
}
void LocalAdService::ToggleRewardedAd() {
    m_hasRewardedAd = !m_hasRewardedAd;
    (m_hasRewardedAd ? OnAdAvailable : OnAdHidden)("");
}

}  // namespace game
