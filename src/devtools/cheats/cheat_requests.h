#pragma once
#include "engine/engine.h"

namespace game {

struct RecreateProgressRequest {
    struct Statistics { int Level = 0, Route = 0; FIELDS(Level, Route) };
    struct Purse { int PM = 0, SF = 0, PP = 0; FIELDS(PM, SF, PP) };
    Statistics Stats;
    Purse Currency;
    std::string PlayFabId;                                               // who asks; it happens to the one who has logged in
    FIELDS(Stats, Currency, PlayFabId)
};
struct SwitchPlayerRequest { std::string SourcePlayfabID; FIELDS(SourcePlayfabID) };
struct ExperienceRequest { std::string Secret; int Amount = 0; FIELDS(Secret, Amount) };

}  // namespace game
