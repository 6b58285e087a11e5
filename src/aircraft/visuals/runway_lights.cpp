#include "aircraft/visuals/runway_lights.h"

#include "aircraft/aircraft_base.h"

namespace game {

COMPONENT(RunwayLights, UpdateEveryBase)

static void Show(const Ref<Node>& lamps, bool on) {
    if (lamps && lamps->ActiveSelf() != on) lamps->SetActive(on);
}

void RunwayLights::UpdateEvery() {
    auto plane = node->GetAbove<AircraftBase>();
    if (!plane) return;
    constexpr float fast = 30;                         // m/s: nobody taxies like that
    const bool onRunway = plane->AircraftOver && plane->AircraftOver->node->name == "over_runway";
    const bool shines = plane->Flies() || onRunway || plane->Velocita > fast;
    for (auto& lamps : plane->goLandingMeshesOn) Show(lamps, shines && plane->LandingGearVisible);

    const bool atGate = plane->Stato == eAereoState::ATTERRATOGATE || plane->Stato == eAereoState::PARCHEGGIATO;
    const bool taxis = !atGate && plane->LandingGearState == eGearState::DOWN;
    Show(plane->goWheelFrontLight, taxis);
    Show(m_taxi, taxis && !shines);                    // beside the landing lights nobody would see it
}

}  // namespace game
