#include "services/push.h"
#include "services/event_log.h"

namespace game {

namespace {
class LoggedPush : public Push {
    void Initialize(const std::string&) override {}
    void LogIn(const std::string& playerId) override { EventLog::Write("push", "log_in", {{"player", Json(playerId)}}); }
};
}  // namespace

std::unique_ptr<Push> Push::Make() { return std::make_unique<LoggedPush>(); }

}  // namespace game
