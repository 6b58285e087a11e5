#include "../backend/client_test.h"
#include "backend/titledata/datasets.h"
#include "career/player_data.h"
#include "pages/tutorial/hints_manager.h"

struct Hints : ClientTest {
    Hints() { RW_Main::SetFlightAirplane(Datasets::current()->GetAirplaneAtIndex(0), RW_Main::ProgressionType::Main); }
    using enum HintsManager::GrindNeeded;
    auto Needed() { return HintsManager::GetGrindNeeded(); }
    void Offer(int count, int cost) {
        RW_Main::Contracts.clear();
        for (int i = 0; i < count; ++i) {
            auto offer = std::make_shared<RW_Contract>();
            offer->AirplaneID = RW_Main::GetFlightAirplane(RW_Main::ProgressionType::Main)->AirplaneID;
            offer->Cost = cost;
            RW_Main::Contracts.push_back(offer);
        }
    }
};

TEST_F(Hints, TellWhatAPlayerLacksToGoOn) {
    const int points = Shown().Balance(PP);
    Offer(2, points / 2);
    EXPECT_EQ(Needed(), NONE);
    Offer(2, points);                                  // the last ones would be gone
    EXPECT_EQ(Needed(), FP);
    Offer(0, 0);
    EXPECT_EQ(Needed(), SOFT);

    // All routes are open: a new airplane or licence would bring more, and money for it is short. After a third of it the shop is worth a
    // word.
    Shown().userMaxAirRouteNumber = 0;
    int cheapest = INT_MAX;
    for (auto& wishes : {Shown().GetNextAvailableAircrafts(), Shown().GetNextAvailableLicenses()})
        for (auto& wish : wishes) cheapest = std::min(cheapest, wish->SofCurrencyCost());
    Shown().userCurrency->SetCurrency(SC, cheapest, false);
    EXPECT_EQ(Needed(), NONE);
    Shown().userCurrency->SetCurrency(SC, cheapest - 500, false);
    EXPECT_EQ(Needed(), SOFT);
    EXPECT_EQ(Preferences::GetInt("hint_vcs_threshold"), cheapest - 350);
}
