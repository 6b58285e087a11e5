#include "flying_stranger.h"
#include "backend/host/function.h"
#include "features/charter/charter_fleet_manager.h"
using namespace game;

// The charter fleet by taps, from the first airplane to the last one that carries passengers, over some weeks.
struct CharterCareer : FlyingStranger {
    static LocalBackend& Host() { return dynamic_cast<LocalBackend&>(Backend::Get()); }
    static CharterFleetManager& Fleet() { return CharterFleetManager::Instance(); }
    static const AirplaneEnergyState& Tank() { return *Fleet().SelectedAirplane()->Tank; }
    bool Answered() { return Until([] { return !ServerPlayFab::current()->HasPendingRequests(); }); }

    // What he earns in his own career meanwhile.
    void Later(int days, int soft, int hard) {
        ASSERT_TRUE(Answered());
        HostPlayer player = Host().Player();
        player.Statistics->at("Level") = 5;
        player.Give(CurrencyType::SC, soft);
        player.Give(CurrencyType::HC, hard);
        player.Save();
        Host().SkipTime(days * 86400);
        ApplicationContext::current()->Restart();
        ASSERT_TRUE(Until([] { return !Find("Fly"); }));
        ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
        // Whatever has come is put aside.
        for (int rest = 0; rest < 120; ++rest) {
            Frames(1);
            for (auto* words : {"Collect", "Continue", "Got it"})
                if (auto key = Find(words); key && key->node->GetAbove<UIContent>()->category() == UIContent::Category::POPUP) Frames(60), Touch(*key->node), rest = 0;
        }
    }
    void Home() {
        for (int i = 0; i < 5 && !ui()->IsContentVisible("HomeContent"); ++i) Back();
        ASSERT_TRUE(ui()->IsContentVisible("HomeContent"));
    }
    void Get(const std::string& name, const std::string& id, const std::string& price) {
        Tap(name);
        Picture("get-" + id);
        Tap(price);
        EXPECT_TRUE(Until([&] { return Fleet().IsAirplaneBought(id); })) << name;
        Frames(60);
        Picture("got-" + id);
    }
};

TEST_F(CharterCareer, GoesFromTheFirstAirplaneToTheLast) {
    ReachHome();
    Later(1, 0, 30);
    Picture("home");
    Tap("Charter fleet");
    Frames(60);
    Picture("hangar");
    Get("Saab 340B", "S340B", "Free");
    Home();

    Tap("Charter fleet");                              // two taps from home to a flight
    ASSERT_TRUE(Until([] { return Fleet().ReadyActivitiesAt("SBSP") > 0; }));
    Frames(120);
    Picture("map");
    const int fuel = Tank().CurrentEnergy();
    int money = Career().Balance(CurrencyType::SC);
    for (int flown = 0; flown < fuel; ++flown) {
        Tap("Fly");
        Frames(60);
        if (!flown) Picture("briefing");
        Start();
        const CharterActivityData flight = *Fleet().CurrentActivity;
        if (flown) Land(); else Fly();                 // one is enough
        Frames(300);
        Picture("debrief");
        Tap("Continue");
        ASSERT_TRUE(Until([] { return ui()->IsContentVisible("CharterFlightsContent"); }, 20000));
        ASSERT_TRUE(Answered());
        EXPECT_EQ(Tank().CurrentEnergy(), fuel - flown - 1);
        const int paid = Career().Balance(CurrencyType::SC) - money;
        EXPECT_GT(paid, 0);
        EXPECT_LE(paid, int(flight.rewards.at(0).value));
        money += paid;
    }
    EXPECT_GT(Fleet().ActivitiesAt("SBSP")->at(0).cooldownTimestamp, Career().Now()) << "the first airport rests";
    Frames(120);
    Picture("empty");
    EXPECT_FALSE(Find("Fly")) << "there is no fuel";
}
