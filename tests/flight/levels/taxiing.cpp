#include "whole_flight.h"

namespace game {

// Somebody who has never taxied rolls at 27 knots into every bend, and turns too late for it. The co-pilot keeps him on the pavement, and
// he finds the box at his gate.
struct Taxiing : WholeFlight, testing::WithParamInterface<const char*> {
    Taxiing() {
        manner = Manner::Beginner(Manner::Keys);
        manner.rushes = 14;
    }
};
TEST_P(Taxiing, ARushingBeginnerGetsThere) {
    Fly(std::string(GetParam()) + " clear", 15, Others::StayAway);
    if (std::string_view(GetParam()).ends_with("arrival")) EXPECT_EQ(level()->marks.Gate, 1);
}
INSTANTIATE_TEST_SUITE_P(Hubs, Taxiing,
    testing::Values("SBSP SBGL CRJ9 departure", "EGLL LFPG A380 departure", "KDFW KLAX B777 departure", "LFPG SBSP S340 arrival",
        "EGLL FAOR B747 arrival", "EGLL LFPG A320 arrival"));

TEST_F(WholeFlight, WhoSkipsTheTaxiHasLittleLeftOfIt) {
    skips = true;
    EXPECT_TRUE(Fly("SBSP SBGL S340 departure clear", 15, Others::StayAway));
}

}  // namespace game
