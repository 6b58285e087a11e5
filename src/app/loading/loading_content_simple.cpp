#include "app/loading/loading_content_simple.h"

#include "app/loading/boot_texts.h"

namespace game {

COMPONENT(LoadingContentSimple)

void LoadingContentSimple::OnCreate() {
    Show(0);
    if (m_loadingText) m_loadingText->SetText(BootTexts::Get().loading);
}
void LoadingContentSimple::Show(float fill) {
    m_fill = fill;
    if (m_imageToFill) m_imageToFill->SetFillAmount(fill);
    if (m_windows) m_windows->Show(fill);
    if (m_percent) m_percent->SetText(Format("{0:0}%", fill * 100));
}
void LoadingContentSimple::UpdateProgress(float progress) { Show(Clamp01(progress)); }
void LoadingContentSimple::UpdateProgressAnimated(float progress, float duration) {
    m_currentFillRoutine.Stop();
    m_currentFillRoutine = StartRoutine(FillImage(Clamp01(progress), duration));
}
Routine LoadingContentSimple::FillImage(float progress, float duration) {
    float from = m_fill;
    double start = Time::now;
    if (duration > 0 && std::abs(progress - from) > EPSILON) {
        for (float t = 0; t < 1;) {
            t = float((Time::now - start) / duration);
            Show(Lerp(from, progress, Clamp01(t)));
            co_await EndOfFrame();
        }
    }
    Show(progress);
    AnimationCompletedOneShot();
}

}  // namespace game
