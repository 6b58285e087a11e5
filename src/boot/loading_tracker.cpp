#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "backend/client/server_playfab.h"
#include "backend/client/utils_api.h"
#include "boot/privacy_consent.h"
#include "foundation/logger.h"

// Tells the server once how long the start took, step by step: seconds since the program began.
namespace game {

namespace { struct LoadingTracker {}; }
LOG_SETTINGS(LoadingTracker, "LoadingTracker", "#1F8DF1")

template<class T, class V> static void Note(const char* step, T& noted, const V& value) {
    noted = value;
    LogInfo<LoadingTracker>(Format("{0} : {1}", step, value));
}
static void Now(const char* step, auto& noted) { Note(step, noted, float(Time::real)); }

static void TrackLoading() {
    static TrackApplicationLoadingData times;
    static bool sent = false;
    Scenes::loaded.Add(nullptr, [](const std::string& scene) {
        if (scene == StaticConf::BootSceneName) Now("SplashLoaded", times.SplashLoaded);
        if (scene == StaticConf::IntroSceneName) Now("LoadingLoaded", times.LoadingLoaded);
        auto server = ServerPlayFab::current();
        if (scene != StaticConf::MainMenuSceneName || !server || std::exchange(sent, true)) return;
        Now("MenuLoaded", times.MenuLoaded);
        Note("Language", times.Language, Localization::Instance().CurrentLanguage());
        Note("Culture", times.Culture, App::Language());
        server->utilsAPI->SendTrackApplicationLoadingEvent(times);
    });
    Scenes::unloaded.Add(nullptr, [](const std::string& scene) {
        if (scene == StaticConf::BootSceneName) Now("SplashUnloaded", times.SplashUnloaded);
        if (scene == StaticConf::IntroSceneName) Now("LoadingUnloaded", times.LoadingUnloaded);
    });
    PlayFabLoginData::OnLoginSuccess.Add(nullptr, [](const LoginResult& login) {
        Now("PlayFabLoginCompleted", times.PlayFabLoginCompleted);
        if (login.NewlyCreated) Note("IsNewPlayer", times.IsNewPlayer, true);
    });
    IServer::InitializationSuccess.Add(nullptr, [] { Now("PlayerInitialized", times.PlayerInitialized); });
    PrivacyConsent::RemoteConfigArrived.Add(nullptr, [] { Now("RemoteConfigUpdated", times.RemoteConfigUpdated); });
    PrivacyConsent::PrivacyAccepted.Add(nullptr, [] { Now("PrivacyAccepted", times.PrivacyAccepted); });
    Datasets::TablesRead.Add(nullptr, [](const TitleData&, bool isPatch) {
        if (isPatch) Now("TitleDataPatchApplied", times.TitleDataPatchApplied); else Now("TitleDataRetrieved", times.TitleDataRetrieved);
    });
}
ENGINE_AT_START((TrackLoading(), true))

}  // namespace game
