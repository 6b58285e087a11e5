#pragma once
#include "engine/engine.h"

namespace game {

struct ConsumableModelData;

// Tickets, tokens and cards: things that are used up one by one. `PlayerData::ConsumableCount` tells how many there are. One of the two
// callbacks comes, once.
struct ConsumablesManager {
    static bool IsActive();                                              // the player has learnt the game, and may use them
    static const ConsumableModelData* GetModelData(const std::string& code);         // null for what is not sold
    static std::string GetPicture(const std::string& code);              // of a ticket, a sprite; empty: it has none
    static void UseConsumable(const std::string& code, Callback<> success, Callback<> failure = {});
    static void BuyConsumable(const std::string& code, Callback<> success, Callback<> failure = {});     // for hard currency, and used at once
};

}  // namespace game
