#pragma once
#include "engine/engine.h"

namespace game {

// Flights as one wants them, and time that passes.
struct FlightActivityCheats {
    static constexpr const char *CATEGORY_ID = "FlightActivity", *TIME_GROUP = "Time";
    static void ShowFlightTestView();                                    // composes one
    static bool IsFlying();
    static void WinFlight();                                             // as well as it was flown so far
    static void CircleAirplane();                                        // the camera does, until it is asked again
    static std::string Tilt();                                           // of a phone, as its sensor feels it
    static void UseCharterFuel();                                        // of the airplane that flies next
    static inline int Hours = 6;
    static void LetTimePass();                                           // in the embedded backend; the game begins again after it
};

}  // namespace game
