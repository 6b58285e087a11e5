#include "services/games_account.h"

namespace game {

namespace {
class NoAccount : public GamesAccount {
    void Initialize(const std::string&) override {}
    bool IsSignedIn() const override { return false; }
    void SignIn(bool, Callback<bool> done) override { World::Post([done] { done(false); }); }
    void SignOut() override {}
    std::string PlayerId() const override { return {}; }
    std::string PlayerName() const override { return {}; }
    std::string ServerAuthCode() const override { return {}; }
    void RequestServerAuthCode(bool, Callback<const std::string&> done) override { World::Post([done] { done({}); }); }
    std::shared_ptr<Texture> Picture() const override { return {}; }
};
}  // namespace

std::unique_ptr<GamesAccount> GamesAccount::Make() { return std::make_unique<NoAccount>(); }

}  // namespace game
