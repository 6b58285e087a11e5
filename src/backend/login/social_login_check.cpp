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
    if (!logins.IsLoginAvailable(LoginType::Facebook) && !logins.IsLoginAvailable(LoginType::SocialPlatform)) return;   // nothing to offer here
    auto content = context->ui()->GetOrLoadContentForCurrentPageFromTemplate<UIContent>(StaticConf::PageResourceNames::SocialLinkContent);
    auto* page = dynamic_cast<ISocialLinkContent*>(content.Get());
    if (!page) return LogError("SocialLinkContent is no ISocialLinkContent");
    page->InitWithParamsKey(Keys::Title, Keys::Message, Keys::GooglePlay, {nullptr, [] { Link(LoginType::Facebook); }},
                            {nullptr, [] { Link(LoginType::SocialPlatform); }}, false);
    page->ShowIfRespawnTimeElapsed();
}

Task<> SocialLoginCheck::Link(LoginType type) {
    auto ui = ApplicationContext::current()->ui();
    ui->ShowFullScreenActivityIndicatorImmediately();
    bool linked = false;
    try {
        co_await LoginManager::Instance().TryLink(type, true);
        linked = true;
    } catch (const BackendError& error) {
        LogInfo("the account could not be linked: " + error.Report());
    }                                                 // cancelled: the game starts again with the other account
    if (!ui) co_return;
    ui->HideFullScreenActivityIndicator();
    const std::string service = Localization::Get(type == LoginType::Facebook ? Keys::Facebook : Keys::GooglePlay);
    ui->ShowPopupContentKey({.title = Keys::Title, .message = Format(Localization::Get(linked ? Keys::LinkSocialSuccess : Keys::LinkSocialFail), service),
                             .positive = LocalizationKeys::PopupPlayfabInitFailedKeys::ButtonOk,
                             .layout = linked ? PopupMessage::Layout::INFO : PopupMessage::Layout::ERROR});
}

}  // namespace game
