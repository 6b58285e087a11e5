#pragma once
#include "career/consumables_manager.h"

namespace game {

// Takes the running flight back by some seconds, to before it went wrong. One ticket pays for that, or hard currency.
class LevelTimeRewinder {
public:
    static constexpr auto Ticket = ConsumablesType::REWIND_TIME;
    struct RewindSettings {                                              // of the ticket, in title data
        int RewindValue = 15, Timeout = 10;                              // seconds: back in time; that the offer waits for an answer
        FIELDS(RewindValue, Timeout)
    };
    static RewindSettings Settings();
    static int Owned();                                                  // tickets
    static int Price();                                                  // hard currency for one
    static bool IsAffordable();
    // Not while hardly anything is recorded, nor where he only stood, has skipped the taxi or is at the end of his flight.
    static bool IsUseful();
    // The same before anything was hit: what a challenge has measured already would only stay as it is.
    static bool HelpsUnharmed();

    static float GetNormalizedTime(float recorded, float back);          // seconds, both; 0.01 to 1: how much of the recording stays
    static bool Rewind();                                                // for who has paid. False: too late, and he has his ticket back
    static void GiveBack();                                              // what he has paid and no longer needs
};

}  // namespace game
