#pragma once
#include "services/service.h"

namespace game {

// The player's account with the games service of the phone's maker.
class GamesAccount : public Service<GamesAccount> {
public:
    virtual void Initialize(const std::string& clientId) = 0;
    virtual bool IsSignedIn() const = 0;
    virtual void SignIn(bool silent, Callback<bool> done) = 0;           // silent: without asking the player anything
    virtual void SignOut() = 0;
    virtual std::string PlayerId() const = 0;                            // these three are empty when not signed in
    virtual std::string PlayerName() const = 0;
    virtual std::string ServerAuthCode() const = 0;                      // proves the player's identity to our server
    virtual void RequestServerAuthCode(bool signInAgain, Callback<const std::string&> done) = 0;
    virtual std::shared_ptr<Texture> Picture() const = 0;                // none yet, or none at all

    static std::unique_ptr<GamesAccount> Make();                         // ready at once, and nobody is signed in
};

}  // namespace game
