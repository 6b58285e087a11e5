#include "features/events/event_leaderboards.h"

#include "backend/client/server_playfab.h"
#include "backend/requests/events.h"

namespace game {

static constexpr int aroundPlayer = 0;
Token LiveOpsLeaderboards::GetTop(int64_t assignment, int count, Show show) { return Get(assignment, count, show); }
Token LiveOpsLeaderboards::GetAroundPlayer(int64_t assignment, Show show) { return Get(assignment, aroundPlayer, show); }

Token LiveOpsLeaderboards::Get(int64_t assignment, int count, Show show) {
    auto server = ServerPlayFab::current();
    const std::pair key(assignment, count);
    if (auto known = m_known.find(key); known != m_known.end() && server && server->ServerTimeStamp() - known->second.since <= RefreshTimeout) {
        show(known->second.board);
        return {};
    }
    if (!server) return {};
    const EventLeaderboardRequest request{.EventAssignmentId = assignment, .Limit = count};
    return ServerRequest<LeaderboardData>(*server).Request(count == aroundPlayer ? "Events.Assignment.GetLeaderboardAroundPlayer" : "Events.Assignment.GetLeaderboard",
                                                           Json(request), {this, [=, this](const LeaderboardData& board) {
        m_known[key] = {board, server ? server->ServerTimeStamp() : 0};
        show(board);
    }}, {this, [](const BackendError& error) { LogWarning("no ranking of the event: " + error.Report()); }});
}
void LiveOpsLeaderboards::ForceRefreshNextTime(int64_t assignment) { std::erase_if(m_known, [=](auto& known) { return known.first.first == assignment; }); }

}  // namespace game
