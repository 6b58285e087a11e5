#include "services/app_analytics.h"
#include "engine/core/background.h"
#include "services/event_log.h"

namespace game {

namespace {
class LoggedAppAnalytics : public AppAnalytics {
    void CheckDependencies(std::function<void(const std::string&)> done) override { InBackground([done] { done("available"); }); }
    void LogEvent(const std::string& name, const Parameters& parameters) override {
        EventLog::Write("app", name, EventLog::Of(parameters));
    }
};
}  // namespace

std::unique_ptr<AppAnalytics> AppAnalytics::Make() { return std::make_unique<LoggedAppAnalytics>(); }

}  // namespace game
