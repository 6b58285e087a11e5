#include "../../world/database.h"
#include "flight/ground/curved_roll.h"
#include "flight/guidance/way_down.h"
#include "world/airfields/airfield.h"
#include "world/flights/mission_helper.h"
#include "world/ground.h"
#include "world/navigation/rw_ils.h"
#include "world/scenery/downtowns.h"
#include "world/terrain/ground_manager.h"
#include "world/terrain/rw_world_manager.h"
#include "world/terrain/world_view.h"

#include <set>
#include <sstream>

using namespace game;

// The ways that lead a player out of an airport and into it, and all that he would crash into.
struct WaysThroughTheAir : Database {
    static constexpr float kRadius = NauticalMile, kWing = 40; // metres: of corners; to each side
    Ref<Node> world;
    std::shared_ptr<const LandView> land;
    std::vector<Clearing::Strip> clear;
    std::map<std::pair<int, int>, std::vector<GroundSet::House>> houses;

    void Visit(const std::string& icao) {
        for (auto& view : Node::FindAll<WorldView>()) view->node->Destroy();
        // Buildings of the airport before would still stand in the way.
        if (world) world->Destroy(), Frames(1);
        world = &Instantiate("World/Scene");
        auto& view = Node::Make("View").Add<WorldView>();
        view.airport = icao;
        view.offset = {0, 300, 0};
        Frames(3);
        for (auto& towers : Node::FindAll<Downtowns>()) {
            towers->Refresh();
            for (auto& shown : towers->node->GetAllBelow<MeshRenderer>())
                if (!shown->node->Get<MeshCollider>()) shown->node->Add<MeshCollider>().SetMesh(shown->mesh);
        }
        Frames(1);
        land = RW_WorldManager::instance->Manager()->GetLand().View();
        clear = Clearing::All();
        houses.clear();
    }
    const std::vector<GroundSet::House>& HousesOf(std::pair<int, int> square) {
        auto [at, isNew] = houses.try_emplace(square);
        if (!isNew) return at->second;
        auto free = [&](Vec2 p) {
            return std::ranges::none_of(clear, [&](auto& strip) { return FarFrom(p, strip.a, strip.b) < strip.wide / 2; });
        };
        for (auto& house : land->Houses(Vec2(float(square.first), float(square.second)) * 200.f, 200))
            if (free(house.at)) at->second.push_back(house);
        return at->second;
    }
    // What stands within `room` metres below that place, or beside it.
    std::string Touches(Vec3 p, Vec3 side, float room) {
        for (float aside : {0.f, -kWing, kWing}) {
            const Vec3 at = p + side * aside;
            if (auto hit = Physics::Raycast(at + Vec3(0, 500, 0), {0, -1, 0}, 500 + room, ~OnLayers(Layer::Land, Layer::Asphalt)))
                return hit->collider->node->name;
        }
        const float ground = land->Height({p.x, p.z});
        if (p.y - ground > 60) return "";
        for (int i = -1; i <= 1; ++i) for (int k = -1; k <= 1; ++k)
            for (auto& house : HousesOf({int(std::floor(p.x / 200)) + i, int(std::floor(p.z / 200)) + k}))
                if (glm::distance(house.at, {p.x, p.z}) < kWing + glm::length(house.half) &&
                    land->Height(house.at) + house.high > p.y - room)
                    return "House";
        return "";
    }
    // Nobody sits comfortably, and no airliner slows down, where it is steeper than this.
    static void CheckSlopes(const std::string& name, const std::vector<Vec3>& points, std::set<std::string>& faults) {
        constexpr float steepest = 0.085f;
        for (size_t i = 1; i < points.size(); ++i) {
            const Vec3 leg = points[i] - points[i - 1];
            const float slope = -leg.y / std::max(std::hypot(leg.x, leg.z), 1.f);
            if (slope > steepest)
                faults.insert(Format("{0}: {1:0} m down in {2:0} m, to its point {3} of {4}", name, -leg.y, std::hypot(leg.x, leg.z), int(i), int(points.size()) - 1));
        }
    }
    // Along the way, as the band leads.
    void Check(const std::string& name, std::vector<Vec3> points, float airport, std::set<std::string>& faults) {
        RoundedWay way;
        way.Set(std::move(points), kRadius, RoundedWay::WithRoom);
        std::string before;
        for (float run = 0; run < way.Length(); run += 25) {
            Vec3 ahead;
            const Vec3 at = way.At(run, ahead), side = glm::normalize(Vec3(ahead.z, 0, -ahead.x));
            const float high = at.y - airport;
            if (!land->Find({at.x, at.z})) continue;
            std::string what = high > 900 ? "" : Touches(at, side, glm::clamp(0.3f * high, 5.f, 60.f));
            if (what.empty() && high > 60 && at.y - land->Height({at.x, at.z}) < std::min(0.4f * high, 130.f)) what = "ground";
            if (!what.empty() && what != before)
                faults.insert(Format("{0}: {1} at {2:0} m, {3:0} m before its end", name, what, high, way.Length() - run));
            before = what;
        }
    }
};

// The ways that the game itself makes, where there are no procedures: of a short landing, of who has skipped the cruise, and of who goes
// around. AIRPORT says where else; tools/fly-everywhere asks for all.
TEST_F(WaysThroughTheAir, ComeDownAsAirlinersDo) {
    // By the sea; between mountains, towers; high up among higher ones.
    std::istringstream all(std::getenv("AIRPORT") ? std::getenv("AIRPORT") : "KBOS NZQN KSAN SEQM ZULS");
    for (std::string icao; all >> icao;) {
        if (RW_Main::GetAirport(icao)->IsManaged) continue;
        Visit(icao);
        // Among those that are free the wind decides.
        const auto ends = RW_ILS::OfAirport(icao);
        const float lowest = (*std::ranges::min_element(ends, {}, [](auto& end) { return end->Obstacle(); }))->Obstacle();
        std::set<std::string> faults;
        for (auto& end : ends) {
            if (end->Obstacle() > lowest + RW_ILS::LittleObstacle) continue;
            auto at = [&](float height, float before) { return Vec3(end->node->ToWorld() * Vec4(0, height, -before, 1)); };
            for (float from : {RW_ILS::Far, 30'000.f}) {
                const StraightIn way(*end, from);
                const std::vector<Vec3> points{at(way.height, way.from), at(way.height, way.descends), at(0, 0)};
                const std::string name = Format("{0} {1} from {2:0} km", icao, end->runwayIdent, way.from / 1000);
                CheckSlopes(name, points, faults);
                Check(name, points, end->node->Position().y, faults);
            }

            std::vector<Vec3> round{at(120, -1500)};
            const WayDown way(*end->node, round.front(), end->node->Forward(), 71, Ground::Known);
            for (Vec3 corner : way.points) round.push_back(end->node->ToWorld() * Vec4(corner, 1));
            round.push_back(at(0, 0));
            Check(icao + " " + end->runwayIdent + " round", round, end->node->Position().y, faults);
            if (way.isTooSteep) faults.insert(icao + " " + end->runwayIdent + " has no round that an airliner can fly");
        }
        std::string report;
        for (auto& fault : faults) report += fault + "\n";
        EXPECT_TRUE(faults.empty()) << report;
    }
}

// AIRPORT says where else; tools/fly-everywhere asks for all hubs.
TEST_F(WaysThroughTheAir, LeadPastAllThatIsSolid) {
    std::istringstream all(std::getenv("AIRPORT") ? std::getenv("AIRPORT") : "SBSP KJFK");                 // in the middle of their cities
    for (std::string icao; all >> icao;) {
        Visit(icao);
        auto airport = RW_Main::GetAirport(icao);
        auto& world = *RW_WorldManager::instance;
        auto place = [&](const RW_FlightPoint& p) { return world.WorldPositionFromCoords(p, p.Altitude); };
        std::set<std::string> faults;
        for (const char* other : {"EGLL", "KJFK", "YSSY", "WSSS", "FAOR"}) {
            if (other == icao) continue;
            for (bool lands : {true, false}) {
                auto& runways = lands ? airport->AirportDetail->ActiveLandingRunwayList : airport->AirportDetail->ActiveTakeoffRunwayList;
                for (int i = 0; i < int(runways.size()); ++i) {
                    auto there = RW_Main::GetAirport(other);
                    auto flight = MissionHelper::CreateFlight(
                        "A320", lands ? there : airport, lands ? airport : there, RW_Main::TimeUtc, lands, true);
                    (lands ? flight->landingRunwayIndex : flight->takeoffRunwayIndex) = i;
                    flight->CalculateFlightPath(false);
                    Ref<RW_ILS> ils;
                    for (auto& end : RW_ILS::OfAirport(icao)) if (end->runwayIdent == runways[size_t(i)]) ils = end;
                    ASSERT_TRUE(ils) << icao << ' ' << runways[size_t(i)];
                    std::vector<Vec3> points;
                    if (!lands) {
                        const Vec3 off = ils->node->Position() + ils->node->Forward() * (0.6f * ils->Length()) + Vec3(0, 12, 0);
                        points = {off, off + ils->node->Forward() * 2000.f + Vec3(0, 200, 0)};
                    }
                    for (auto& point : flight->FlightPath)
                        if (const Vec3 at = place(point); glm::length(Vec2(at.x, at.z)) < 40000) points.push_back(at);
                    if (lands) points.back().y = ils->node->Position().y;
                    else points.erase(points.begin() + 2);
                    const std::string name = Format("{0} {1} {2} {3}", icao, lands ? "from" : "to", other, runways[size_t(i)]);
                    if (lands) CheckSlopes(name, points, faults);
                    Check(name, points, ils->node->Position().y, faults);
                }
            }
        }
        // Who can't land goes round to another runway, or to the same one.
        auto& ends = airport->AirportDetail->ActiveLandingRunwayList;
        for (auto& from : RW_ILS::OfAirport(icao)) for (auto& to : RW_ILS::OfAirport(icao)) {
                if (std::ranges::find(ends, from->runwayIdent) == ends.end() || std::ranges::find(ends, to->runwayIdent) == ends.end())
                    continue;
                auto at = [](const RW_ILS& ils, Vec3 p) { return Vec3(ils.node->ToWorld() * Vec4(p, 1)); };
                Check(Format("{0} round from {1} to {2}", icao, from->runwayIdent, to->runwayIdent),
                    {at(*from, {0, 60, 0}), at(*from, {0, 500, 3000}), at(*from, {-4000, 500, 3000}), at(*to, {-4000, 500, -4000}),
                        at(*to, {0, 500, -4000}), at(*to, {})},
                    to->node->Position().y, faults);
        }
        std::string report;
        for (auto& fault : faults) report += fault + "\n";
        EXPECT_TRUE(faults.empty()) << report.substr(0, 3000);
    }
}
