#pragma once
#include "backend/login/social_login_check.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// Offers a player, whose career lies on this device alone, to link an account.
class SocialLinkContent : public UIContent, public ISocialLinkContent {
public:
    static constexpr int TIME_TO_RESPAWN = 30;         // seconds of server time before the same page comes again
    void InitWithParamsKey(const std::string& title, const std::string& message, const std::string& gamesService, Callback<> linkFacebook,
                           Callback<> linkSocial, bool clickableOnBG) override;
    void ShowIfRespawnTimeElapsed() override;
    bool ContentBackNavigation() override { return Hide(), true; }

private:
    int64_t m_lastShowTime = 0;                       // Unix seconds
    Ref<Label> m_titleText, m_messageText;
    Ref<UIBaseButton> m_facebookButton, m_socialButton, m_continueButton, m_bgButton, m_exitButton;
    FIELDS(m_titleText, m_messageText, m_facebookButton, m_socialButton, m_continueButton, m_bgButton, m_exitButton)
};

}  // namespace game
