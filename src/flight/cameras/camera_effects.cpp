/*
 * Drives two full-screen camera effects by feeding values from 0 to 1 into a material, frame after
 * frame, and raises events as a run begins and ends. Both start switched off; a start switches the
 * effect on, stops its earlier routine and hands a new one to the persistent runner. Without a
 * material nothing is shown, but timing, states and events go on.
 */
#include "flight/cameras/camera_effects.h"

#include "foundation/jobs/routine_job.h"

namespace game {

COMPONENT(FadeCameraEffect, CameraEffect)
COMPONENT(GameOverCameraEffect, CameraEffect)

static constexpr const char* kLens = "Materials/Camera/Lens";
// A copy, so that the values set here don't reach the loaded material, which others may share.
static std::shared_ptr<Material> OwnLens() { auto shared = Resources::Load<Material>(kLens); return shared ? shared->Copy() : nullptr; }
static Routine Run(Routine routine) { return RoutineJobManager::Instance().GetDefaultPersistentRunner().StartRoutine(std::move(routine)); }

// ---- Covered ----------------------------------------------------------------------------------------------------------------------------
void FadeCameraEffect::OnCreate() {
    material = OwnLens();
    SetEnabled(false);
}
void FadeCameraEffect::Show(float covered) { if (material) material->SetFloat("_Value", m_fadeOutAnimationCurve.Evaluate(covered)); }

void FadeCameraEffect::Start(float seconds, bool cover) {
    SetEnabled(true);
    m_routine.Stop();
    m_routine = Run(Fade(seconds, cover));
}
void FadeCameraEffect::FadeIn(float fadeTime) { Start(fadeTime, false); }
void FadeCameraEffect::FadeOut(float fadeTime) { Start(fadeTime, true); }

Routine FadeCameraEffect::Fade(float seconds, bool cover) {
    m_state = cover ? State::FADING_OUT : State::FADING_IN;
    (cover ? onFadeOutStarted : onFadeInStarted)();
    const double start = Time::now;
    for (;;) {
        const double passed = Time::now - start;
        // With 0 seconds the first turn has part 0 and shows the starting picture for a frame; a
        // later one leaves here.
        if (passed > seconds) break;
        const float part = seconds > 0 ? float(passed) / seconds : 0;
        Show(cover ? part : 1 - part);
        co_await EndOfFrame();
        // The routine can outlast this component, so no member may be touched after the wait
        // before this check.
        if (!Alive()) co_return;
    }
    // The last part in the loop can fall short of 1, so the end value is set outright.
    Show(cover);
    m_state = cover ? State::FADED_OUT : State::FADED_IN;
    if (!cover) SetEnabled(false);
    (cover ? onFadeOutEnded : onFadeInEnded)();
}

void FadeCameraEffect::FadeInImmediately() {
    m_routine.Stop();
    Show(0);
    m_state = State::FADED_IN;
    SetEnabled(false);
}
void FadeCameraEffect::FadeOutImmediately() {
    m_routine.Stop();
    Show(1);
    m_state = State::FADED_OUT;
    SetEnabled(true);
}
void FadeCameraEffect::Dispose() { m_routine.Stop(); }

// ---- Drained ----------------------------------------------------------------------------------------------------------------------------
void GameOverCameraEffect::OnCreate() {
    material = OwnLens();
    SetEnabled(false);
}
void GameOverCameraEffect::Show(float value) {
    if (!material) return;
    material->SetFloat("_GreyscaleValue", value);
    material->SetFloat("_VignettingValue", value);
}
void GameOverCameraEffect::StartEffect(float duration) {
    if (duration <= 0) return;
    SetEnabled(true);
    m_routine.Stop();
    m_routine = Run(Drain(duration));
}
Routine GameOverCameraEffect::Drain(float duration) {
    onStarted();
    for (float t = 0; t <= duration; t += Time::dt) {
        Show(t / duration);
        co_await EndOfFrame();
        if (!Alive()) co_return;
    }
    m_routine = {};
    onEnded();
}
// Once Drain has ended, m_routine is empty: a call then just switches the effect off, without
// onStopped.
void GameOverCameraEffect::StopEffect() {
    if (m_routine.Running()) m_routine.Stop(), onStopped();
    SetEnabled(false);
}

}  // namespace game
