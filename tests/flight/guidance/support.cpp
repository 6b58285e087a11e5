#include "../live_flight.h"

#include "flight/controls/input_manager.h"
#include "flight/levels/gui_message.h"
#include "flight/levels/manager.h"
#include "flight/steps/text_message_entity.h"

namespace game {

struct CoPilot : LiveFlight {
    bool Says(const char* key, int seconds) {
        for (int i = 0; i < seconds * 30; ++i) {
            if (auto& message = Manager::instance->GUIMessage->CurrentMessage(); message && message->key == key) return true;
            Frames(1, 1 / 30.f);
        }
        return false;
    }
};

TEST_F(CoPilot, HelpsWhoHasNeverTakenOff) {
    Start("SBSP SBGL S340 takeoff clear");
    EXPECT_TRUE(Says("com_support_runway_thrust", 20));
    EXPECT_FALSE(Says("com_support_runway_rotate", 3)) << "one thing after the other";
    InputManager::ActiveInputManager->SetPotenza(1);
    EXPECT_TRUE(Says("com_support_runway_rotate", 60));
}

TEST_F(CoPilot, TellsOnceHowOneFindsTheRunway) {
    Start("SBGL SBSP S340 landing clear");
    EXPECT_TRUE(Says("com_support_la_path_keys", 20));
    Start("SBGL SBSP S340 landing clear");
    EXPECT_FALSE(Says("com_support_la_path_keys", 15));
}

TEST_F(CoPilot, TellsWhoForgetsToDescend) {
    Start("SBGL SBSP S340 landing clear");
    EXPECT_TRUE(Says("msg_mss_00_landing_sol_tooalt", 40));
}

}  // namespace game
