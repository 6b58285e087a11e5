#include "app/static_conf.h"
#include "app/texts/localization.h"
#include "backend/client/server_playfab.h"
#include "backend/client/utils_api.h"
#include "boot/privacy_consent.h"

// Tells the server once how long the start took, step by step: seconds since the program began.
namespace game {

static void TrackLoading() {
    static TrackApplicationLoadingData times;
    static bool sent = false;
    static const auto now = [] { return float(Time::real); };
    Scenes::loaded.Add(nullptr, [](const std::string& scene) {
        if (scene == StaticConf::BootSceneName) times.SplashLoaded = now();
        if (scene == StaticConf::IntroSceneName) times.LoadingLoaded = now();
        auto server = ServerPlayFab::current();
        if (scene != StaticConf::MainMenuSceneName || !server || std::exchange(sent, true)) return;
        times.MenuLoaded = now();
        times.Language = Localization::Instance().CurrentLanguage();
        times.Culture = App::Language();
        server->utilsAPI->SendTrackApplicationLoadingEvent(times);
    });
    Scenes::unloaded.Add(nullptr, [](const std::string& scene) {
        if (scene == StaticConf::BootSceneName) times.SplashUnloaded = now();
        if (scene == StaticConf::IntroSceneName) times.LoadingUnloaded = now();
    });
    PlayFabLoginData::OnLoginSuccess.Add(
        nullptr, [](const LoginResult& login) { times.PlayFabLoginCompleted = now(), times.IsNewPlayer |= login.NewlyCreated; });
    IServer::InitializationSuccess.Add(nullptr, [] { times.PlayerInitialized = now(); });
    PrivacyConsent::RemoteConfigArrived.Add(nullptr, [] { times.RemoteConfigUpdated = now(); });
    PrivacyConsent::PrivacyAccepted.Add(nullptr, [] { times.PrivacyAccepted = now(); });
    Datasets::TablesRead.Add(
        nullptr, [](const TitleData&, bool isPatch) { (isPatch ? times.TitleDataPatchApplied : times.TitleDataRetrieved) = now(); });
}
ENGINE_AT_START((TrackLoading(), true))

}  // namespace game
