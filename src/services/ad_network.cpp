#include "services/ad_network.h"
#include "engine/ui/blocks.h"
#include "model/localized.h"

namespace game {

namespace {
// An airliner, a place, and some words about it. It may be left at any time, but only its end is rewarded.
class Film : public Component {
public:
    Event<> ended, left;
    void Begin(bool forReward) {
        static int shown = 0;
        auto& scene = m_scenes.at(size_t(shown++) % m_scenes.size());
        m_sky->SetSprite(scene.sky);
        m_words->SetText(Localized(scene.words));
        Tweens::Value(this, m_seconds, 0, m_seconds, [=, this](float left) {
            const std::string seconds = std::to_string(ToInt(std::ceil(left)));
            m_rest->SetText(forReward ? Format(Localized("film_reward_in"), seconds) : seconds);
        }).SetEase(Ease::Linear).OnComplete(this, [this] { if (!m_left) End(); });
    }

private:
    void End() {
        m_rest->SetIcon("check-circle");
        m_rest->SetText(Localized("film_rewarded"));
        ended();
    }
    void Leave() {
        if (std::exchange(m_left, true)) return;
        node->Destroy();
        left();
    }
    struct Scene { std::shared_ptr<Sprite> sky; std::string words; FIELDS(sky, words) };
    std::vector<Scene> m_scenes;
    bool m_left = false;
    float m_seconds = 6;
    Ref<Image> m_sky;
    Ref<Label> m_words;
    Ref<Caption> m_rest;
    FIELDS(m_scenes, m_seconds, m_sky, m_words, m_rest)
    METHODS(Leave)
};
COMPONENT(Film)

// Stands in for a network of advertisers, and does all that one does.
class OwnFilms : public AdNetwork, public Object {
    static constexpr float LoadTime = 0.5f;           // seconds
    void SetUserId(const std::string&) override {}
    void SetConsent(bool) override {}
    void Initialize() override { World::Post([] { Get().initialized({true, App::Region()}); }); }
    void Load(Unit& unit) override {
        World::Get().After(LoadTime, this, &unit == &rewarded ? &OwnFilms::RewardedLoaded : &OwnFilms::InterstitialLoaded, Clock::Real);
    }
    void RewardedLoaded() { rewarded.loaded(Describe(rewarded)); }
    void InterstitialLoaded() { interstitial.loaded(Describe(interstitial)); }
    Ad Describe(const Unit& unit) const { return {&unit == &rewarded ? "film-rewarded" : "film-interstitial", "own", 0.01}; }

    void Show(Unit& unit, const std::string&) override {
        World::Post([this, self = Ref<Object>(this), &unit] {
            if (!self) return;
            if (m_film) return unit.displayFailed();     // one at a time
            m_film = &Instantiate<Film>("UI/Services/Film");
            m_film->node->KeepAcrossLoads();
            m_film->ended.Add(this, [this, &unit] { if (&unit == &rewarded) unit.rewarded(); });
            m_film->left.Add(this, [this, &unit] { unit.revenuePaid(Describe(unit)); unit.hidden(); });
            m_film->Begin(&unit == &rewarded);
            unit.displayed();
        });
    }
    void ShowDiagnostics() override { LogInfo("Only our own films are shown here."); }
    Ref<Film> m_film;
};
}  // namespace

std::unique_ptr<AdNetwork> AdNetwork::Make() { return std::make_unique<OwnFilms>(); }

}  // namespace game
