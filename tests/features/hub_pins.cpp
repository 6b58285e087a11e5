#include "../ui/ui_test.h"

#include "engine/ui_kit.h"
#include "features/world_map/hub_pins.h"

namespace game {

TEST_F(UITest, HubsTellMoreTheNearerTheMapComes) {
    auto heathrow = std::make_shared<RW_Airport>();
    heathrow->Name = "Heathrow";
    heathrow->IataCode = "LHR";
    heathrow->Ident = "EGLL";
    auto& pin = Instantiate<PinAirport>("rworld/pins/PinMGAirport");
    const Label& name = *pin.node->Find("Plate/Title")->Get<Label>();
    const Node& words = *pin.node->Find("Plate/Chip/Text");
    auto show = [&](AirportState state) {
        const AirportForAircraftData data{.airportState = state, .airport = heathrow};
        pin.SetData(std::make_shared<MapAirportPin>(data, 1000.f, 0.f, "PinMGAirport", false));
    };

    show(AirportState::WORKER_AVAILABLE);
    pin.RefreshLabel(80);
    EXPECT_EQ(name.Text(), "LHR");
    EXPECT_FALSE(words.ActiveSelf()) << "its symbol is enough";
    pin.RefreshLabel(79.9f);
    EXPECT_EQ(name.Text(), "Heathrow LHR/EGLL");
    EXPECT_TRUE(words.ActiveSelf());
    EXPECT_EQ(words.Get<Label>()->Text(), "worldmap_assign_pilot");

    show(AirportState::WORKER_IN_PROGRESS);
    EXPECT_EQ(words.Get<Label>()->Text(), "worldmap_pilot_flying");
}

}  // namespace game
