#pragma once
#include "engine/engine.h"

// What airplanes wear.
namespace game {

struct ToggleSkinRequest { std::string AircraftId, SkinId; FIELDS(AircraftId, SkinId) };
struct ToggleSkinResponseData { std::string SkinId; FIELDS(SkinId) };

}  // namespace game
