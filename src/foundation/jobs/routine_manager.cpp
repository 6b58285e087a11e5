/*
 * Hands a routine to a component that lives as a singleton, so that callers who are no component
 * can run one.
 */
#include "foundation/jobs/routine_manager.h"

#include "foundation/singleton.h"

namespace game {

struct RoutineManagerBehaviour : SceneSingleton<RoutineManagerBehaviour> {};
COMPONENT(RoutineManagerBehaviour)

Started RoutineManager::StartRoutine(Routine routine) { return RoutineManagerBehaviour::Instance().StartRoutine(std::move(routine)); }

}  // namespace game
