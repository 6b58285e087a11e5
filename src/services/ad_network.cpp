#include "services/ad_network.h"
#include "engine/ui/blocks.h"
#include "ui/application_context.h"
#include "model/localized.h"
#include "ui/ui_manager.h"

namespace game {

namespace {
constexpr float LoadTime = 0.5f;                      // seconds

// A film that lasts a few seconds. It may be left at any time, but only its end is rewarded.
class TestAd : public Component {
public:
    Event<> ended, left;
    void Begin(bool forReward) {
        _title->SetText(Localized("test_ad_title", "Test ad"));
        _text->SetText(forReward ? Localized("test_ad_reward", "Stay until the bar is full to get your reward.")
                                 : Localized("test_ad_text", "Here a partner of the airline would show a film."));
        Tweens::Value(this, 0, 1, _seconds, [this](float part) { _bar->SetValue(part); }).SetEase(Ease::Linear).OnComplete(this, [this] { ended(); });
    }
protected:
    void OnEnable() override { if (auto ui = PageManager()) _backKey = std::exchange(ui->BackButtonEnabled, false); }     // it belongs to the ad
    void OnDisable() override { if (auto ui = PageManager()) ui->BackButtonEnabled = _backKey; }
    void OnUpdate() override { if (Input::KeyDown(27)) Leave(); }
private:
    static Ref<UIManager> PageManager() { auto context = ApplicationContext::current(); return context ? context->ui() : nullptr; }
    bool _backKey = true;
    void Leave() {
        node->Destroy();
        left();
    }
    float _seconds = 5;
    Ref<Label> _title, _text;
    Ref<ProgressBar> _bar;
    FIELDS(_seconds, _title, _text, _bar)
    METHODS(Leave)
};
COMPONENT(TestAd)

class TestAds : public AdNetwork, public Object {
    void SetUserId(const std::string&) override {}
    void SetConsent(bool) override {}
    void Initialize() override { World::Post([] { Get().initialized({true, App::Region()}); }); }
    void Load(Unit& unit) override { World::Get().After(LoadTime, this, &unit == &rewarded ? &TestAds::RewardedLoaded : &TestAds::InterstitialLoaded, true); }
    void RewardedLoaded() { rewarded.loaded(Describe(rewarded)); }
    void InterstitialLoaded() { interstitial.loaded(Describe(interstitial)); }
    Ad Describe(const Unit& unit) const { return {&unit == &rewarded ? "test-rewarded" : "test-interstitial", "test", 0.01}; }

    void Show(Unit& unit, const std::string&) override {
        World::Post([this, self = Ref<Object>(this), &unit] {
            if (!self) return;
            if (_ad) return unit.displayFailed();     // one at a time
            _ad = &Instantiate<TestAd>("UI/Services/TestAd");
            _ad->ended.Add(nullptr, [this, &unit] { if (&unit == &rewarded) unit.rewarded(); });
            _ad->left.Add(nullptr, [this, &unit] { unit.revenuePaid(Describe(unit)); unit.hidden(); });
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
