#include "live_flight.h"

#include "flight/challenges/level_challenge_cargo.h"
#include "flight/controls/input_manager.h"
#include "flight/guidance/hud_pins.h"
#include "flight/scoring/score_manager.h"
#include "world/navigation/compass.h"
#include "world/rw_main.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

struct CargoFlight : LiveFlight {};

// The pilot turns the autopilot's heading knob to where the next column stands. The last load still falls when the time is up.
TEST_F(CargoFlight, DropsAllLoads) {
    Aircraft& a = Start("EGLL LFPG A320 cargo");
    auto& flight = dynamic_cast<Level_ChallengeCargo&>(*level());
    auto& hands = *InputManager::ActiveInputManager;
    EXPECT_EQ(flight.Cargo().MaxCargo, 3);
    hands.setAutoPilot_ALT_On(true), hands.setAutoPilot_ALT_Value(900);
    hands.setAutoPilot_HDG_On(true), hands.setAutoPilot_SPD_On(true), hands.setAutoPilot_SPD_Value(120);
    bool isEmpty = false;
    const float first = a.node->LocalEuler().y;
    for (int i = 0; i < 400 * 50 && Master::GameState != eGameState::WIN && Master::GameState != eGameState::GAMEOVER; ++i) {
        const RW_FlightPoint& next = RW_Main::Flight->FlightPath[size_t(RW_Main::Flight->NextFlightPointIndex)];
        const Vec3 way = RW_WorldManager::instance->WorldPositionFromCoords(next) - a.node->Position();
        // it begins on its way to the first one
        if (i == 0) { EXPECT_LT(std::abs(WrapAngle(Degrees(std::atan2(way.x, way.z)) - first)), 1); }
        if (i == 100) {
            EXPECT_NEAR(Node::FindFirst<HudPinDropPoint>()->Distance, std::hypot(way.x, way.z), 100) << "its sign leads there";
        }
        if (flight.Cargo().DroppedCargo == 3 && !std::exchange(isEmpty, true)) flight.ChallengeTimeLimit -= float(flight.Cargo().TimeLeft);
        if (i % 25 == 0) hands.setAutoPilot_HDG_Value(OnCompass(Degrees(std::atan2(way.x, way.z))));
        Frames(1);
    }
    EXPECT_EQ(flight.EndMessage, "");
    EXPECT_EQ(flight.Cargo().DroppedCargo, 3);
    EXPECT_EQ(Master::GameState, eGameState::WIN);
    const float damage = flight.GetChallengeResult();
    EXPECT_LT(damage, 0.1f);
    const ScoreManager& judge = ScoreManager::Instance();
    const float paid = judge.ScoreFactors().CalculateScore(*judge.PlayerScore, flight, {ActivityScoreType::PassengerComfort});
    EXPECT_NEAR(paid, 1 - damage, 0.001) << "what the display shows as whole is paid for";
}

}  // namespace game
