#pragma once
#include "engine/ui_kit.h"
#include "app/loading/loading_windows.h"

namespace game {

// A bare progress bar for the first scenes: needs neither texts nor pages.
class LoadingContentSimple : public Component {
public:
    void UpdateProgress(float progress);                                 // 0 to 1, at once
    void UpdateProgressAnimated(float progress, float duration = DEFAULT_DURATION);
    Event<> AnimationCompletedOneShot;                                   // for `Once`: the bar has arrived

protected:
    void OnCreate() override;

private:
    static constexpr float DEFAULT_DURATION = 2, EPSILON = 0.01f;        // seconds; smaller steps jump
    Routine FillImage(float progress, float duration);
    void Show(float fill);

    Ref<Label> m_loadingText, m_percent;
    Ref<Image> m_imageToFill;
    Ref<LoadingWindows> m_windows;
    Routine m_currentFillRoutine;
    float m_fill = 0;
    FIELDS(m_loadingText, m_percent, m_imageToFill, m_windows)
};

}  // namespace game
