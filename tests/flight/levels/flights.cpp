#include "../../engine/draw/picture.h"
#include "../ground/watch.h"
#include "../live_flight.h"
#include "aircraft/collisione.h"
#include "aircraft/systems/wheel.h"
#include "flight/ground/airport_arm_ik.h"
#include "flight/ground/taxiway_manager.h"
#include "flight/guidance/curved_roll.h"
#include "flight/levels/gui_message.h"
#include "flight/levels/manager.h"
#include "flight/steps/text_message_entity.h"
#include "flight/traffic/rw_flight_manager_in_game.h"
#include "player.h"
#include "world/navigation/rw_ils.h"

#include <set>
#include <sstream>

namespace game {

struct WholeFlights : LiveFlight {
    // True when it is won.
    enum class Others { Fly, StayAway };               // each day's traffic is another one
    bool Fly(const std::string& words, float minutes = 12, Others others = Others::Fly) {
        const char* pictures = std::getenv("FLIGHT_PICTURES");
        std::optional<Unseen> window;
        if (pictures) window.emplace(1280, 720);
        Start(words);
        if (auto traffic = RW_FlightManagerInGame::instance; traffic && others == Others::StayAway) {
            traffic->RemoveOtherAirplaneInArea(Vec3(0), 1e7f);
            traffic->node->Remove(*traffic);
        }
        Player player(dynamic_cast<Level_Live&>(*level()));
        const bool tells = std::getenv("FLIGHT_REPORT");
        std::string hit;
        Collisione::CollisionEvent.Add(level(), [&](Collider& other) { for (Node* part = other.node; part; part = part->Parent()) hit += " < " + part->name; });
        level()->ActiveAircraft->wheelBroke.Add(level(), [&](Wheel& wheel) {
            auto ground = Physics::Raycast(wheel.node->Position() + Vec3(0, 1, 0), {0, -1, 0}, 9, 1u << 15 | 1u << 25);
            hit += Format(" | {0} broke on {1} at {2:0.0} m/s", wheel.node->name, ground ? ground->collider->node->name : "nothing", level()->ActiveAircraft->Velocita);
        });
        GroundWatch watch;
        const int most = int(minutes * 60 * 30);
        for (int i = 0; i < most && !player.Done(); ++i) {
            player.Fly();
            Frames(1, 1 / 30.f);
            if (i % 15 == 0) watch.Look(0.5f);
            if (pictures) {                            // one every 5 seconds
                Renderer::unseen = (i + 1) % 150;
                if (i % 150 == 0) Files::Write(Format("{0}/{1:0000}.png", pictures, i / 30), Renderer::Get()->Picture()->EncodePng());
            }
            if (tells && i % 150 == 0) std::printf("%s\n", player.Report().c_str()), std::fflush(stdout);
        }
        if (tells) std::printf("%s\n", watch.Report().c_str());
        EXPECT_GT(watch.nearest, 0) << words << ": " << watch.who << " touch";
        if (Master::GameState == eGameState::WIN) return true;
        ADD_FAILURE() << words << ": " << player.Report() << hit;
        return false;
    }
};

TEST_F(WholeFlights, FromTheGateIntoTheAir) { Fly("EGLL LFPG A380 departure clear", 12, Others::StayAway); }
TEST_F(WholeFlights, FromTheAirToTheGate) {
    ASSERT_TRUE(Fly("EGLL LFPG A320 arrival clear", 12, Others::StayAway));
    auto bridges = Node::FindAll<AirportArmIk>();      // a replay shows how the bridge came
    auto far = [](Vec3 cab) { return glm::distance(cab, level()->ActiveAircraft->node->Position()); };
    const auto& bridge = **std::ranges::min_element(bridges, {}, [&](auto& one) { return far(one->DoorPosition()); });
    const Vec3 atDoor = bridge.DoorPosition();
    level()->InitReplay(0.f);
    EXPECT_GT(glm::distance(bridge.DoorPosition(), atDoor), 3);
    level()->InitReplay(1.f);
    EXPECT_LT(glm::distance(bridge.DoorPosition(), atDoor), 0.5f);
}
TEST_F(WholeFlights, WithoutAWayToTheGatesTheyEndOnTheRunway) {
    Start("EGLL LFPG A320 arrival clear");
    TaxiwayManager::instance->Taxiways.clear();
    Player player(dynamic_cast<Level_Live&>(*level()));
    bool heard = false;
    for (int i = 0; i < 10 * 60 * 30 && !player.Done(); ++i) {
        player.Fly();
        Frames(1, 1 / 30.f);
        auto& message = Manager::instance->GUIMessage->CurrentMessage();
        heard |= message && message->key == "com_no_way_to_gate";
    }
    EXPECT_TRUE(heard);
    EXPECT_EQ(Master::GameState, eGameState::WIN) << player.Report();
}

// Where a way leaves the pavement, wheels break. AIRPORT says where else; tools/fly-everywhere asks for all hubs.
TEST_F(WholeFlights, WaysArePaved) {
    std::istringstream all(std::getenv("AIRPORT") ? std::getenv("AIRPORT") : "FAOR");        // has the sharpest corners
    for (std::string icao; all >> icao;) {
        Start((icao == "EGLL" ? "LFPG " : "EGLL ") + icao + " A320 landing clear");
        auto paved = [&](Vec3 at) {
            auto ground = Physics::Raycast(at + Vec3(0, 5, 0), {0, -1, 0}, 50, 1u << 15 | 1u << 25);
            return ground && ground->collider->node->name != "grass";
        };
        std::set<std::string> bare;
        auto& ways = *TaxiwayManager::instance;
        for (auto& taxiway : ways.Taxiways)
            for (auto& gate : ways.TaxiGates) {
                if (gate->PointType != TaxiwayPoint::TaxiwayPointType::GATEHD) continue;
                const std::string runway = taxiway->ID.substr(taxiway->ID.rfind(' ') + 1);
                // He comes out of his gate, or has braked, 1,600 m behind the threshold or half way down a short runway.
                Vec3 start = gate->Position, forward{0};
                if (taxiway->IsLanding)
                    for (auto& ils : RW_ILS::OfAirport(icao))
                        if (ils->runwayIdent == runway) forward = ils->node->Forward(), start = ils->node->Position() + forward * std::min(1600.f, ils->Length() / 2);
                const auto path = taxiway->IsLanding ? ways.GetLandingPath(runway, start, gate->Position, forward) : ways.GetTakeoffPath(runway, start);
                if (path.size() < 3) { bare.insert("no way: " + taxiway->ID + " " + gate->ID); continue; }
                RoundedWay way;                        // as the band on the ground leads him; his wheels are beside it
                way.Set(path, 40);
                for (float run = taxiway->IsLanding ? 0 : glm::distance(path[0], path[1]); run < way.Length() - 20; run += 8) {
                    Vec3 ahead;
                    const Vec3 at = way.At(run, ahead), side = 5.f * glm::normalize(Vec3(ahead.z, 0, -ahead.x));
                    for (Vec3 wheel : {at - side, at + side, at + glm::normalize(ahead) * 26.f})     // a large one's nose swings out 
                        if (!paved(wheel)) bare.insert(Format("{0} {1:0} {2:0}", taxiway->ID, std::round(at.x / 50) * 50, std::round(at.z / 50) * 50));
                }
            }
        std::string report;
        for (auto& place : bare) report += place + ", ";
        EXPECT_TRUE(bare.empty()) << icao << " is bare at " << report.substr(0, 600);
    }
}

// tools/fly-everywhere sends him to all places, in all weathers. FLIGHT_REPORT=1 tells what he does, FLIGHT_PICTURES=FOLDER shows it.
TEST_F(WholeFlights, DISABLED_AsTold) {
    const char* words = std::getenv("FLIGHT");
    ASSERT_TRUE(words) << "FLIGHT says which: \"EGLL LFPG A320 landing storm\"";
    Fly(words, 40);
}

}  // namespace game
