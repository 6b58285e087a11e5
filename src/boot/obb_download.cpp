#include "boot/obb_download.h"

#include "app/static_conf.h"
#include "foundation/app_utils.h"
#include "ui/popups/popup_content_simple.h"

namespace game {

COMPONENT(OBBDownload)

static constexpr const char *downloadError = "DOWNLOAD ERROR", *storageTitle = "STORAGE WRITE",
    *relaunch = "Download error: please quit and relaunch the application (03)",
    *storageAsk = "Storage write permission could be needed for this app in order to start correctly.",
    *storageDenied = "Storage write permission could be needed in order to start correctly, "
                     "please reactivate it from settings if app doesn't start.";

void OBBDownload::OnStart() {
    AppUtils::ScreenSleepNever();
    StartLoading();
}

Routine OBBDownload::LoadScene() {
    StartState::Advance(StartState::LoadingObb);
    if (std::exchange(m_downloadStarted, true)) co_return;
    StartState::Advance(StartState::LoadingScene);
    auto loading = Scenes::LoadAsync(StaticConf::CheckLocalDateTimeScene, Scenes::Beside);
    float left = m_counter;
    for (; loading->progress < 1 && left > 0; left -= Time::smoothDt) co_await NextFrame();
    if (loading->progress < 1) ShowError(downloadError, relaunch); else CheckCompletion();
}
// The second scene notes that it is there as soon as it is created.
void OBBDownload::CheckCompletion() {
    if (!StartState::Stuck()) return;
    if (!m_expPath.empty()) for (auto& file : Files::List(m_expPath)) Files::Delete(Files::Join(m_expPath, file));
    Preferences::Delete(StartState::Key);
    ShowError(downloadError, relaunch);
}
void OBBDownload::ShowError(const char* title, const char* message) {
    m_popup->ShowString({.title = title, .message = message, .positive = "QUIT", .positiveCallback = {nullptr, [] { App::Quit(); }}});
}

void OBBDownload::CheckPermissionState(PermissionState state) {
    switch (state) {
    case PermissionState::Granted: return StartLoading();
    case PermissionState::ShouldAsk:
        return m_popup->ShowString(
            {.title = storageTitle, .message = storageAsk, .positive = "CONTINUE", .positiveCallback = {this, &OBBDownload::StartLoading}});
    case PermissionState::Denied: return ShowError(storageTitle, storageDenied);
    }
}

}  // namespace game
