#include "flight/levels/level_live.h"

#include "backend/titledata/skill_data.h"
#include "flight/guidance/flight_path_ribbon.h"
#include "flight/guidance/taxiway_path_ribbon.h"
#include "flight/levels/manager.h"
#include "flight/steps/live_steps.h"
#include "world/rw_main.h"

namespace game {

COMPONENT(Level_Live, Level_LiveBase)

using Type = RW_FlightActivityType;

void Level_Live::OnCreate() { Level_LiveBase::OnCreate(); }
void Level_Live::OnUpdate() { Level_LiveBase::OnUpdate(); }

void Level_Live::InitSkills() {}

void Level_Live::createLevelSteps() {
    const RW_FlightActivity& activity = *RW_Main::Activity;
    auto add = [&](auto step) { Steps.push_back(std::move(step)); };
    if (RW_FlightActivityEnum::IsTakeoff(activity.Type)) {
        add(std::make_shared<LevelStep_LiveTakeoff>());
        add(std::make_shared<LevelStep_FlyFor>(nullptr, activity.Type == Type::FLIGHT_COMPLETE ? 40 : 0));
    }
    if (activity.Type == Type::FLIGHT_COMPLETE) add(std::make_shared<LevelStep_Do>([] { Manager::instance->ShowSkipButton(); }));
    if (!RW_FlightActivityEnum::HasLanding(activity.Type)) return;
    add(std::make_shared<LevelStep_WaitForAirportLoaded>(activity.Flight->arrivalAirport()->Ident));
    if (EndsAtGate(activity)) add(std::make_shared<LevelStep_LiveLandingGate>()); else add(std::make_shared<LevelStep_LiveLanding>());
}

}  // namespace game
