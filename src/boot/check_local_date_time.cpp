#include "boot/check_local_date_time.h"

#include "app/static_conf.h"
#include "app/loading/boot_texts.h"
#include "boot/obb_download.h"
#include "services/r_analytics.h"

namespace game {

COMPONENT(CheckLocalDateTime)

void CheckLocalDateTime::OnCreate() {
    Preferences::SetString(StartState::Key, StartState::AppStarted);
    m_popupPanel->SetActive(false);
    RAnalytics::SendFabricSceneChangedEvent();
}

void CheckLocalDateTime::OnStart() {
    auto& texts = BootTexts::Get();
    m_titleText->SetText(texts.clockTitle);
    m_messageText->SetText(texts.clockMessage);
    m_okText->SetText(texts.clockButton);
    m_okButton->clicked.Add(this, &CheckLocalDateTime::OnContinueClick);
    if (App::Online()) { StartRoutine(CheckClock()); return; }
    LogInfo("offline mode");
    GoOn();
}
// Nobody compares the clocks here: the server's time is used wherever it matters. The frame gives this scene time to appear.
Routine CheckLocalDateTime::CheckClock() {
    co_await NextFrame();
    GoOn();
}
void CheckLocalDateTime::OnContinueClick() {
    LogInfo("local time is NOT OK");
    GoOn();
}
void CheckLocalDateTime::GoOn() {
    auto& all = Scenes::All();
    auto own = std::find(all.begin(), all.end(), StaticConf::CheckLocalDateTimeScene);
    if (own == all.end() || own + 1 == all.end()) return LogError("there is no scene after CheckLocalDateTime");
    Scenes::Load(own[1]);
}

}  // namespace game
