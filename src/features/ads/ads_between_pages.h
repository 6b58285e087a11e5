#pragma once

namespace game {

// Films that come by themselves, for players who have never bought anything. Where there are any is up to the server.
struct AdsBetweenPages {
    static void TryShow(const char* placement);
    static void TryShowAfterFlight(bool failed);
};

}  // namespace game
