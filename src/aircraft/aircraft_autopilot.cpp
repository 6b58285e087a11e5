#include "aircraft/aircraft_autopilot.h"
#include "app/master.h"

namespace game {

void AircraftAutopilot::Set(bool& mode, bool on) {
    mode = on;
    if (!hasControl() && !Master::SimulationMode && Master::GameState == eGameState::PLAYING) handedBack();
}
void AircraftAutopilot::Disconnect() { m_vsOn = m_altOn = m_hdgOn = spdOn = false; }

}  // namespace game
