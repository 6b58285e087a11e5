#include "cockpit/keyboard_controls.h"

#include "flight/controls/input_manager.h"
#include "flight/levels/level.h"

namespace game {

COMPONENT(KeyboardControls)

void KeyboardControls::OnUpdate() {
    auto input = InputManager::ActiveInputManager;
    auto plane = Level::ActiveLevel ? Level::ActiveLevel->ActiveAircraft : Ref<Aircraft>();
    if (!input || !plane || Master::GameState != eGameState::PLAYING || Master::Paused() || Master::Replay) return;
    auto axis = [](const char* less, const char* more) { return float(Input::Key(more)) - float(Input::Key(less)); };
    if (const float thrust = axis("A", "Q"); thrust != 0) {
        input->SetPotenza(input->Potenza() + thrust * 0.5f * Time::dt);
        if (thrust < 0 && input->Potenza() == 0) input->SetInversori(input->Inversori() + 0.3f * Time::dt);
    }
    if (!Input::Key("A") && input->Inversori() > 0) input->SetInversori(input->Inversori() - 0.3f * Time::dt);
    input->SetAirbrake(MoveTowards(input->Airbrake(), Input::Key("B"), 3 * Time::dt));
    input->setRudder(MoveTowards(plane->RudderValue, axis("V", "N"), 2 * Time::dt));
    static constexpr float detents[] = {0, 10, 15, 25, 40};
    const float flaps = input->Flaps();
    if (Input::KeyDown("Plus") || Input::KeyDown("=")) { for (float d : detents) if (d > flaps + 0.5f) { input->SetFlaps(d); break; } }
    if (Input::KeyDown("-")) for (int i = 4; i >= 0; --i) if (detents[i] < flaps - 0.5f) { input->SetFlaps(detents[i]); break; }
    if (Input::KeyDown("G") && plane->Stato == eAereoState::INVOLO) { if (input->statoLandingGear() == eGearState::UP) input->AnimLandingGearDown(); else if (input->statoLandingGear() == eGearState::DOWN) input->AnimLandingGearUp(); }
    if (Input::KeyDown("C")) Level::ActiveLevel->NextCameraView();
}

}  // namespace game
