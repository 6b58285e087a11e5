#include "flight/controls/input_manager.h"
#include "flight/overlay/text_message_entity.h"
#include "whole_flight.h"

namespace game {

// The first five airplanes of a career, flown by who has never flown. On the runway he waits until somebody tells him what to do; in the
// air he follows the blue path with unsteady hands. Each way to hold an airplane has its turn.
struct Newcomers : WholeFlight, testing::WithParamInterface<std::pair<const char*, Manner::Hands>> {
    std::optional<Pointer> pointer;                    // finger or mouse

    void PushThrust() {
        if (pointer) pointer->PullThrust(*level()->panels.ControlPanels[size_t(level()->panels.CurrentPanelIndex())], 1);
        else InputManager::ActiveInputManager->SetPotenza(1);
    }
    void PullNose(bool up) {
        if (pointer && !up) return pointer->LeaveStick();
        Input::Events::NewFrame();
        if (pointer) pointer->Steer({0, -0.9f}); else Input::Events::Key("DownArrow", up);
    }
    void TakeOffAsTold(const std::string& airplane) {
        dreams = 1e6f;
        meanwhile = [this](float) {
            if (dreams > 0 && level()->ActiveAircraft->Flies()) PullNose(false), dreams = 0;
            const auto& message = Manager::instance->GUIMessage->CurrentMessage();
            if (!message || dreams == 0) return;
            if (message->key == "com_support_runway_thrust" && InputManager::ActiveInputManager->Potenza() < 0.95f) PushThrust();
            if (message->key == "com_support_runway_rotate_keys") PullNose(true);
        };
        Fly("SBSP SBGL " + airplane + " takeoff clear", 12, Others::StayAway);
    }
};
TEST_P(Newcomers, TakeOff) {
    const auto [airplane, hands] = GetParam();
    manner = Manner::Beginner(hands);
    if (manner.Points()) pointer.emplace(hands == Manner::Mouse, [this] { Frames(1, 1 / 30.f); });
    else manner.hands = Manner::Keys;                  // who tilts or has a controller hears other words
    TakeOffAsTold(airplane);
}
TEST_P(Newcomers, Land) {
    const auto [airplane, hands] = GetParam();
    manner = Manner::Beginner(hands);
    Fly(std::string("SBGL SBSP ") + airplane + " landing clear", 12, Others::StayAway);
}
INSTANTIATE_TEST_SUITE_P(Each, Newcomers,
    testing::Values(std::pair("S340", Manner::Keys), std::pair("AT42", Manner::Phone), std::pair("E140", Manner::Stick),
        std::pair("CRJ9", Manner::Mouse), std::pair("AT72", Manner::Finger)));

// Every airplane in every way takes three minutes.
static std::vector<std::pair<const char*, Manner::Hands>> EveryWay() {
    std::vector<std::pair<const char*, Manner::Hands>> ways;
    for (auto* airplane : {"S340", "AT42", "E140", "CRJ9", "AT72"})
        for (auto hands : {Manner::Keys, Manner::Phone, Manner::Stick, Manner::Mouse, Manner::Finger}) ways.emplace_back(airplane, hands);
    return ways;
}
INSTANTIATE_TEST_SUITE_P(DISABLED_Every, Newcomers, testing::ValuesIn(EveryWay()));

}  // namespace game
