#pragma once
#include "engine/engine.h"

namespace game {

// The sounds of the interface.
class AudioReferences : public DataAsset {
public:
    std::shared_ptr<AudioClip> m_buttonClick, m_ingameButtonClick, m_levelup, m_money, m_premiumCollect, m_swoosh, m_slide, m_boxOpens;
    FIELDS(m_buttonClick, m_ingameButtonClick, m_levelup, m_money, m_premiumCollect, m_swoosh, m_slide, m_boxOpens)
};

// Plays the sounds of the interface: effects once, effects in a loop, and music. A source is on when the master switch and its own are;
// what is asked of a source that is off is dropped. Outlives the scenes, with the whole tree it stands in.
class AudioManager : public Component {
public:
    bool isMasterAudioActive = true, isSfxActive = true, isMusicActive = true;
    void SetMasterAudioActive(bool active);
    void SetFxActive(bool active);
    void SetMusicActive(bool active);

    void PlayFXOneShot(const std::shared_ptr<AudioClip>& clip);
    void PlayFXLoop(const std::shared_ptr<AudioClip>& clip, float volume = 1);
    void PlayMusic(const std::shared_ptr<AudioClip>& clip, float volume = 1);
    void CrossFade(Ref<AudioSource> source, const std::shared_ptr<AudioClip>& newClip, float targetVolume);
    void FadeOutIn(Ref<AudioSource> source, const std::shared_ptr<AudioClip>& newClip, float targetVolume);
    void StopFX() { m_fxAudioSource->Stop(); }
    void StopFXLoop() { m_fxLoopsAudioSource->Stop(); }
    void StopMusic() { m_musicAudioSource->Stop(); }
    void PauseMusic() { m_musicAudioSource->Pause(); }
    void ResumeMusic() { m_musicAudioSource->Resume(); }
    const AudioReferences& audioReferences() const { return *m_audioReferences; }

protected:
    void OnCreate() override;

private:
    void Apply();
    void Play(Ref<AudioSource> source, const std::shared_ptr<AudioClip>& clip, float volume);
    void StartFade(Ref<AudioSource> source, float from, float to, std::function<void()> then = {});
    Routine Fade(Ref<AudioSource> source, float from, float to, std::function<void()> then);
    void OnClick();
    void OnSlide();

    std::shared_ptr<AudioReferences> m_audioReferences;
    Ref<AudioSource> m_fxAudioSource, m_fxLoopsAudioSource, m_musicAudioSource, m_tempForCrossFade;
    Curve m_fadeCurve = Curve::EaseInOut(0, 0, 1, 1);
    float m_fadeTimeSec = 0.5f;
    std::map<Ref<AudioSource>, Routine> m_fades;                          // one a source: a new one takes over from the old
    FIELDS(m_audioReferences, m_fxAudioSource, m_fxLoopsAudioSource, m_musicAudioSource, m_tempForCrossFade, m_fadeCurve, m_fadeTimeSec)
};

}  // namespace game
