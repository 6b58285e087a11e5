#include "app/loading/loading_content.h"

#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "app/texts/text_localized.h"
#include "app/loading/boot_texts.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(LoadingContent, UIContent)

void LoadingContent::ContentDidLoad() {
    if (m_progressImageAnimator) m_progressImageAnimator->AnimationCompleted.Add(this, &LoadingContent::OnAnimationCompleted);
}
void LoadingContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    HandleLoginSuccess(appContext()->isServerPlayfabInitialized() ? appContext()->server()->CurrentPlayer().accountId : "");
    PlayFabLoginData::OnLoginSuccessId.Add(this, &LoadingContent::HandleLoginSuccess);
    uiManager()->HideFullScreenActivityIndicator();
    node->SetLast();
    m_routineStarted = false;                                             // it ended when the page was switched off
    if (Localization::Instance().IsInitialized()) return SetTexts();
    Localization::Instance().InitializationSuccess.Add(this, &LoadingContent::SetTexts);
    if (m_loadingText) m_loadingText->SetText(BootTexts::Get().loading);
}
void LoadingContent::ContentWillDisappear() {
    UIContent::ContentWillDisappear();
    Localization::Instance().InitializationSuccess.Remove(this, &LoadingContent::SetTexts);
    Localization::Instance().InitializationSuccess.Remove(this, &LoadingContent::SetPendingText);
    PlayFabLoginData::OnLoginSuccessId.Remove(this, &LoadingContent::HandleLoginSuccess);
}
void LoadingContent::HandleLoginSuccess(const std::string& id) { if (m_playFabIDText) m_playFabIDText->SetText(id); }
void LoadingContent::SetTexts() {
    Localization::Instance().InitializationSuccess.Remove(this, &LoadingContent::SetTexts);
    if (m_loadingText) m_loadingText->SetKey(LocalizationKeys::Loading);
    if (!m_tipText) return;
    m_tipText->SetKey(LocalizationKeys::Tips::GetRandomTipKey());
    m_tipText->node->SetActive(true);
}

// ---- What is being done -------------------------------------------------------------------------------------------------
void LoadingContent::SetAdditionalText(const std::string& key) {
    if (!Alive() || !m_additionalLoadingText) return;
    if (key.empty()) {
        if (m_currentAdditionalLoadingTextTime > 0) m_hideAdditionalLoading = true; else m_additionalLoadingText->SetText("");
        return;
    }
    if (!Localization::Instance().IsInitialized()) {
        m_pendingAdditionalTextKey = key;
        Localization::Instance().InitializationSuccess.Add(this, &LoadingContent::SetPendingText);
        return;
    }
    m_additionalLoadingText->SetKey(key);
    m_hideAdditionalLoading = false;
    m_currentAdditionalLoadingTextTime = m_minAdditionalLoadingTextTime;
    if (Running() && !std::exchange(m_routineStarted, true)) StartRoutine(KeepText());
}
void LoadingContent::SetPendingText() {
    Localization::Instance().InitializationSuccess.Remove(this, &LoadingContent::SetPendingText);
    if (auto key = std::exchange(m_pendingAdditionalTextKey, {}); !key.empty()) SetAdditionalText(key);
}
Routine LoadingContent::KeepText() {
    while ((m_currentAdditionalLoadingTextTime -= Time::smoothDt) > 0) co_await EndOfFrame();
    m_routineStarted = false;
    if (std::exchange(m_hideAdditionalLoading, false)) SetAdditionalText("");
}
void LoadingContent::SetLoadingInfo(const std::string& info) {
    if (!m_additionalLoadingText) return;
    std::string mark = std::to_string(int32_t(TextHash(info.data(), info.size()))), text = m_additionalLoadingText->GetText();
    LogInfo("==============================\n" + info + " > #" + mark + "\n==============================");
    if (auto old = text.rfind(" ("); old != text.npos) text.resize(old);
    m_additionalLoadingText->SetText(text + " (PACK #" + mark + ")");
}

// ---- How far it is ------------------------------------------------------------------------------------------------------
void LoadingContent::UpdateProgress(float value) {
    if (!m_progressImageAnimator) return;
    m_progressImageAnimator->StopAnimation();
    m_progressImageAnimator->SetCurrentFillAmount(value);
}
void LoadingContent::UpdateProgressAnimated(float value) {
    if (!m_progressImageAnimator) return;
    if (value > COMPLETED_PROGRESS) return UpdateProgress(1);
    m_progressImageAnimator->Set(m_progressImageAnimator->currentAmount(), value);
    m_progressImageAnimator->StartAnimation();
}
void LoadingContent::OnUpdate() {
    float progress = m_progressImageAnimator ? m_progressImageAnimator->currentAmount() : 0;
    if (m_windows) m_windows->Show(progress);
    if (int percent = int(progress * 100); m_percent && std::exchange(m_shownPercent, percent) != percent)
        m_percent->SetText(Format(Culture::Device(), "{0:P0}", percent / 100.f));
}

void LoadingContent::Completed() {
    if (!ActiveLevel) return LogError("Level.ActiveLevel is null at LoadingContent Completed");
    bool started = ActiveLevel->Started();
    if (!started) ActiveLevel->StartMission();
    HideAndUnload();
    if (started) ActiveLevel->Resume();
}

}  // namespace game
