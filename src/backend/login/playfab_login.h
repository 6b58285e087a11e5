#pragma once
#include "backend/login/login_services.h"

namespace game {

ENUM(LoginType, Facebook, SocialPlatform, DeviceID, Tutorial, Failure, Apple)        // social platform: the games service. Failure: none

// One way into the player's account. Everything fails with a BackendError.
class PlayFabLogin : public Object {
public:
    PlayFabLogin(LoginType type, IdentityKind kind, std::unique_ptr<LoginService> service) :
        type(type), m_kind(kind), m_service(std::move(service)) {}
    const LoginType type;
    const LoginService& service() const { return *m_service; }

    Task<LoginResult> CreateUser() { return LogIn(true, true); }         // makes an account for who is not known yet
    Task<LoginResult> TryLogin(bool isSilent) { return LogIn(false, isSilent); }
    Task<> TryLink();                                 // this identity to the account that is logged in
    Task<> TryUnlink();                               // one that isn't linked: all is well
    Task<std::string> GetToken() { return m_service->GetToken(true); }
    Task<std::shared_ptr<Texture>> GetAvatar();       // none: without one
    void Logout() { m_service->Logout(); }

private:
    Task<LoginResult> LogIn(bool create, bool isSilent);
    Task<std::string> Token(bool isSilent, const char* failed);          // the second, for the log: what couldn't go on without one
    Task<> SetAvatarUrl(std::string url);
    const IdentityKind m_kind;
    const std::unique_ptr<LoginService> m_service;
};

}  // namespace game
