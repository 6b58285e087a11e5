#pragma once
#include "engine/engine.h"

namespace game {

class RW_FlightActivity;
class RW_Weather;

// The challenge that the player can take part in, or does.
struct ChallengeFlight {
    static std::shared_ptr<RW_FlightActivity> Create();                  // none while there is no challenge
    static std::shared_ptr<RW_Weather> Weather();      // the same for everybody
    static std::string Title();                        // "Short landing"
    static std::string Place();                        // "ATR 42, Lisbon"
    static std::string PrizeOf(int position);          // "12" and the diamond; positions from 0; empty: none
    static std::string Rank();                         // for reports of what players do
    static std::string OnKey(const char* text);        // what it says, and what a try costs or how many are free
    static void Buy(Callback<> fly);                   // what one more try costs
};

}  // namespace game
