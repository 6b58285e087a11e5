#pragma once
#include "engine/engine.h"

namespace game {

// Covers the picture and uncovers it again: cuts between scenes. In game time; it goes on while its camera is switched off.
class FadeCameraEffect : public CameraEffect {
public:
    INNER_ENUM(State, FADED_IN, FADED_OUT, FADING_IN, FADING_OUT)        // in: the picture is seen; out: it is covered
    // an end never comes for a fade that another one replaced
    Event<> onFadeInStarted, onFadeInEnded, onFadeOutStarted, onFadeOutEnded;

    void FadeIn(float fadeTime);                                         // seconds
    void FadeOut(float fadeTime);
    void FadeInImmediately();
    void FadeOutImmediately();
    void Dispose();                                                      // a running fade stops where it is
    State state() const { return m_state; }

protected:
    void OnCreate() override;

private:
    Routine Fade(float seconds, bool cover);
    void Start(float seconds, bool cover);
    void Show(float covered);                                            // 0 to 1
    Curve m_fadeOutAnimationCurve = Curve::EaseInOut(0, 0, 1, 1);
    State m_state = State::FADED_IN;
    Routine m_routine;                                                   // on a runner of its own, also while this is off
    FIELDS(m_fadeOutAnimationCurve)
};

// Takes the colours away and darkens the corners, over the length of a crash.
class GameOverCameraEffect : public CameraEffect {
public:
    Event<> onStarted, onStopped, onEnded;

    void StartEffect(float duration);                                    // seconds of game time; nothing for none
    void StopEffect();

protected:
    void OnCreate() override;

private:
    Routine Drain(float duration);
    void Show(float value);
    Routine m_routine;                                                   // on a runner of its own, also while this is off
};

}  // namespace game
