#include "stranger.h"
#include "flight/levels/level_live_base.h"
using namespace game;

struct FirstEvening : Stranger {};

TEST_F(FirstEvening, LeadsFromTheFirstStartToTheSecondFlight) {
    ReachHome();
    const int money = Player().Balance(CurrencyType::SC);

    Tap("Hangar");                                     // a second airplane
    Tap("ATR 42");
    Tap("520");
    EXPECT_TRUE(Until([] { return Player().IsAirplaneAvailable("AT42"); }));
    EXPECT_EQ(Player().Balance(CurrencyType::SC), money - 520);
    Back();
    Back();

    Tap("Routes");                                     // a contract from the first hub
    Tap("Saab 340");                                   // the new one has no licence yet
    ASSERT_TRUE(Until([] { return Hub().has_value(); }));
    Frames(90);                                        // the map flies there
    Touch(*Hub());
    Tap("Accept");
    ASSERT_TRUE(Until([] { return !Player().userContracts.empty(); }));
    for (size_t flights = Player().userContracts[0]->SlotActivities().size(); flights > 0; --flights) {
        Tap("Briefing");
        Tap("Start");
        auto flies = [] { auto* level = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get()); return level && level->Started; };
        ASSERT_TRUE(Until(flies, 20000));
        Frames(200);
        Level::ActiveLevel->ShowWinSummary();          // how it is flown is another test's
        Tap("Continue");
    }
    Tap("Collect");                                    // the contract is fulfilled
    EXPECT_TRUE(Until([&] { return Player().Balance(CurrencyType::SC) > money - 520; }));
    EXPECT_EQ(Player().Routes(), 1);

    ASSERT_TRUE(Until([] { return !ServerPlayFab::current()->HasPendingRequests(); }));
    const int earned = Player().Balance(CurrencyType::SC);
    ApplicationContext::current()->Restart();          // the next evening: all is there
    ASSERT_TRUE(Until([] { return bool(Find("Fly")); }, 20000));
    EXPECT_EQ(Player().Balance(CurrencyType::SC), earned);
    EXPECT_TRUE(Player().IsAirplaneAvailable("AT42"));
}
