#include "world/navigation/compass.h"

#include "../database.h"
#include "world/airfields/airfields.h"
#include "world/terrain/rw_world_manager.h"

using namespace game;

// Runways are named after the compass, in tens of degrees. Some have kept their name for so long that the needle has moved on since.
TEST(Compass, ShowsOverEachRunwayWhatItIsCalled) {
    int all = 0, off = 0;
    for (auto& airport : Airfields::All())
        for (auto& runway : airport.runways) {
            auto at = [&](int i) { return RW_Coordinate(float(runway.ends[i].longitude), float(runway.ends[i].latitude)); };
            const float shown = RW_Coordinate::TargetHeading(at(0), at(1)) - MagneticVariation(at(0));
            ++all, off += std::abs(WrapAngle(shown - 10 * float(std::atoi(runway.ends[0].ident.c_str())))) > 8;
        }
    EXPECT_GT(all, 700);
    EXPECT_LT(off, all / 16);
}

TEST_F(Database, ACompassTurnsWithTheScene) {
    auto& world = Node::Make("World").Add<RW_WorldManager>();
    EXPECT_EQ(OnCompass(TrueHeading(-10)), 350) << "nobody knows where";
    world.CurrentCoord = std::make_shared<RW_Coordinate>(-43.25f, -22.8f);
    EXPECT_NEAR(OnCompass(TrueHeading(78)), 102, 1);
    world.PoleHeading = 30;
    EXPECT_NEAR(OnCompass(TrueHeading(108)), 102, 1);
}
