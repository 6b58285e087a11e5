#pragma once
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

    Ref<Button> _button;
    bool _isLocalizationInitialized = false, _isLoginSuccessful = false, _isPlayerDataInitialized = false, _hasDelayPassed = false;
    FIELDS(_button)
};

}  // namespace game
