#include "boot/loading_screen_support_button.h"

#include "app/helpshift_manager.h"
#include "app/localization.h"
#include "app/remote_config_helper.h"

namespace game {

COMPONENT(LoadingScreenSupportButton)

void LoadingScreenSupportButton::OnCreate() {
    PlayFabPlayerData::OnCreatePlayerData.Add(this, &LoadingScreenSupportButton::OnPlayerDataCreated);
    PlayFabLoginData::OnLoginTypeChange.Add(this, &LoadingScreenSupportButton::OnLoginEvent);
    Localization::Instance().InitializationSuccess.Add(this, &LoadingScreenSupportButton::OnLocalizationSet);
    _button->clicked.Add(this, &LoadingScreenSupportButton::OpenSupportContact);
    _button->node->SetActive(false);
    After(std::atof(RemoteConfigHelper::SupportButtonDelay().c_str()), &LoadingScreenSupportButton::DelayHasPassed);
}
void LoadingScreenSupportButton::OnPlayerDataCreated(Ref<PlayerData>) { _isPlayerDataInitialized = true; TryToInitializeButton(); }
void LoadingScreenSupportButton::OnLoginEvent(const std::string&) { _isLoginSuccessful = true; TryToInitializeButton(); }
void LoadingScreenSupportButton::OnLocalizationSet() { _isLocalizationInitialized = true; TryToInitializeButton(); }
void LoadingScreenSupportButton::DelayHasPassed() { _hasDelayPassed = true; TryToInitializeButton(); }
void LoadingScreenSupportButton::TryToInitializeButton() {
    if (_isLocalizationInitialized && _isLoginSuccessful && _isPlayerDataInitialized && _hasDelayPassed) _button->node->SetActive(true);
}
void LoadingScreenSupportButton::OpenSupportContact() { if (auto desk = HelpshiftManager::Instance()) desk->ShowChat(); }

}  // namespace game
