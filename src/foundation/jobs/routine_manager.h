#pragma once
#include "engine/engine.h"

namespace game {

// Runs routines for those who are no component. It outlives every scene.
struct RoutineManager {
    static Started StartRoutine(Routine routine);
    static void StopRoutine(Routine& routine) { routine.Stop(); }
};

}  // namespace game
