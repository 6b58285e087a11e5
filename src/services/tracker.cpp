/*
 * Stands in where the platform asks nobody: the status is Authorized from the start, and a request
 * only logs a warning and never fires AuthorizationReceived.
 */
#include "services/tracker.h"

#include "foundation/logger.h"

namespace game {

LOG_SETTINGS(Tracker, "Tracking", "#cc33ff")

namespace {
class NobodyAsks : public Tracker {
    bool IsAuthorizationRequired() const override { return false; }
    Status GetStatus() const override { return Status::Authorized; }
    void RequestAuthorization() override { LogWarning<Tracker>("Calls to RequestAuthorization have no response on this platform!"); }
};
}  // namespace

std::unique_ptr<Tracker> Tracker::Make() { return std::make_unique<NobodyAsks>(); }

}  // namespace game
