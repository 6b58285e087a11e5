#include "../engine/world_test.h"
#include "engine/ui_kit.h"
#include "world/flights/mission_helper.h"
#include "world/map/map_manager.h"
#include "world/rw_main.h"

namespace game {

struct SelectedFlight : WorldTest { ~SelectedFlight() override { RW_Main::Flight.reset(); } };

TEST_F(SelectedFlight, HasACardOnTheMap) {
    RW_Main::Init();
    Node& map = Instantiate("UI/HubMap");
    Node& card = *map.Find("Canvas/SelectedFlight");
    auto look = [&] { MapListener::Broadcast(map, &MapListener::AirplanesChanged); return card.Get<CanvasGroup>()->Alpha(); };
    auto text = [&](const char* part) { return card.Find(std::string("Card/") + part)->Get<Label>()->Text(); };
    EXPECT_EQ(look(), 0);
    RW_Main::Flight = MissionHelper::CreateFlight(
        "A320", RW_Main::GetAirport("EGLL"), RW_Main::GetAirport("LFPG"), DateTime::Of(2026, 6, 1, 12, 0, 0, DateTime::Utc), false, true);
    RW_Main::Flight->speed = Knot * 450;
    RW_Main::Flight->altitude = Foot * 31000;
    EXPECT_EQ(look(), 1);
    EXPECT_EQ(text("Way/From/Code") + text("Way/To/Code"), "LHRCDG");
    EXPECT_EQ(text("Now/Speed") + ", " + text("Now/Altitude"), "450\u00a0kn, 31,000\u00a0ft");
    RW_Main::Flight.reset();
    EXPECT_EQ(look(), 0);
}

}  // namespace game
