#pragma once
#include "devtools/cheatpanel/boxed.h"

namespace game {

// What happens to the airplane that he flies, and where it is.
struct AirplaneCheats {
    static constexpr const char* GROUP_ID = "Airplane";
    static bool Flies();

    static inline std::string Failure = "enginefire";                    // by its skill
    static std::vector<Boxed> GetFailures();
    static void LetFail();
    static void ShowFire();                                              // the first engine only seems to burn
    static void Repair();                                                // all that failed, and worn tyres
    static std::string Place();                                          // in the scene, in metres
    static void ComeIn();                                                // 8 km before the runway
    static void StandOnRunway();                                         // on the airport's first one
};

}  // namespace game
