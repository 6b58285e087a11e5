#pragma once
#include "app/loading/i_update_progress.h"
#include "app/loading/loading_windows.h"
#include "ui/animators/graphic_animators.h"
#include "ui/ui_content.h"

namespace game {

class TextLocalized;

// The flight that waits behind the loading page.
struct ILoadedLevel {
    virtual ~ILoadedLevel() = default;
    virtual bool Started() const = 0;
    virtual void Resume() = 0;
    virtual void StartMission() = 0;                                     // with the cockpit's controls on
};

// The loading page: how far it is, what it is doing, and a tip for the wait.
class LoadingContent : public UIContent, public IUpdateProgress {
public:
    static inline Ref<ILoadedLevel> ActiveLevel;

    void UpdateProgress(float value) override;                           // at once
    void UpdateProgressAnimated(float value);
    void SetAdditionalText(const std::string& key);                      // what is being done; stays a moment. Empty: clears it
    void SetLoadingInfo(const std::string& info);                        // a short mark behind that text, for bug reports
    void Completed() override;                                           // the flight begins
    Event<> AnimationCompletedOneShot;                                   // for `Once`: the bar has arrived

protected:
    void ContentDidLoad() override;
    void ContentWillAppear() override;
    void ContentWillDisappear() override;
    void OnUpdate() override;

private:
    void OnAnimationCompleted(UISceneAnimator&) { AnimationCompletedOneShot(); }
    void HandleLoginSuccess(const std::string& id);
    void SetTexts();
    void SetPendingText();
    Routine KeepText();

    static constexpr float COMPLETED_PROGRESS = 0.99f;                   // beyond it the bar jumps to full
    Ref<TextLocalized> m_loadingText, m_additionalLoadingText, m_tipText;
    Ref<ImageFillAmountAnimator> m_progressImageAnimator;
    Ref<LoadingWindows> m_windows;
    Ref<Label> m_percent, m_playFabIDText;
    float m_minAdditionalLoadingTextTime = 0.7f, m_currentAdditionalLoadingTextTime = 0;       // seconds
    bool m_routineStarted = false, m_hideAdditionalLoading = false;
    std::string m_pendingAdditionalTextKey;
    int m_shownPercent = -1;
    FIELDS(m_loadingText, m_additionalLoadingText, m_tipText, m_progressImageAnimator, m_windows, m_percent, m_playFabIDText,
        m_minAdditionalLoadingTextTime)
};

}  // namespace game
