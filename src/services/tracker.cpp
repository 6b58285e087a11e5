#include "services/tracker.h"

namespace game {

namespace {
class NobodyAsks : public Tracker {
    bool IsAuthorizationRequired() const override { return false; }
    Status GetStatus() const override { return Status::Authorized; }
    void RequestAuthorization() override { LogWarning("Calls to RequestAuthorization have no response on this platform!"); }
};
}  // namespace

std::unique_ptr<Tracker> Tracker::Make() { return std::make_unique<NobodyAsks>(); }

}  // namespace game
