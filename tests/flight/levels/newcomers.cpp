#include "flight/controls/input_manager.h"
#include "flight/steps/text_message_entity.h"
#include "whole_flight.h"

namespace game {

// The first five airplanes of a career, flown by who has never flown. On the runway he waits until somebody tells him what to do; in the air he
// follows the blue path with unsteady hands, and lands with the arrow keys, a phone that he tilts, or a controller.
struct Newcomers : WholeFlight, testing::WithParamInterface<std::pair<const char*, Manner::Hands>> {
    void TakeOffAsTold(const std::string& airplane) {
        dreams = 1e6f;
        meanwhile = [this](float) {
            if (level()->ActiveAircraft->Flies()) {
                Input::Events::NewFrame();
                Input::Events::Key("DownArrow", false);
                dreams = 0;
            }
            const auto& message = Manager::instance->GUIMessage->CurrentMessage();
            if (!message || dreams == 0) return;
            if (message->key == "com_support_runway_thrust") InputManager::ActiveInputManager->SetPotenza(1);
            if (message->key == "com_support_runway_rotate_keys") Input::Events::Key("DownArrow", true);
        };
        Fly("SBSP SBGL " + airplane + " takeoff clear", 12, Others::StayAway);
    }
};
TEST_P(Newcomers, TakeOffAndLand) {
    const auto [airplane, hands] = GetParam();
    manner = Manner::Beginner(Manner::Keys);
    TakeOffAsTold(airplane);
    manner = Manner::Beginner(hands);
    meanwhile = [](float) {};
    dreams = 0;
    Fly(std::string("SBGL SBSP ") + airplane + " landing clear", 12, Others::StayAway);
}
INSTANTIATE_TEST_SUITE_P(Each, Newcomers, testing::Values(std::pair("S340", Manner::Keys), std::pair("AT42", Manner::Phone), std::pair("E140", Manner::Stick),
                                                          std::pair("CRJ9", Manner::Keys), std::pair("AT72", Manner::Phone)));

}  // namespace game
