#include "features/events/event_leaderboards.h"

#include "backend/client/server_playfab.h"
#include "backend/requests/events.h"

namespace game {

static constexpr int aroundPlayer = 0;
Token LiveOpsLeaderboards::GetTop(int64_t assignment, int count, Show show, Callback<> ended) {
    return Get(assignment, count, show, ended);
}
Token LiveOpsLeaderboards::GetAroundPlayer(int64_t assignment, Show show, Callback<> ended) {
    return Get(assignment, aroundPlayer, show, ended);
}

Token LiveOpsLeaderboards::Get(int64_t assignment, int count, Show show, Callback<> ended) {
    auto server = ServerPlayFab::current();
    if (!server) return ended(), Token();
    const std::pair key(assignment, count);
    const auto known = m_known.find(key);
    const bool isFresh = known != m_known.end() && server->ServerTimeStamp() - known->second.since <= RefreshTimeout;
    if (isFresh) {
        show(known->second.board);
        ended();
        return {};
    }

    const bool isAround = count == aroundPlayer;
    const char* function = isAround ? "Events.Assignment.GetLeaderboardAroundPlayer" : "Events.Assignment.GetLeaderboard";
    const Json request = isAround ? Json(EventNeighboursRequest{assignment}) : Json(EventLeaderboardRequest{assignment, 0, count});
    const Callback<const LeaderboardData&> answered{this, [=, this](const LeaderboardData& board) {
        m_known[key] = {board, server ? server->ServerTimeStamp() : 0};
        show(board);
    }};
    const Callback<const BackendError&> refused{this, [](auto& error) { LogWarning("no ranking of the event: " + error.Report()); }};
    return ServerRequest<LeaderboardData>(*server).Request(function, request, answered, refused, ended);
}
void LiveOpsLeaderboards::ForceRefreshNextTime(int64_t assignment) {
    std::erase_if(m_known, [=](auto& known) { return known.first.first == assignment; });
}

}  // namespace game
