#pragma once
#include <string>

namespace game {

// The player's name as he reads it himself: who has not chosen one yet is a guest, in his own language.
std::string OwnName();
std::string OwnAirlineName();                                            // "Blue Heron Airlines"

}  // namespace game
