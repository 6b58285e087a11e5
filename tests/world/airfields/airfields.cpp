#include "../database.h"
#include "world/airfields/taxi_network.h"
#include "world/terrain/ground_set.h"

using namespace game;

struct AirfieldPlans : Database {
    static AirfieldPlan Plan(const std::string& ident) {
        auto airport = Airfields::Find(ident);
        const double middle = airport->latitude, around = airport->longitude, wide = 111320 * std::cos(Radians(float(middle)));
        return {*airport, [=](double latitude, double longitude) {
                    return Vec2(float((longitude - around) * wide), float((latitude - middle) * 111132));
                }};
    }
    using Way = TaxiNetwork::Way;
    // All places on the way from one point to another; empty when there is none.
    static std::vector<std::string> Route(const Way& way, const std::string& from, const std::string& to) {
        std::map<std::string, std::vector<std::string>> next;
        for (auto& s : way.TaxiSegments) next[s.PointFrom].push_back(s.PointTo), next[s.PointTo].push_back(s.PointFrom);
        std::vector<std::string> route;
        auto search = [&](auto&& self, const std::string& at, const std::string& before) -> bool {
            route.push_back(at);
            if (at == to) return true;
            for (auto& n : next[at]) if (n != before && self(self, n, at)) return true;
            route.pop_back();
            return false;
        };
        return search(search, from, "") ? route : std::vector<std::string>();
    }
};

TEST_F(AirfieldPlans, FromEveryGateToEveryRunwayAndBack) {
    for (auto& airport : RW_Main::ManagedAirports) {
        const AirfieldPlan plan = Plan(airport->Ident);
        const TaxiNetwork network(plan, 0);
        ASSERT_GE(network.TaxiGates.size(), 7u) << airport->Ident;
        ASSERT_EQ(network.Taxiways.size(), plan.runways.size() * 4) << airport->Ident;
        for (auto& way : network.Taxiways) {
            EXPECT_EQ(way.TaxiSegments.size() + 1, way.TaxiPoints.size() + network.TaxiGates.size() - 2)
                << airport->Ident << " " << way.ID << " is no tree";
            auto end = std::ranges::find_if(
                way.TaxiPoints, [&](auto& p) { return p.PointType == (way.IsLanding ? TaxiNetwork::Landing : TaxiNetwork::Takeoff); });
            ASSERT_NE(end, way.TaxiPoints.end()) << airport->Ident << " " << way.ID;
            for (auto& gate : network.TaxiGates)
                if (gate.PointType == TaxiNetwork::Gate || gate.PointType == TaxiNetwork::GateHD)
                    ASSERT_FALSE(Route(way, gate.ID, end->ID).empty()) << airport->Ident << " " << way.ID << gate.ID;
        }
    }
}

TEST_F(AirfieldPlans, BendsLeadFromOneWayIntoTheOther) {
    const AirfieldPlan plan = Plan("OMDB");
    int sharp = 0;
    for (size_t i = 0; i < plan.points.size(); ++i)
        for (auto& bend : plan.Bends(int(i))) {
            EXPECT_LT(glm::distance(bend.At(0), bend.from), 0.1f);
            EXPECT_LT(glm::distance(bend.At(1), bend.to), 0.1f);
            sharp += std::abs(bend.turn) > Radians(135);
        }
    EXPECT_GT(sharp, 0) << "whoever lands turns back to the terminal";
}

TEST_F(AirfieldPlans, NoStandNorHoldLiesOnARunway) {
    for (auto& airport : RW_Main::ManagedAirports) {
        const AirfieldPlan plan = Plan(airport->Ident);
        for (Vec2 stand : plan.stands) EXPECT_FALSE(plan.OnRunway(stand, 150)) << airport->Ident;
        EXPECT_GE(plan.holds.size(), plan.runways.size() * 2) << airport->Ident;
        for (auto& hold : plan.holds) EXPECT_FALSE(plan.OnRunway(hold.at, 20)) << airport->Ident;
    }
}

TEST_F(AirfieldPlans, WhoeverCrossesATaxiwayIsInNobodysWayBeforeAndAfter) {
    int crossings = 0;
    for (auto& airport : RW_Main::ManagedAirports) {
        const AirfieldPlan plan = Plan(airport->Ident);
        for (auto& crossing : plan.crossings) {
            ++crossings;
            EXPECT_LT(FarFrom(crossing.at, crossing.from, crossing.to), 1) << airport->Ident;
            for (Vec2 place : {crossing.from, crossing.to}) {
                EXPECT_FALSE(plan.OnRunway(place, 80)) << airport->Ident;
                for (auto& edge : plan.edges)
                    EXPECT_GT(FarFrom(place, plan.points[size_t(edge.a)], plan.points[size_t(edge.b)]), 50) << airport->Ident;
            }
        }
    }
    EXPECT_GT(crossings, 35);                          // most hubs have two
}

// Wings of the widest airplane are 40 m long.
TEST_F(AirfieldPlans, NobodyDrivesThroughABuilding) {
    for (auto& airport : Airfields::All()) {
        const AirfieldPlan plan = Plan(airport.ident);
        for (auto& edge : plan.edges) {
            const Vec2 a = plan.points[size_t(edge.a)], b = plan.points[size_t(edge.b)];
            EXPECT_GT(plan.Room(a, b), edge.kind == AirfieldPlan::StandKind ? 24 : 42)
                << airport.ident << " " << a.x << " " << a.y << " " << b.x << " " << b.y << " kind " << edge.kind;
        }
        for (size_t i = 0; i < plan.points.size(); ++i)
            for (auto& bend : plan.Bends(int(i))) EXPECT_GT(plan.Room(bend.At(0.5f), bend.At(0.5f)), 42) << airport.ident;
        for (auto& crossing : plan.crossings) EXPECT_GT(plan.Room(crossing.from, crossing.to), 42) << airport.ident;
        for (auto& runway : plan.runways)
            EXPECT_GT(plan.Room(runway.a - runway.u * 300.0f, runway.b + runway.u * 300.0f), 150) << airport.ident;
        EXPECT_GE(plan.windsocks.size(), plan.runways.size()) << airport.ident;
    }
}
// Who comes down beside the middle and too low, and who has just taken off. What lies farther out is tried by WaysThroughTheAir.
TEST_F(AirfieldPlans, NobodyFliesIntoABuilding) {
    for (auto& airport : Airfields::All()) {
        const AirfieldPlan plan = Plan(airport.ident);
        for (auto& runway : plan.runways)
            for (auto [end, out] : {std::pair(runway.a, -runway.u), {runway.b, runway.u}})
                for (float far = 0; far < 5000; far += 100)
                    for (auto& building : plan.buildings) {
                        if (building.high + 10 < far * 0.035f) continue;
                        EXPECT_GT(building.FarFrom(end + out * far, end + out * (far + 100)), 100 + 0.05f * far)
                            << airport.ident << " " << far << " m from " << runway.ways[0].ident << " or " << runway.ways[1].ident;
                    }
    }
}
TEST_F(AirfieldPlans, RunwaysAreAsLongAsTheyLie) {
    for (auto& airport : Airfields::All()) {
        const AirfieldPlan plan = Plan(airport.ident);
        for (size_t i = 0; i < plan.runways.size(); ++i)
            EXPECT_NEAR(plan.runways[i].length, airport.runways[size_t(plan.order[i])].length, 30)
                << airport.ident << " " << plan.runways[i].ways[0].ident;
    }
}

// The same airport is laid out on several grids: for the land, for each mode of the world.
TEST_F(AirfieldPlans, TheTerminalStandsOnTheSameSideOnEveryGrid) {
    for (auto& airport : Airfields::All()) {
        const AirfieldPlan plan = Plan(airport.ident);
        const double wide = 111260 * std::cos(Radians(float(airport.latitude + 0.01)));
        const AirfieldPlan other(airport, [&](double latitude, double longitude) {
            const Vec2 p(float((longitude - airport.longitude) * wide), float((latitude - airport.latitude) * 111190));
            return Vec2(p.x + p.y * 0.03f, p.y - p.x * 0.03f);
        });
        EXPECT_LT(glm::distance(plan.front, other.front), 250) << airport.ident;
        EXPECT_EQ(plan.stands.size(), other.stands.size()) << airport.ident;
    }
}

// Freight, workshops, tanks: large airports are no meadow with a terminal in it.
TEST_F(AirfieldPlans, WhatStandsBetweenTheRunwaysHasRoomAndARoad) {
    using B = AirfieldPlan::Building;
    for (const char* ident : {"RJTT", "VHHH", "EGLL", "KLAX", "KORD", "SBBR"}) {
        const AirfieldPlan plan = Plan(ident);
        auto place = [&](Vec2 p) { return Vec2(glm::dot(p - plan.front, plan.along), glm::dot(p - plan.front, plan.out)); };
        int works = 0;
        for (const B& b : plan.buildings) {
            const Vec2 at = place(b.at);
            const bool atTerminal = std::abs(at.x) < plan.reach && at.y > -plan.depth && at.y < AirfieldPlan::Lane;
            if (atTerminal || b.kind == B::Road) continue;
            ++works;
            for (const B& other : plan.buildings) {
                const Vec2 apart = glm::abs(place(other.at) - at) - Vec2(b.wide + other.wide, b.deep + other.deep) / 2.0f;
                if (&other != &b) EXPECT_GT(std::max(apart.x, apart.y), 1) << ident << " " << at.x << " " << at.y;
            }
            EXPECT_TRUE(std::ranges::any_of(plan.yards, [&](auto& yard) {
                const Vec2 off = glm::abs(place(yard.at) - at);
                return yard.deep < 10 && off.x < yard.wide / 2 && off.y < 130;
            })) << ident << " " << at.x << " " << at.y << " has no road";
        }
        EXPECT_GE(works, 6) << ident;
    }
}

TEST_F(AirfieldPlans, EachPartOfTheWorldBuildsItsOwnWay) {
    std::set<std::string> names;
    for (const char* ident : {"OMDB", "EGLL", "ENGM", "SBGL", "RJTT", "KDEN", "KORD", "VTBS", "VDSR"})
        names.insert(AirfieldStyle::Of(ident).name);
    EXPECT_EQ(names.size(), 9u);
    EXPECT_EQ(Airfields::Find("SBSP")->city, "São Paulo") << "stands on its terminal";
    EXPECT_EQ(AirfieldStyle::Of("XXXX").name, AirfieldStyle::All().front().name);

    // Towns as well: what is painted red there takes the colour of the country's tiles.
    EXPECT_EQ(AirfieldStyle::Near(52.5f, -1.5f).name, "London");
    EXPECT_EQ(AirfieldStyle::Near(-23.5f, -46.6f + 360).name, "Brazil") << "beyond the date line";
    auto near = [](Color a, Color b) { return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < 0.03f; };
    const Color red("#A65A41"), slate("#5F6C78"), grey("#7C7672");
    EXPECT_TRUE(near(GroundSet::Roof(red, slate), slate));
    EXPECT_TRUE(near(GroundSet::Roof(grey, slate), grey));
}
