#pragma once
#include "services/service.h"

namespace game {

// The social network: its own record of what players do, and a way to sign in.
class SocialNetwork : public Service<SocialNetwork> {
public:
    using Parameters = OrderedMap<std::string, std::string>;

    virtual bool IsInitialized() const = 0;
    virtual void Initialize(Callback<> done) = 0;                        // ask IsInitialized then
    virtual void Activate() = 0;                                         // the player has the game in front of them
    virtual void CollectAdvertiserId(bool on) = 0;
    virtual void LogEvent(const std::string& name, std::optional<float> value = {}, const Parameters& parameters = {}) = 0;

    virtual bool IsLoggedIn() const = 0;
    virtual std::string Token() const = 0;                               // empty when not logged in
    virtual void LogIn(const std::vector<std::string>& permissions, Callback<const std::string&> done) = 0;      // with the token, or empty
    virtual void LogOut() = 0;
    virtual void FindAvatar(Callback<const std::string&> done) = 0;      // its address, or empty

    static std::unique_ptr<SocialNetwork> Make();                        // ready at once, and nobody is logged in
};

}  // namespace game
