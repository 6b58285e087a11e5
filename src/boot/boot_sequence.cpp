#include "boot/boot_sequence.h"

#include "app/loading/boot_texts.h"
#include "foundation/boot_timer.h"
#include "boot/obb_download.h"
#include "boot/privacy_consent.h"
#include "services/r_analytics.h"

namespace game {

COMPONENT(BootSequence)

const DateTime& BootSequence::CheckDateTimeUtc() {
    static const DateTime start = DateTime::UtcNow();
    return start;
}

void BootSequence::OnCreate() {
    BootTimer::Checkpoint("boot_scene_load");
    CheckDateTimeUtc();
    auto& texts = BootTexts::Get();
    m_popupPanel->SetActive(false);
    m_titleText->SetText(texts.timeTitle);
    m_messageText->SetText(texts.timeMessage);
    m_okText->SetText(texts.timeButton);
    m_okButton->clicked.Add(this, &BootSequence::OnErrorOkClicked);
    m_loadingContent->UpdateProgressAnimated(0.002f, 0.3f);
    RAnalytics::SendFabricSceneChangedEvent();
}
void BootSequence::OnStart() {
    if (StartState::Stuck()) return m_popupPanel->SetActive(true);
    StartState::Advance(StartState::AppStarted);
    m_loadingContent->UpdateProgressAnimated(0.005f, 0.4f);
    m_privacyConsent->node->SetActive(true);
}

}  // namespace game
