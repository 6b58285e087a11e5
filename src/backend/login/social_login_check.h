#pragma once
#include "backend/login/login_manager.h"

namespace game {

// The page that offers to link an account. It greys out what is in use already, and comes at most every 30 seconds.
class ISocialLinkContent {
public:
    virtual ~ISocialLinkContent() = default;
    // Keys: its title, its message, and what the games service is called.
    virtual void InitWithParamsKey(const std::string& title, const std::string& message, const std::string& gamesService,
        Callback<> linkFacebook, Callback<> linkSocial, bool clickableOnBG) = 0;
    virtual void ShowIfRespawnTimeElapsed() = 0;
};

// Whoever plays on a device alone loses his career with it. At good moments this offers him a second way in.
class SocialLoginCheck {
public:
    static void CheckSocialLogin();

    // When the player wants it: asks the service, and tells him how it went.
    static Task<> Link(LoginType type, bool overwriteUser);
    static Task<> Unlink(LoginType type);
};

}  // namespace game
