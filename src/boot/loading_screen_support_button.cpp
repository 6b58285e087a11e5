#include "boot/loading_screen_support_button.h"

#include "app/helpshift_manager.h"
#include "app/texts/localization.h"
#include "app/remote_config_helper.h"

namespace game {

COMPONENT(LoadingScreenSupportButton)

void LoadingScreenSupportButton::OnCreate() {
    PlayFabPlayerData::OnCreatePlayerData.Add(this, &LoadingScreenSupportButton::OnPlayerDataCreated);
    PlayFabLoginData::OnLoginTypeChange.Add(this, &LoadingScreenSupportButton::OnLoginEvent);
    Localization::Instance().InitializationSuccess.Add(this, &LoadingScreenSupportButton::OnLocalizationSet);
    m_button->clicked.Add(this, &LoadingScreenSupportButton::OpenSupportContact);
    m_button->node->SetActive(false);
    After(std::atof(RemoteConfigHelper::SupportButtonDelay().c_str()), &LoadingScreenSupportButton::DelayHasPassed);
}
void LoadingScreenSupportButton::OnPlayerDataCreated(Ref<PlayerData>) { m_isPlayerDataInitialized = true; TryToInitializeButton(); }
void LoadingScreenSupportButton::OnLoginEvent(const std::string&) { m_isLoginSuccessful = true; TryToInitializeButton(); }
void LoadingScreenSupportButton::OnLocalizationSet() { m_isLocalizationInitialized = true; TryToInitializeButton(); }
void LoadingScreenSupportButton::DelayHasPassed() { m_hasDelayPassed = true; TryToInitializeButton(); }
void LoadingScreenSupportButton::TryToInitializeButton() {
    if (m_isLocalizationInitialized && m_isLoginSuccessful && m_isPlayerDataInitialized && m_hasDelayPassed)
        m_button->node->SetActive(true);
}
void LoadingScreenSupportButton::OpenSupportContact() { HelpshiftManager::Instance().ShowChat(); }

}  // namespace game
