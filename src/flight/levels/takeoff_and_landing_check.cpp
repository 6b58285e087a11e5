#include "flight/levels/takeoff_and_landing_check.h"

#include "app/texts/localization.h"
#include "flight/levels/level.h"
#include "world/flights/tutorial_configs.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(TakeoffAndLandingCheck)

void TakeoffAndLandingCheck::StartCheck(State newState, const Ref<RW_ILS>& newIls, Vec3 newDistance) {
    state = newState;
    ils = newIls;
    gameoverDistance = newDistance;
    SetEnabled(!TutorialConfigs::CheckActivityTutorial(RW_Main::Activity.get(), TutorialConfigs::Tutorial::CHANGE_RUNWAY));
}
void TakeoffAndLandingCheck::OnUpdate() {
    if (Master::Replay || Master::GameState != eGameState::PLAYING || !Level::ActiveLevel) return;
    if (!ils) return StopCheck();                      // its airport has gone
    const Aircraft& plane = *Level::ActiveLevel->ActiveAircraft;
    const Vec3 at = glm::abs(ils->Seen(plane.node->Position()));
    if (at.x <= gameoverDistance.x && at.y <= gameoverDistance.y && at.z <= gameoverDistance.z) return;
    if (state == State::LANDING && plane.Flies() && Level::ActiveLevel->LeadsBack()) return;
    StopCheck();
    if (state == State::LANDING) Level::ActiveLevel->GameOver(Localization::Get(LandingGameover));
    else if (!plane.Flies()) Level::ActiveLevel->GameOver(Localization::Get(TakeoffGameover));
}

}  // namespace game
