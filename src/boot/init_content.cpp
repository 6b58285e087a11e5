#include "boot/init_content.h"

#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "app/master.h"
#include "app/notifications_manager.h"
#include "app/static_conf.h"
#include "app/texts/text_localized.h"
#include "foundation/boot_timer.h"
#include "app/loading/loading_transition_cover.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "world/rw_main.h"
#include "world/schedule/flight_stats_file_manager.h"

namespace game {

COMPONENT(InitContent, LoadingContent)

void InitContent::ContentWillAppear() {
    LoadingContent::ContentWillAppear();
    UpdateProgress(0.01f);                                               // where the boot scenes left off
}
void InitContent::ContentDidAppear() {
    LoadingTransitionCover::Hide();
    if (uiManager()->GetContentByName(contentName()) == this) Prepare();                 // as the page, not as a picture of it
}

Task<bool> InitContent::LoadTexts() {
    auto& texts = Localization::Instance();
    Source<bool> loaded;
    texts.InitializationSuccess.Once(nullptr, [loaded] { loaded.Set(true); });
    texts.InitializationFailed.Once(nullptr, [loaded] { loaded.Set(false); });
    texts.Initialize();
    return loaded.Result();
}

// False when there is not a single flight. A schedule that can't be fetched is told the player at once.
Task<bool> InitContent::LoadWorld() {
    Source<bool> loaded;
    RW_Main::InitializationSuccess.Once(nullptr, [loaded] { loaded.Set(true); });
    RW_Main::InitializationFailed.Once(nullptr, [loaded] { loaded.Set(false); });
    FlightStatsFileManager::ErrorPopup.Add(this, &InitContent::ShowError);
    try {
        RW_Main::InitAsync();
    } catch (...) {
        LogCaught("InitContent", "LoadWorld");
        loaded.Set(false);
    }
    return loaded.Result();
}

// For a player who stays away.
void InitContent::ScheduleReminders() {
    using Conf = StaticConf::Notifications;
    auto notifications = appContext()->notificationsManager();
    for (int i = 0; notifications && i < int(std::size(Conf::reminderDays)); ++i)
        notifications->ScheduleLocalNotification(Conf::reminderDays[i] * StaticConf::Time::SecondsInDay,
            Localization::Get(LocalizationKeys::Notifications::ReminderDayTitle),
            Localization::Get(LocalizationKeys::Notifications::ReminderDayMessage), Conf::GetReminderNotificationID(i));
}

Task<> InitContent::Prepare() {
    if (auto notifications = appContext()->notificationsManager()) notifications->Initialize();
    SetAdditionalText(LocalizationKeys::DownloadingData);
    UpdateProgressAnimated(0.3f);
    bool ready = co_await LoadTexts();
    if (!Alive()) co_return;
    BootTimer::Checkpoint("localization");
    if (!ready) { ShowError(LocalizationKeys::PopupInitFailure::LocalizationInitError); co_return; }
    ready = co_await LoadWorld();
    if (!Alive()) co_return;
    BootTimer::Checkpoint("world");
    if (!ready) { ShowError(LocalizationKeys::PopupInitFailure::RWMainInitFailed); co_return; }
    PENDING("login and title data");
    SetAdditionalText(LocalizationKeys::Loading);
    UpdateProgressAnimated(0.99f);
    co_await Next(AnimationCompletedOneShot);
    if (!Alive()) co_return;
    UpdateProgress(1);
    ScheduleReminders();
    uiManager()->BackButtonEnabled = true;
    Master::LoadSceneLevelAsync(StaticConf::MainMenuSceneName);
}
void InitContent::ShowError(const std::string& message) {
    uiManager()->ShowPopupContentKey({.title = LocalizationKeys::PopupInitFailure::Title,
        .message = message,
        .positive = LocalizationKeys::PopupInitFailure::Retry,
        .positiveCallback = {this, &InitContent::Retry},
        .layout = PopupMessage::Layout::ERROR,
        .clickableOnBG = false});
}
void InitContent::Retry() { ApplicationContext::current()->Restart(); }

}  // namespace game
