#include "backend/login/social_login_check.h"

#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "backend/client/server_playfab.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

using Keys = LocalizationKeys::PopupSocialLogin;

void SocialLoginCheck::CheckSocialLogin() {
    auto context = ApplicationContext::current();
    auto server = ServerPlayFab::current();
    auto& logins = LoginManager::Instance();
    if (!context || !context->isServerPlayfabInitialized() || !server || server->isTutorial || server->IsTutorialRunning) return;
    if (LoginManager::CurrentLoginType() != LoginType::DeviceID) return;
    // nothing to offer here
    if (!logins.IsLoginAvailable(LoginType::Facebook) && !logins.IsLoginAvailable(LoginType::SocialPlatform)) return;
    auto content = context->ui()->GetOrLoadContentForCurrentPageFromTemplate<UIContent>(StaticConf::PageResourceNames::SocialLinkContent);
    auto* page = dynamic_cast<ISocialLinkContent*>(content.Get());
    if (!page) return LogError("SocialLinkContent is no ISocialLinkContent");
    page->InitWithParamsKey(Keys::Title, Keys::Message, Keys::GooglePlay, {nullptr, [] { Link(LoginType::Facebook, true); }},
                            {nullptr, [] { Link(LoginType::SocialPlatform, true); }}, false);
    page->ShowIfRespawnTimeElapsed();
}

enum class Mistakes { Tell, LeaveToService };

static Task<> Change(LoginType type, Task<> change, std::string success, std::string failure, Mistakes mistakes = Mistakes::Tell) {
    auto ui = ApplicationContext::current()->ui();
    ui->ShowFullScreenActivityIndicatorImmediately();
    std::optional<BackendError> refused;
    try {
        co_await change;
    } catch (const BackendError& error) {
        LogInfo("the account's links stay as they are: " + error.Report());
        refused = error;
    }                                                 // cancelled: the game starts again with the other account
    if (!ui) co_return;
    ui->HideFullScreenActivityIndicator();
    if (refused && refused->code == BackendErrorCode::FacebookAPIError && mistakes == Mistakes::LeaveToService) co_return;
    ui->ShowPopupContentKey({.title = Keys::Title, .message = Format(Localization::Get(refused ? failure : success), ServiceName(type)),
                             .positive = LocalizationKeys::PopupPlayfabInitFailedKeys::ButtonOk,
                             .layout = refused ? PopupMessage::Layout::ERROR : PopupMessage::Layout::INFO});
}
Task<> SocialLoginCheck::Link(LoginType type, bool overwriteUser) {
    return Change(type, LoginManager::Instance().TryLink(type, overwriteUser), Keys::LinkSocialSuccess, Keys::LinkSocialFail,
                  overwriteUser ? Mistakes::Tell : Mistakes::LeaveToService);
}
Task<> SocialLoginCheck::Unlink(LoginType type) {
    return Change(
        type, LoginManager::Instance().TryUnlink(), "popup_playfab_login_social_unlink_success", "popup_playfab_login_social_unlink_fail");
}

}  // namespace game
