#include "backend/client/server_wait.h"

#include "backend/client/api_request.h"
#include "backend/client/server_playfab.h"
#include "foundation/jobs/common_jobs.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {


struct ServerWait::Mark : Object {
    bool over = false, dropped = false;
    Callback<> lost;
};

ServerWait::ServerWait(Callback<> lost) : m_mark(std::make_shared<Mark>()) {
    m_mark->lost = std::move(lost);
    auto server = ServerPlayFab::current();
    if (UI()) UI()->ShowFullScreenActivityIndicator();
    if (!server) return;
    server->RequestDropped.Add(m_mark.get(), [mark = m_mark.get()](auto&) { mark->dropped = true; });
    WaitForConditionJob::Start([mark = m_mark, server] { return mark->over || !server || !server->HasPendingRequests(); },
        {nullptr, [mark = m_mark, server] {
             if (!End(*mark)) return;
             if (mark->dropped && server && server->isInitialized())
                 APIRequest::HandleUnmanagedAPIFailure({BackendErrorCode::ServiceUnavailable, "no answer"});
             mark->lost();
         }});
}
bool ServerWait::End(Mark& mark) {
    if (std::exchange(mark.over, true)) return false;
    if (UI()) UI()->HideFullScreenActivityIndicator();
    return true;
}

}  // namespace game
