#pragma once
#include "engine/engine.h"

// The skill tree.
namespace game {

struct ResearchRequest { std::string SkillId; int Level = 0, SecondsToSkip = 0; FIELDS(SkillId, Level, SecondsToSkip) };

}  // namespace game
