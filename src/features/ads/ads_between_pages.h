#pragma once
#include <string>

namespace game {

// Films that come by themselves, for players who have never bought anything. Where there are any is up to the server.
struct AdsBetweenPages {
    static bool TryShow(const std::string& placement);                   // false: there is none
    static void TryShowSoon(const std::string& placement);               // waits a moment for one that is still being loaded
    static void TryShowAfterFlight(bool failed);
};

}  // namespace game
