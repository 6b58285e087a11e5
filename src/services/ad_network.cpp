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
        _title->SetText(Localized("test_ad_title", "Test ad"));
        _text->SetText(forReward ? Localized("test_ad_reward", "Stay until the bar is full to get your reward.")
                                 : Localized("test_ad_text", "Here a partner of the airline would show a film."));
        Tweens::Value(this, 0, 1, _seconds, [this](float part) { _bar->SetValue(part); })
            .SetEase(Ease::Linear)
            .OnComplete(this, [this] { if (!_left) ended(); });
    }
private:
    void Leave() {
        if (std::exchange(_left, true)) return;
        node->Destroy();
        left();
    }
    bool _left = false;
    float _seconds = 5;
    Ref<Label> _title, _text;
    Ref<ProgressBar> _bar;
    FIELDS(_seconds, _title, _text, _bar)
    METHODS(Leave)
};
COMPONENT(TestAd)

class TestAds : public AdNetwork, public Object {
    static constexpr float LoadTime = 0.5f;           // seconds
    void SetUserId(const std::string&) override {}
    void SetConsent(bool) override {}
    void Initialize() override { World::Post([] { Get().initialized({true, App::Region()}); }); }
    void Load(Unit& unit) override {
        World::Get().After(LoadTime, this, &unit == &rewarded ? &TestAds::RewardedLoaded : &TestAds::InterstitialLoaded, true);
    }
    void RewardedLoaded() { rewarded.loaded(Describe(rewarded)); }
    void InterstitialLoaded() { interstitial.loaded(Describe(interstitial)); }
    Ad Describe(const Unit& unit) const { return {&unit == &rewarded ? "test-rewarded" : "test-interstitial", "test", 0.01}; }

    void Show(Unit& unit, const std::string&) override {
        World::Post([this, self = Ref<Object>(this), &unit] {
            if (!self) return;
            if (_ad) return unit.displayFailed();     // one at a time
            _ad = &Instantiate<TestAd>("UI/Services/TestAd");
            _ad->node->KeepAcrossLoads();
            _ad->ended.Add(this, [this, &unit] { if (&unit == &rewarded) unit.rewarded(); });
            _ad->left.Add(this, [this, &unit] { unit.revenuePaid(Describe(unit)); unit.hidden(); });
            _ad->Begin(&unit == &rewarded);
            unit.displayed();
        });
    }
    void ShowDiagnostics() override { LogInfo("Only test ads are shown here."); }
    Ref<TestAd> _ad;
};
}  // namespace

std::unique_ptr<AdNetwork> AdNetwork::Make() { return std::make_unique<TestAds>(); }

}  // namespace game
