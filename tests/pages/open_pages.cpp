#include "career/player_data.h"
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
