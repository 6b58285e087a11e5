#include "../../engine/world_test.h"
#include "world/places/rw_waypoint.h"
#include "world/places/wgs1984.h"

using namespace game;

struct Places : WorldTest {
    const RW_Coordinate heathrow{-0.452f, 51.471f}, sydney{151.176f, -33.951f};
};

TEST_F(Places, DistancesAndBearingsFollowTheGreatCircle) {
    EXPECT_NEAR(RW_Coordinate::Distance(0, 0, 0, 1), 111195, 1);
    EXPECT_NEAR(heathrow - sydney, 17.02e6f, 0.02e6f);
    EXPECT_EQ(heathrow - heathrow, 0);
    EXPECT_NEAR(RW_Coordinate::TargetHeading({0, 0}, {1, 0}), 90, 1e-3f);
    EXPECT_NEAR(RW_Coordinate::TargetHeading(heathrow, sydney), 60.2f, 0.5f);
    EXPECT_EQ(RW_Coordinate::TargetHeading(heathrow, heathrow), 0);
    EXPECT_EQ(std::abs(RW_Coordinate::CalculateOrthodromicMidPoint({170, 0}, {-170, 0}).Longitude), 180);
}

TEST_F(Places, MovesByMetresAndStaysOnItsSideOfTheDateLine) {
    for (auto [dx, dy] : {std::pair(25000.f, 0.f), {-25000.f, 0.f}, {0.f, 40000.f}, {0.f, -40000.f}}) {
        auto moved = heathrow.AddMeters(dx, dy);
        EXPECT_NEAR(moved - heathrow, std::abs(dx + dy), 30);
        EXPECT_EQ(moved.Longitude > heathrow.Longitude, dx > 0);
        EXPECT_EQ(moved.Latitude > heathrow.Latitude, dy > 0);
    }
    EXPECT_NEAR(heathrow.TranslateBearing(Radians(60.2f), 17.02e6f) - sydney, 0, 60000);
    EXPECT_GT(RW_Coordinate(179.9f, 10, 30000, 0).Longitude, 180);
    EXPECT_TRUE(std::isfinite(RW_Coordinate(0, 89.99f).TranslateLatitude(5000).Latitude));
}

TEST_F(Places, EverySquareOfTheMapFindsItselfAgain) {
    EXPECT_EQ(RW_Coordinate(-180, 0).QuadroX(), 0);
    EXPECT_EQ(RW_Coordinate(179.99f, 0).QuadroX(), 63);
    for (int x = 0; x < 64; x += 9) for (int y = 0; y < 42; ++y) {
        auto corner = RW_Coordinate::OfQuadro(x, y).AddMeters(1000, 1000);
        EXPECT_EQ(corner.QuadroX(), x);
        EXPECT_EQ(corner.QuadroY(), y);
    }
    RW_Coordinate(0, 90).QuadroY();                                      // the pole lies in no row, and harms nobody
}

TEST_F(Places, ReadsAsText) {
    RW_Coordinate milan(9.25f, 45.5f);
    EXPECT_EQ(milan.ToString(), "45.5000,9.2500");
    EXPECT_EQ(milan.ToDecimalGradeString(), "45.5000, 9.2500");
    EXPECT_EQ(sydney.GetFormattedText(), "34.0S 151.2E");
    EXPECT_EQ(RW_Coordinate().GetFormattedText(), "0.0S 0.0W");
}

TEST_F(Places, UtmKnowsItsOddZones) {
    EXPECT_EQ(WGS1984::LatLongtoUTMZone(41.8f, 12.25f), "33T");
    EXPECT_EQ(WGS1984::LatLongtoUTMZoneInt(60, 5), 32);
    EXPECT_EQ(WGS1984::LatLongtoUTMZoneInt(78, 20), 33);
    EXPECT_EQ(WGS1984::LatLongtoUTMZoneInt(78, 45), 38);
    for (auto [latitude, letter] : {std::pair(85.f, 'Z'), {84.f, 'X'}, {72.f, 'X'}, {71.9f, 'W'}, {8.f, 'P'}, {7.9f, 'N'}, {0.f, 'N'},
             {-0.1f, 'M'}, {-80.f, 'C'}, {-81.f, 'Z'}})
        EXPECT_EQ(WGS1984::LatLongtoUTMZone(latitude, 100).back(), letter) << latitude;
}

TEST_F(Places, UtmLeadsThereAndBack) {
    for (RW_Coordinate place : {heathrow, sydney, RW_Coordinate(9, 45.6f), RW_Coordinate(-74.15f, 4.7f)}) {
        float north, east, latitude, longitude;
        std::string zone;
        WGS1984::LatLongtoUTM(place.Latitude, place.Longitude, north, east, zone);
        WGS1984::UTMtoLL(north, east, zone, latitude, longitude);
        EXPECT_NEAR(place - RW_Coordinate(longitude, latitude), 0, 40) << place.ToString();
    }
    float north, east;
    WGS1984::LatLongZonetoUTM(45, 9, 32, north, east);                   // the zone's middle: as on any map
    EXPECT_EQ(east, 500000);
    EXPECT_NEAR(north, 4982950, 2);
}

TEST_F(Places, WaypointsAreReadFromLines) {
    auto point = RW_Waypoint::Parse("45.5;9.25;E;ABC");
    ASSERT_TRUE(point);
    EXPECT_EQ(point->uid, "WPEABC9.25X45.5");
    EXPECT_STREQ(point->Description(), "VOR");
    EXPECT_EQ(point->IconId(), 5);
    EXPECT_EQ(point->ToString(), "45.5;9.25;E;ABC\n");
    for (auto bad : {"", "45.5;9.25;E", "north;9.25;E;ABC", "45,5;9.25;E;ABC", ";;;"}) EXPECT_FALSE(RW_Waypoint::Parse(bad)) << bad;
    point->Type = "Z";
    EXPECT_EQ(point->IconId(), 999);
}
