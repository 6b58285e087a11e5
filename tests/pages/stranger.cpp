#include "stranger.h"

#include "career/player_data.h"

namespace game {

PlayerData& Stranger::Career() { return *PlayerData::Current(); }

}  // namespace game
