#pragma once
#include "services/ad_network.h"

namespace game {

// Has one film of each kind at hand, and shows it. Events pass the placement of the film on screen; what concerns a kind and no
// placement, loading it or a failure to display it, passes that kind's name.
class IAdService : public Object {
public:
    static constexpr const char* RewardedKind = "RewardedVideo";
    static constexpr const char* InterstitialKind = "Interstitial";
    Event<const std::string&> OnAdShown, OnAdHidden, OnAdFailed, OnAdAvailable, OnAdFetchFailed, OnAdRewardedCompleted,
        OnAdRewardedNotCompleted;

    virtual void SetUserId(const std::string& value) = 0;
    virtual void SetConsent(bool value) = 0;                             // before Init
    virtual void Init() = 0;
    virtual bool IsInterstitialReady() const = 0;
    virtual bool IsRewardedReady() const = 0;
    virtual bool ShowInterstitialAd(const std::string& placementId) = 0;             // false: there is none, and OnAdFailed has said so
    virtual bool ShowRewardedAd(const std::string& placementId) = 0;
    virtual void FailedToShowAd(const std::string& placement) { OnAdFailed(placement); }
    virtual void ShowTestSuite() = 0;
};

// The real one, over the ad network. The next film is loaded as soon as one has gone.
class AdService : public IAdService {
public:
    void SetUserId(const std::string& value) override;
    void SetConsent(bool value) override;
    void Init() override;
    bool IsInterstitialReady() const override { return m_interstitial.ready.has_value(); }
    bool IsRewardedReady() const override { return m_rewarded.ready.has_value(); }
    bool ShowInterstitialAd(const std::string& placementId) override { return Show(m_interstitial, placementId); }
    bool ShowRewardedAd(const std::string& placementId) override { return Show(m_rewarded, placementId); }
    void ShowTestSuite() override { AdNetwork::Get().ShowDiagnostics(); }

private:
    struct Kind {
        const char *name, *words, *revenueName;       // for listeners, for the log, for the attribution service
        AdNetwork::Unit AdNetwork::* unit;
        std::optional<AdNetwork::Ad> ready = {};
        AdNetwork::Unit& Unit() const { return AdNetwork::Get().*unit; }
    };
    void OnAgentInit(const AdNetwork::Config& config);
    void SetUp(Kind& kind);
    void LoadNext(Kind& kind);
    bool Show(Kind& kind, const std::string& placementId);
    void ReportRevenue(const Kind& kind, const AdNetwork::Ad& ad) const;

    Kind m_rewarded{RewardedKind, "Rewarded", "RewardedVideo", &AdNetwork::rewarded};
    Kind m_interstitial{InterstitialKind, "Interstitial", "InterstitialVideo", &AdNetwork::interstitial};
    bool m_wasRewarded = false;                       // the player has watched the present film to its end
    std::string m_currentPlacement, m_country;
};

// For developers: a film of each kind is there once, and counts as watched at once.
class LocalAdService : public IAdService {
public:
    void SetUserId(const std::string& value) override { LogInfo("User ID is " + value); }
    void SetConsent(bool value) override { LogInfo(Format("User consent {0}", value)); }
    void Init() override { LogInfo("LocalAdService initialized"); }
    bool IsInterstitialReady() const override { return m_hasInterstitialAd; }
    bool IsRewardedReady() const override { return m_hasRewardedAd; }
    bool ShowInterstitialAd(const std::string& placementId) override;
    bool ShowRewardedAd(const std::string& placementId) override;
    void ShowTestSuite() override { LogInfo("Ads Test Suite not implemented!"); }
    void ToggleInterstitialAd() { m_hasInterstitialAd = !m_hasInterstitialAd; }
    void ToggleRewardedAd();

private:
    bool m_hasInterstitialAd = true, m_hasRewardedAd = true;
};

}  // namespace game
