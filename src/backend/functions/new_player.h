#pragma once
#include "backend/host/player.h"

namespace game {

void MakePlayer(HostPlayer& player, bool afterTutorial);                 // from the very beginning; his account stays
void CompletePlayer(HostPlayer& player);                                 // whatever a player needs to have and does not

}  // namespace game
