#include "../levels/whole_flight.h"
#include "aircraft/state_manager.h"
#include "flight/missions/level_mission.h"
#include "flight/steps/text_message_entity.h"

namespace game {

// Every mission is flown to its end by a pilot who does what the words and the pointing hand tell him.
//     MISSION="M004 AT42" build/dev/tests --gtest_also_run_disabled_tests --gtest_filter='*Mission*AsTold*'
struct MissionFlights : WholeFlight {
    std::string said;
    MissionFlights() {
        meanwhile = [this](float seconds) {
            const auto level = dynamic_cast<Level_Mission*>(Level::ActiveLevel.Get());
            const auto& words = Manager::instance->GUIMessage->CurrentMessage();
            const auto& step = level->script.CurrentStep;
            if (std::getenv("COMFORT")) std::printf("%5.1f comfort %.2f up %.1f bank %.0f\n", seconds, StateManager::ActiveStateManager->Comfort, StateManager::ActiveStateManager->AccelerationSelf.y, WrapAngle(StateManager::ActiveStateManager->AircraftEulerAngles.z));
            const std::string now = Format("{0} {1} {2}", words ? words->key : "", step ? NameOf(typeid(*step)) : "-", step ? step->tutorialControlName : "");
            if (now == said || !std::getenv("MISSION")) return;
            said = now;
            const Aircraft& plane = *level->ActiveAircraft;
            std::printf("%5.1f s  %-60s | %4.0f m %4.0f kn  %s\n", seconds, now.c_str(), plane.Altitude, plane.Velocita / Knot, words ? words->text.c_str() : "");
            std::fflush(stdout);
        };
    }
};
TEST_F(MissionFlights, DISABLED_AsTold) {
    const char* mission = std::getenv("MISSION");
    ASSERT_TRUE(mission) << "MISSION says which: M004 AT42";
    Fly(mission);
    std::printf("%s\n", Level::ActiveLevel->EndMessage.c_str());
}

}  // namespace game
