#include "services/social_network.h"
#include "services/event_log.h"

namespace game {

namespace {
class NobodyKnown : public SocialNetwork {
    bool IsInitialized() const override { return true; }
    void Initialize(Callback<> done) override { World::Post([done] { done(); }); }
    void Activate() override { LogEvent("activate", {}, {}); }
    void CollectAdvertiserId(bool) override {}
    void LogEvent(const std::string& name, std::optional<float> value, const Parameters& parameters) override {
        auto details = EventLog::Of(parameters);
        if (value) details["value"] = Json(*value);
        EventLog::Write("social", name, std::move(details));
    }
    bool IsLoggedIn() const override { return false; }
    std::string Token() const override { return {}; }
    void LogIn(const std::vector<std::string>&, Callback<const std::string&> done) override { World::Post([done] { done({}); }); }
    void LogOut() override {}
    void FindAvatar(Callback<const std::string&> done) override { World::Post([done] { done({}); }); }
};
}  // namespace

std::unique_ptr<SocialNetwork> SocialNetwork::Make() { return std::make_unique<NobodyKnown>(); }

}  // namespace game
