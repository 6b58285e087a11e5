#pragma once
#include "backend/login/playfab_login.h"
#include "foundation/singleton.h"

namespace game {

// The way in that worked last. It is kept, so that the next start takes it at once.
struct StoredLoginInfo {
    static LoginType Get();                           // Failure: none
    static void Set(LoginType type);
};

std::string ServiceName(LoginType type);              // "Facebook", in the player's language

// Who plays: finds the player's account at the start, and keeps the identities that lead to it.
//     PlayFabLoginData::OnLoginSuccess.Add(this, ...);    LoginManager::Instance().TryLogin();
class LoginManager : public Singleton<LoginManager> {
public:
    void Init(const std::string& platform = App::Platform());            // a phone has more ways in than its own id
    // The last way in; or silently one after the other; or a new account. Ends in PlayFabLoginData::OnLoginSuccess or OnLoginFailure.
    Task<> TryLogin();
    Event<> RefreshAvatar;                            // after each login and link

    static LoginType CurrentLoginType() { return StoredLoginInfo::Get(); }
    bool IsLoginAvailable(LoginType type) const { return bool(Find(type)); }         // on this platform
    bool IsLoggedIn(LoginType type) const { return IsLoginAvailable(type) && type == CurrentLoginType(); }
    Task<std::shared_ptr<Texture>> LoadAvatar();      // none: he has no picture

    // ---- Other identities for the account (login_links.cpp). They fail with a BackendError. ---------------------------------------------
    // From now on the player comes in this way, and no longer by another such service. An identity that has an account of its own: the game
    // starts again with that account (the task is cancelled), or, with overwriteUser, it is taken over where that is allowed.
    Task<> TryLink(LoginType type, bool overwriteUser);
    Task<> TryUnlink();                               // back to the device's own id
    Task<> DeleteUser();                              // no identity leads to the account any more
    Task<> UnlinkAndDeleteUser();                     // the account itself, and what this device knows of it

    // He has deleted his account: the next start asks before it makes a new one.
    static bool IsPlayerDeleted() { return Preferences::GetInt("Deleted") > 0; }
    static void SetPlayerDeleted() { Preferences::SetInt("Deleted", 1); }
    static void ClearPlayerDeleted() { Preferences::Delete("Deleted"); }

private:
    struct Login { LoginResult result; LoginType way; };
    using Way = Ref<PlayFabLogin>;
    Way Find(LoginType type) const;
    Task<std::optional<Login>> TryOne(Way way, bool create, bool isSilent);
    Task<std::optional<Login>> TryLastWay(LoginType last, bool isSilent);
    Task<std::optional<Login>> TryDevice(LoginType last);
    Task<bool> AskToRetry(LoginType last);            // false: he wants to begin anew
    void OnLoginSuccess(const Login& login);
    void TellSuccess(const std::string& playerId);
    Task<> LinkDevice(LoginResult::Account account, std::string playerId);
    Task<> AfterLink(LoginType linked);
    Task<> Relinked();                                // what is under way has ended

    std::vector<std::unique_ptr<PlayFabLogin>> m_ways;                   // in the order in which they are tried
    BackendErrorCode m_lastError{};
    std::optional<LoginType> m_retried;               // the player chose to try it again,
    bool m_beginsAnew = false;                        // or not to
    bool m_isDeviceLinked = false;
    Task<> m_linkingDevice;
};

}  // namespace game
