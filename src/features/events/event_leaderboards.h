#pragma once
#include "backend/client/server_request.h"
#include "model/events.h"

namespace game {

// Rankings of the event that the player is in. One that was read within the last minute is shown at once; a flight makes all of them old.
class LiveOpsLeaderboards : public Object {
public:
    using Show = Callback<const LeaderboardData&>;
    // The token cancels what is on its way. Nothing is shown when the server can't be reached, but `ended` comes in any case.
    Token GetTop(int64_t assignment, int count, Show show, Callback<> ended);        // each count has a copy of its own
    Token GetAroundPlayer(int64_t assignment, Show show, Callback<> ended);          // four better ones, he himself, five others
    void ForceRefreshNextTime(int64_t assignment);
    void Forget() { m_known.clear(); }

private:
    static constexpr int64_t RefreshTimeout = 60;
    struct Known { LeaderboardData board; int64_t since = 0; };
    Token Get(int64_t assignment, int count, Show show, Callback<> ended);
    std::map<std::pair<int64_t, int>, Known> m_known;                    // by assignment and count; 0: around the player
};

}  // namespace game
