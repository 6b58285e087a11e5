#include "career/player_data.h"
#include "features/events/live_ops_event_manager.h"
#include "model/server_time.h"
#include "regular.h"
using namespace game;

// Something ends or begins while a page is open: the page goes on telling the truth.
struct OpenPages : Regular {
    static constexpr int hour = 3600;
};

TEST_F(OpenPages, HomeOffersNoFlightForOthersThatHasLeft) {
    ReachHome([](HostPlayer& player) {                 // he can open no more routes
        for (std::string other : {"SBGL", "SBCT", "SBBR", "SBPA"}) {
            player.AirRoutes->push_back({"S340SBSP" + other, "S340", "SBSP", other, player.now});
            ++(*player.Statistics)["Route"];
        }
        player.Charge(CurrencyType::SC, player.Has(CurrencyType::SC));
    });
    PutNewsAside();
    Pass(2 * hour);
    Frames(100);
    Tap("Fly");
    ASSERT_TRUE(Until([] { return bool(Find("Start")); })) << Read();
    Frames(100);
    EXPECT_FALSE(Says("The time for this flight is over")) << Read();
}

TEST_F(OpenPages, HomeTellsOfTheNextEventAsSoonAsOneEnds) {
    ReachHome([](HostPlayer& player) { (*player.Statistics)["Level"] = 3; });
    PutNewsAside();
    auto& events = LiveOpsEventManager::Instance();
    const auto first = std::ranges::min(events.Events(), {}, &EventModel::EndTimestamp);
    Pass(int(first->EndTimestamp - ServerNow()) - 2);
    events.UpdateAllLiveOpsEvents();
    EXPECT_TRUE(Until([&] { return !events.GetEventModel(first->Id); }, 600));
    EXPECT_GE(events.Events().size(), 2u) << "two always run";
}
