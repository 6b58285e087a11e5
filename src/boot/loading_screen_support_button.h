#pragma once
#include "engine/ui_kit.h"
#include "model/server.h"

namespace game {

// Offers help on the loading page when the start takes long: after a delay, once the player is logged in and there are texts.
class LoadingScreenSupportButton : public Component {
protected:
    void OnCreate() override;

private:
    void OnPlayerDataCreated(Ref<PlayerData>);
    void OnLoginEvent(const std::string& loginType);
    void OnLocalizationSet();
    void DelayHasPassed();
    void TryToInitializeButton();
    void OpenSupportContact();

    Ref<Button> m_button;
    bool m_isLocalizationInitialized = false, m_isLoginSuccessful = false, m_isPlayerDataInitialized = false, m_hasDelayPassed = false;
    FIELDS(m_button)
};

}  // namespace game
