#pragma once
#include "engine/core/type.h"

namespace game {

ENUM(LicenseStatus, LOCKED, AVAILABLE, EXAM, IN_PROGRESS, COMPLETED)
ENUM(SkillClass, Control, Failure, Communications, Weather)

}  // namespace game
