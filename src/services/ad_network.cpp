#include "services/ad_network.h"
#include "engine/ui/blocks.h"
#include "model/localized.h"

namespace game {

namespace {
// A film that lasts a few seconds. It may be left at any time, but only its end is rewarded.
class TestAd : public Component {
public:
    Event<> ended, left;
    void Begin(bool forReward) {
        m_title->SetText(Localized("test_ad_title", "Test ad"));
        m_text->SetText(forReward ? Localized("test_ad_reward", "Stay until the bar is full to get your reward.")
                                 : Localized("test_ad_text", "Here a partner of the airline would show a film."));
        Tweens::Value(this, 0, 1, m_seconds, [this](float part) { m_bar->SetValue(part); })
            .SetEase(Ease::Linear)
            .OnComplete(this, [this] { if (!m_left) ended(); });
    }
private:
    void Leave() {
        if (std::exchange(m_left, true)) return;
        node->Destroy();
        left();
    }
    bool m_left = false;
    float m_seconds = 5;
    Ref<Label> m_title, m_text;
    Ref<ProgressBar> m_bar;
    FIELDS(m_seconds, m_title, m_text, m_bar)
    METHODS(Leave)
};
COMPONENT(TestAd)

class TestAds : public AdNetwork, public Object {
    static constexpr float LoadTime = 0.5f;           // seconds
    void SetUserId(const std::string&) override {}
    void SetConsent(bool) override {}
    void Initialize() override { World::Post([] { Get().initialized({true, App::Region()}); }); }
    void Load(Unit& unit) override {
        World::Get().After(LoadTime, this, &unit == &rewarded ? &TestAds::RewardedLoaded : &TestAds::InterstitialLoaded, Clock::Real);
    }
    void RewardedLoaded() { rewarded.loaded(Describe(rewarded)); }
    void InterstitialLoaded() { interstitial.loaded(Describe(interstitial)); }
    Ad Describe(const Unit& unit) const { return {&unit == &rewarded ? "test-rewarded" : "test-interstitial", "test", 0.01}; }

    void Show(Unit& unit, const std::string&) override {
        World::Post([this, self = Ref<Object>(this), &unit] {
            if (!self) return;
            if (m_ad) return unit.displayFailed();     // one at a time
            m_ad = &Instantiate<TestAd>("UI/Services/TestAd");
            m_ad->node->KeepAcrossLoads();
            m_ad->ended.Add(this, [this, &unit] { if (&unit == &rewarded) unit.rewarded(); });
            m_ad->left.Add(this, [this, &unit] { unit.revenuePaid(Describe(unit)); unit.hidden(); });
            m_ad->Begin(&unit == &rewarded);
            unit.displayed();
        });
    }
    void ShowDiagnostics() override { LogInfo("Only test ads are shown here."); }
    Ref<TestAd> m_ad;
};
}  // namespace

std::unique_ptr<AdNetwork> AdNetwork::Make() { return std::make_unique<TestAds>(); }

}  // namespace game
