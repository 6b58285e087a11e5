#include "pages/menu/social_link_content.h"

#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "backend/client/server_playfab.h"

namespace game {

COMPONENT(SocialLinkContent, UIContent)

void SocialLinkContent::InitWithParamsKey(const std::string& title, const std::string& message, const std::string& gamesService,
                                          Callback<> linkFacebook, Callback<> linkSocial, bool clickableOnBG) {
    m_titleText->SetText(Localization::Get(title));
    m_messageText->SetText(Localization::Get(message));
    auto offer = [this](UIBaseButton& button, const std::string& name, LoginType type, const Callback<>& link) {
        button.node->SetActive(LoginManager::Instance().IsLoginAvailable(type));
        button.SetLabelKey(name);
        button.SetInteractable(!LoginManager::Instance().IsLoggedIn(type));
        button.Init({this, [this, link] { Hide(), link(); }});
    };
    offer(*m_facebookButton, LocalizationKeys::PopupSocialLogin::Facebook, LoginType::Facebook, linkFacebook);
    offer(*m_socialButton, gamesService, LoginType::SocialPlatform, linkSocial);
    m_continueButton->SetLabelKey(LocalizationKeys::PopupSocialLogin::ButtonContinue);
    for (auto& close : {m_continueButton, m_exitButton}) close->Init({this, &SocialLinkContent::Hide});
    m_bgButton->ResetCallback();
    if (clickableOnBG) m_bgButton->Init({this, &SocialLinkContent::Hide});
}
void SocialLinkContent::ShowIfRespawnTimeElapsed() {
    const int64_t now = ServerPlayFab::current()->ServerTimeStamp();
    if (now - m_lastShowTime <= TIME_TO_RESPAWN) return;
    m_lastShowTime = now;
    Show();
}

}  // namespace game
