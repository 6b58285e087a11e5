#include "app/helpshift_manager.h"

#include "app/texts/localization.h"
#include "app/settings.h"
#include "app/static_conf.h"
#include "foundation/boot_timer.h"
#include "ui/application_context.h"

namespace game {

COMPONENT(HelpshiftManager)

void HelpshiftManager::Initialize() {
    auto timed = BootTimer::Scope("Helpshift.Install");
    SupportDesk::Get().Install(AppSettings::Get().supportAppId, AppSettings::Get().supportDomain,
        {{"enableInAppNotification", Json(false)}, {"enableLogging", Json(true)}, {"screenOrientation", Json(0)},
         {"supportedFileFormats", Json(std::vector<std::string>{"token"})}});
}
void HelpshiftManager::ShowChat() { SupportDesk::Get().ShowConversation(GetConfig()); }
void HelpshiftManager::ShowFAQs() { SupportDesk::Get().ShowFaqs(GetConfig()); }

SupportDesk::Options HelpshiftManager::GetConfig() {
    return {{"gotoConversationAfterContactUs", Json(false)}, {"requireEmail", Json(true)}, {"hideNameAndEmail", Json(false)},
        {"enableFullPrivacy", Json(false)}, {"showSearchOnNewConversation", Json(false)},
        {"showConversationResolutionQuestion", Json(false)}, {"enableTypingIndicator", Json(true)},
        {"showConversationInfoScreen", Json(true)}, {"customIssueFields", Json(GetCustomFields())},
        {"supportMail", Json(StaticConf::SupportMail())}};
}
OrderedMap<std::string, Json> HelpshiftManager::GetCustomFields() {
    auto context = ApplicationContext::current();
    auto player = context && context->server() ? context->server()->CurrentPlayer() : IServer::Player();
    auto field = [](const char* type, const std::string& value) {
        return Json(OrderedMap<std::string, std::string>{{"type", type}, {"value", value}});
    };
    return {{"app_name", field("singleline", "Velmora")}, {"platform", field("singleline", App::Platform())},
            {"game_player_id", field("singleline", player.accountId)}, {"player_id", field("number", player.playerId)},
            {"player_name", field("singleline", player.name)}, {"player_level", field("number", std::to_string(player.level))},
            {"device_name", field("singleline", App::DeviceModel())}, {"app_version_number", field("singleline", App::Version())},
            {"game_language", field("singleline", Localization::Instance().CurrentLanguage())}};
}

}  // namespace game
