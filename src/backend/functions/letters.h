#pragma once
#include "engine/core/event.h"
#include "model/reward.h"

#include <string>
#include <vector>

namespace game {

class HostPlayer;

// A letter with a gift, for something that one player has earned. It waits in his inbox until he takes it.
struct Letter {
    std::string Id, Title, Text;                      // both by their keys: he reads them in the language that he then has
    std::vector<std::string> Values;                  // what stands in the text for {0}, {1}
    std::vector<Reward> Rewards;
};
void SendLetter(HostPlayer& player, const std::string& account, const Letter& letter);    // the account may be somebody else's
inline Event<HostPlayer&> LettersWanted;              // the player opens his inbox: who owes him one writes it now

}  // namespace game
