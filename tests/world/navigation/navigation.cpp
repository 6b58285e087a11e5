#include "../database.h"
#include "app/master.h"
#include "world/airports/rw_additional_level_object.h"
#include "world/navigation/rw_flight_plan.h"
#include "world/navigation/rw_navigation_manager.h"
#include "world/navigation/rw_reference_point.h"
#include "world/terrain/rw_world_manager.h"

using namespace game;

namespace {
constexpr float FAR = 30'000;

struct Approach : Component, WorldFlight {
    Ref<Node> Aircraft() const override { return node; }
    float Altitude() const override { return 500; }
    float LandingSpeed() const override { return 70; }
    float StableFlight() const override { return 100; }
    std::optional<float> PathHeight() const override { return path; }
    std::optional<float> path;
};
COMPONENT(Approach)

// An airplane in a scene with both ends of EGLL's southern runway, which lies from west to east.
struct Navigation : Database {
    Approach& flight = Node::Make("Airplane").Add<Approach>();
    Node& airport = Node::Make("EGLL");
    RW_ILS &west = End("09R", 0, {0, 20, 0}, 90), &east = End("27L", 1, {3600, 20, 0}, 270);
    RW_WorldManager& ground = Node::Make("World").Add<RW_WorldManager>();
    RW_NavigationManager& manager = Node::Make("Navigation").Add<RW_NavigationManager>();

    Navigation() {
        WorldFlight::Active = Ref<WorldFlight>(&flight);
        ground.Airs = &Node::Make("Airs");
        ground.CurrentCoord = std::make_shared<RW_Coordinate>(0, 51);
        Node& cone = Node::Make("Cone");
        cone.Add<Camera>().farClip = FAR;
        manager.AccurateILSCalculator = &cone.Add<RW_AccurateILSCalculator>();
    }
    ~Navigation() override { WorldFlight::Active = nullptr; }

    RW_ILS& End(const std::string& name, int order, Vec3 at, float heading) {
        Node& end = Node::Make(name, &airport);
        end.SetActive(false);
        end.SetPosition(at);
        end.SetRotation(FromEuler({0, heading, 0}));
        auto& ils = end.Add<RW_ILS>();
        ils.runwayIdent = name;
        ils.ILS_ID = "EGLL_0_" + name;
        ils.runwayOrder = order;
        end.SetActive(true);
        return ils;
    }
    // metres before the threshold of 09R and above its path
    const RW_NavigationState& At(float before, float up = 0, float heading = 90) {
        flight.node->SetPosition({-before, 30 + before * std::tan(3.5f * Pi / 180) + up, 0});
        flight.node->SetRotation(FromEuler({0, heading, 0}));
        Frames(1);
        return manager.NavigationState;
    }
    static std::shared_ptr<RW_FlightPoint> Threshold(const char* runway) {
        auto point = std::make_shared<RW_FlightPoint>();
        point->Ident = runway;
        point->Type = "Y";
        point->Airport = RW_Main::GetAirport("EGLL");
        return point;
    }
};
}  // namespace

TEST_F(Navigation, NeedlesTellTheGlidePath) {
    manager.SetTarget(Threshold("RW09R"));
    auto& state = At(10'000);
    EXPECT_TRUE(state.isILSAvailable && state.isInRange && state.isTo && state.isAlignedForLanding) << state.ToString();
    EXPECT_NEAR(state.VAngle, 0, 1e-3f);
    EXPECT_NEAR(state.HAngle, 0, 1e-3f);
    EXPECT_NEAR(state.targetAltitude, 500, 1);
    EXPECT_NEAR(state.targetSpeed, 80, 0.1f);
    EXPECT_NEAR(state.Heading, 90, 0.1f);
    EXPECT_EQ(state.Description, "Runway 09R\nRW09R");
    EXPECT_LT(At(10'000, 300).HAngle, -0.01f);         // too high: down
    EXPECT_NEAR(state.targetAltitude, 200, 2);
    EXPECT_FALSE(At(10'000, 0, 270).isAlignedForLanding);
    EXPECT_TRUE(At(-2000).isAlignedForLanding);        // over the runway, and past it
    EXPECT_FALSE(state.isInRange || state.isTo);
    EXPECT_FALSE(At(-4000).isAlignedForLanding);
    EXPECT_TRUE(state.isInRange);

    manager.customAltitudeTarget = true;
    manager.NavigationState.targetAltitude = 1234;
    EXPECT_EQ(At(5000).targetAltitude, 1234);
    manager.SetTarget(nullptr);                        // nothing of that name nearby
    Frames(30);
    EXPECT_TRUE(state.Ident.empty() && manager.CurrentIdent().empty());
    EXPECT_FALSE(state.isInRange || state.isILSAvailable);
}

TEST_F(Navigation, ThePlayerChoosesTheRunwayUnlessTheTargetIsOne) {
    manager.SetWaypoint(RW_Main::GetAirport("EGLL"));
    EXPECT_EQ(manager.CurrentILS(), &west);
    EXPECT_TRUE(manager.NextILS());
    EXPECT_EQ(manager.CurrentILS(), &east);
    EXPECT_FALSE(manager.NextILS());
    EXPECT_EQ(manager.ILSIndex(), 0);

    manager.SetTarget(Threshold("RW27L"));
    manager.NextILS();
    EXPECT_EQ(manager.CurrentILS(), &east);
    auto paris = RW_Main::GetAirport("LFPG");
    manager.SetWaypoint(paris);
    EXPECT_NEAR(manager.NavigationState.Distance, *paris - *ground.CurrentCoord, 1);
    EXPECT_FALSE(manager.CurrentILS() || manager.NextILS());
    manager.SetWaypoint(std::make_shared<RW_Waypoint>("1", "BIG", "V", RW_Coordinate(0, 52)));
    EXPECT_NEAR(manager.NavigationState.Heading, 0, 0.01f);
    EXPECT_TRUE(manager.NavigationState.Description.ends_with("\nBIG"));
    Master::ReleaseInGameResources();
    EXPECT_FALSE(RW_NavigationManager::instance);
}

TEST_F(Navigation, WhereThereIsNoRunwayTheHeightIsThatOfTheWay) {
    At(10'000);
    auto& state = manager.NavigationState;
    auto next = std::make_shared<RW_FlightPoint>(1.f, 52.f);
    next->Ident = "NEXT";
    next->Altitude = flight.node->Position().y + 2500;
    manager.SetTarget(next);
    Frames(1);
    EXPECT_NEAR(state.targetAltitude, 3000, 1);        // above the ground, as the airplane's own 500
    flight.path = flight.node->Position().y - 200;
    Frames(1);
    EXPECT_NEAR(state.targetAltitude, 300, 1);
    manager.customAltitudeTarget = true;
    state.targetAltitude = 1234;
    Frames(1);
    EXPECT_EQ(state.targetAltitude, 1234);
}

TEST_F(Navigation, PointsAndThingsStayAtTheirRunway) {
    EXPECT_FALSE(RW_ReferencePoint::CreateLinkedToILS("EGLL", 1, false, Vec3(0), Vec3(0), "x"));
    auto point = RW_ReferencePoint::CreateLinkedToILS("EGLL", true, "x");
    ASSERT_TRUE(point);
    EXPECT_EQ(point->name, "ReferencePointTo_ILS_EGLL_0_27L_x");
    EXPECT_EQ(point->Parent(), ground.Airs.Get());
    airport.SetPosition({0, 0, 500});                  // the world moves
    Frames(40);
    EXPECT_LT(glm::distance(point->Position(), Vec3(3600, 30, 500)), 0.1f);
    EXPECT_EQ(RW_ReferencePoint::CreateLinkedToWorldPoint(-3.9f, 7.9f, 100.5f, 0, "y")->name, "ReferencePointTo_Coord_7_-3_100_y");

    auto& things = RW_AdditionalLevelObject::OfLevel();
    things = {
        {.ident = "EGLL", .reverse = true, .localPosition = {0, 0, 10}, .resourcePath = "Bus", .isPermanentElement = true, .id = "bus"},
        {.ident = "EGLL", .resourcePath = "Bus", .noAntiZFighting = true}, {.ident = "EGLL", .resourcePath = "Bus", .runway = 7},
        {.ident = "LFPG", .resourcePath = "Bus"}};
    LoadTemplate("Bus", R"({"name": "Bus"})");
    for (int again = 0; again < 2; ++again) RW_Main::LoadAdditionalObjecs("EGLL", airport);
    auto bus = ground.Airs->Find("bus/bus");
    ASSERT_TRUE(bus);
    EXPECT_LT(glm::distance(bus->Position(), Vec3(3590, 20, 500)), 0.1f);
    EXPECT_EQ(std::ranges::count(ground.Airs->Children(), "bus", &Node::name), 1);
    things.clear();
}

TEST_F(Navigation, LongLegsOfAPlanAreDivided) {
    RW_FlightPlan plan;
    EXPECT_TRUE(plan.LoadData("EGLL;LFPG;KJFK;"));
    EXPECT_EQ(plan.Targets().size(), 3u);
    EXPECT_GT(plan.Points().size(), 15u);
    for (size_t i = 1; i < plan.Points().size(); ++i) EXPECT_LT(*plan.Points()[i] - *plan.Points()[i - 1], 700'000) << i;
    EXPECT_NEAR(plan.TotalDistance, 6.18e6f, 5e4f);
    EXPECT_TRUE(plan.GetOriginMetar().starts_with("EGLL "));
    EXPECT_EQ(plan.GetDestinationWeather(), RW_Main::GetAirport("KJFK")->CurrentWeather());

    EXPECT_TRUE(plan.RemoveAirport("KJFK"));
    EXPECT_FALSE(plan.RemoveAirport("KJFK"));
    plan.SaveData();
    RW_FlightPlan again;
    EXPECT_TRUE(again.LoadData());
    EXPECT_EQ(again.SerializeData(), "EGLL;LFPG;");
    EXPECT_EQ(again.Points().size(), plan.Points().size());
    EXPECT_FALSE(again.LoadData("EGLL;XXXX;LFPG;"));
    EXPECT_TRUE(Logged("XXXX"));
    EXPECT_EQ(again.Targets().size(), 1u);
    again.AddTarget(std::make_shared<RW_Waypoint>("", "POLE", "D", RW_Coordinate(0, -89)));              // nothing is known on the way
    EXPECT_LT(again.Points().size(), 100u);
}
