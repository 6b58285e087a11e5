#include "../flight/levels/player.h"
#include "stranger.h"
#include "flight/levels/level_live_base.h"
using namespace game;

struct FirstEvening : Stranger {
    // From where the game puts him to the debrief, with stick and levers.
    void Fly() {
        auto* level = dynamic_cast<Level_Live*>(Level::ActiveLevel.Get());
        ASSERT_TRUE(level);
        Player player(*level);
        for (int i = 0; i < 12 * 60 * 30 && !player.Done(); ++i) player.Fly(), Frames(1, 1 / 30.f);
        EXPECT_EQ(Master::GameState, eGameState::WIN) << player.Report();
    }
};

TEST_F(FirstEvening, LeadsFromTheFirstStartToTheSecondFlight) {
    ReachHome();
    const int money = Career().Balance(CurrencyType::SC);

    Tap("Hangar");                                     // a second airplane
    Tap("ATR 42");
    Tap("520");
    EXPECT_TRUE(Until([] { return Career().IsAirplaneAvailable("AT42"); }));
    EXPECT_EQ(Career().Balance(CurrencyType::SC), money - 520);
    Listen();
    Back();
    Back();

    Tap("Routes");                                     // a contract from the first hub
    Listen();
    Tap("Saab 340");                                   // the new one has no licence yet
    ASSERT_TRUE(Until([] { return Hub().has_value(); }));
    Frames(90);                                        // the map flies there
    Touch(*Hub());
    Tap("Accept");
    ASSERT_TRUE(Until([] { return !Career().userContracts.empty(); }));
    for (size_t flights = Career().userContracts[0]->SlotActivities().size(), left = flights; left > 0; --left) {
        Tap("Briefing");
        Tap("Start");
        auto flies = [] { auto* level = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get()); return level && level->Started; };
        ASSERT_TRUE(Until(flies, 20000));
        if (left == flights) {
            Fly();
            Tap("Replay");
            Back();
        } else Frames(200), Level::ActiveLevel->ShowWinSummary();        // one is enough
        Tap("Continue");
    }
    Listen();
    Tap("Collect");                                    // the contract is fulfilled
    EXPECT_TRUE(Until([&] { return Career().Balance(CurrencyType::SC) > money - 520; }));
    EXPECT_EQ(Career().Routes(), 1);

    Frames(300);
    if (Node::FindFirst<DialoguesContent>()) Listen();
    Back();
    Back();
    Tap("Licences");                                   // with the first route comes a level, and with that an exam
    Tap("180");
    EXPECT_TRUE(Until([] { return bool(Career().GetInProgressLicense("")); }));

    ASSERT_TRUE(Until([] { return !ServerPlayFab::current()->HasPendingRequests(); }));
    const int earned = Career().Balance(CurrencyType::SC);
    ApplicationContext::current()->Restart();          // the next evening: all is there
    ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
    EXPECT_EQ(Career().Balance(CurrencyType::SC), earned);
    EXPECT_TRUE(Career().IsAirplaneAvailable("AT42"));
    EXPECT_TRUE(Career().GetInProgressLicense(""));
}
