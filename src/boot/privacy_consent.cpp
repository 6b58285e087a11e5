#include "boot/privacy_consent.h"

#include "app/master.h"
#include "app/remote_config_helper.h"
#include "app/settings.h"
#include "app/static_conf.h"
#include "foundation/boot_timer.h"
#include "app/loading/loading_transition_cover.h"
#include "services/r_analytics.h"
#include "engagement/web_view.h"
#include "foundation/app_utils.h"
#include "ui/try_quit.h"

namespace game {

COMPONENT(PrivacyConsent)

static constexpr const char *acceptedKey = "PRIVACY_VER", *lastDownloadKey = "LastDownloadConfig";

void PrivacyConsent::OnEnable() {
    RAnalytics::SendFabricSceneChangedEvent();
    m_loadingContent->UpdateProgressAnimated(0.008f, 0.5f);
}
void PrivacyConsent::OnStart() {
    m_privacyPanel->SetActive(false);
    m_privacyVersion = Preferences::GetString(acceptedKey);
    if (App::Online() && DownloadDue()) StartRoutine(DownloadRemoteConfig()); else CheckPrivacyUpdate();
}
void PrivacyConsent::OnUpdate() {
    if (m_introLoadStarted) return;
    // A controller's key leads back from the page, but out of the game it would surprise him.
    if (m_webView->node->Active()) { if (EventSystem::BackPressed()) m_webView->ContentBackNavigation(); }
    else if (Input::KeyDown(27)) TryQuitWithoutAsking();
}

// ---- Remote configuration -----------------------------------------------------------------------------------------------
bool PrivacyConsent::DownloadDue() const {
    float hours = App::Development() ? 0 : AppSettings::Get().remoteConfigHours;
    if (hours == 0) return true;
    int64_t last = std::atoll(Preferences::GetString(lastDownloadKey, "0").c_str()), now = DateTime::Now().ticks;
    return now > last + int64_t(hours * 3600) * DateTime::PerSecond || now < last;           // or the clock was wrong then
}

Routine PrivacyConsent::DownloadRemoteConfig() {
    // Noted before the request, so that a failed one waits for the next time, too.
    Preferences::SetString(lastDownloadKey, std::to_string(DateTime::Now().ticks));
    auto request = WebRequest::Get(StaticConf::CloudflareBaseURL() + "/file/Torvane/remoteConfig/prod/cfg_google.txt");
    request.most = 1u << 20;
    request.Send();
    float waited = 0;
    for (; !request.Done() && waited < NetworkTimeout; waited += Time::unscaledDt) co_await NextFrame();

    const char* outcome = "Updated";
    if (request.Result() == WebResult::Success) {
        RemoteConfigArrived();
        if (request.Text().find_first_not_of(" \t\r\n") == std::string::npos) {
            LogError("RC empty");
            outcome = "Empty";
        } else if (IsWebPage(request.Text())) {                          // of a hotel's login: each "a=b" in it would become a setting
            LogWarning("RC is a web page");
            outcome = "ParsingError";
        } else try { RemoteConfigHelper::Apply(request.Text()); } catch (const std::exception& error) {
            LogError(std::string("RC parsing error ") + error.what());
            outcome = "ParsingError";
        }
    } else if (!request.Done()) {                      // a player without a network is no error: the last settings hold
        LogWarning("RC timeout");
        outcome = "Timeout";
    } else {
        LogWarning("RC download error " + request.Error());
        outcome = "DownloadError";
    }
    RAnalytics::DesignEvents("REMOTECONFIG", outcome);
    request.Abort();
    CheckPrivacyUpdate();
}

// ---- Privacy gate -------------------------------------------------------------------------------------------------------
void PrivacyConsent::CheckPrivacyUpdate() {
    std::string published = RemoteConfigHelper::PrivacyRemoteVersion();
    bool accepted = !m_privacyVersion.empty() && m_privacyVersion == published;
    if (!RemoteConfigHelper::PrivacyShow() || accepted) return LoadIntroScene();
    // A file that arrived only in part has nothing that a player could agree to. The next start asks.
    auto complete = [](const std::string& code) {
        return !RemoteConfigHelper::GetPrivacyText(code).empty() && !RemoteConfigHelper::GetPrivacyAcceptLabel(code).empty();
    };
    std::string code = RemoteConfigHelper::PrivacyLanguageCode(Master::CurrentLanguage);
    if (!complete(code)) code = "EN";
    if (!complete(code)) return LoadIntroScene();
    m_privacyVersion = published;
    m_titleLabel->SetText(RemoteConfigHelper::GetPrivacyTitle(code));
    m_descriptionLabel->SetText(RemoteConfigHelper::GetPrivacyText(code));
    m_linkLabel->SetText(RemoteConfigHelper::GetPrivacyLinkLabel(code));
    m_acceptLabel->SetText(RemoteConfigHelper::GetPrivacyAcceptLabel(code));
    m_privacyPanel->SetActive(true);
}
void PrivacyConsent::GoToPrivacyLink() {
    std::string link = RemoteConfigHelper::GetPrivacyLink(AppSettings::Get().privacyPage);
    if (!link.empty()) m_webView->OpenUrl(link, m_titleLabel->Text());
}
void PrivacyConsent::AcceptPrivacy() {
    Preferences::SetString(acceptedKey, m_privacyVersion);
    Preferences::Save();
    PrivacyAccepted();
    m_privacyPanel->SetActive(false);
    LoadIntroScene();
}

void PrivacyConsent::LoadIntroScene() {
    if (std::exchange(m_introLoadStarted, true)) return;
    BootTimer::Checkpoint("remote_config");
    m_loadingContent->UpdateProgress(0.01f);
    LoadingTransitionCover::Show(0.01f);
    RAnalytics::Initialize();
    LoadingTransitionCover::LoadSceneWithProgress(StaticConf::IntroSceneName);
}

}  // namespace game
