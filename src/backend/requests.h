#pragma once
#include "model/player_records.h"

// What the game sends along with its calls, and what the embedded host reads. A function without a record here takes nothing.
namespace game {

struct NoParameters { FIELDS() };
struct Success { bool Success = true; FIELDS(Success) };                 // what functions answer that have nothing to say

struct SlotRequest { int SlotID = 0; FIELDS(SlotID) };
struct LicenseRequest { std::string LicenseID; FIELDS(LicenseID) };

}  // namespace game
