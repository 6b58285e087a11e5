/*
 * Runs the hub map for five simulated seconds, hides it while 30 hours pass, runs it again, and
 * expects more than 3000 active flights both times.
 */
#include "../world/database.h"
#include "features/world_map/rw_flight_manager.h"
#include "ui/application_context.h"
using namespace game;

struct MapTraffic : Database {
    MapTraffic() { ApplicationContext::MakeSureOfCurrent(); }
    // The flight lists are static and would otherwise carry their flights into the next test.
    ~MapTraffic() override { RW_Main::Flights.clear(), RW_Main::ActiveFlights.clear(), RW_Main::VisibleFlights.clear(), Reload(); }
};

TEST_F(MapTraffic, TheSkyIsFullSoonAndStaysSo) {
    RW_Main::RestoreFlights();
    auto& flights = *Instantiate("UI/HubMap").Get<RW_FlightManager>();
    flights.Init({});
    flights.Show();
    Frames(5 * 60, 1 / 60.0f);
    EXPECT_GT(RW_Main::ActiveFlights.size(), 3000u) << "after five seconds";

    flights.Hide();
    RW_Main::TimeUtc = RW_Main::TimeUtc.AddSeconds(30 * 3600);           // the game stays open
    flights.Show();
    Frames(5 * 60, 1 / 60.0f);
    EXPECT_GT(RW_Main::ActiveFlights.size(), 3000u);
}
