#include "app/audio_manager.h"

#include "app/player_settings.h"
#include "ui/application_context.h"
#include "ui/ui_sounds.h"

namespace game {

COMPONENT(AudioManager)
DATA_ASSET(AudioReferences)

ENGINE_AT_START((ApplicationContext::OnMakingFallback.Add(nullptr, [](ApplicationContext::Managers& managers) {
    if (!managers.audio) managers.audio = Instantiate("UI/Audio").Get<AudioManager>();
}), true))

void AudioManager::OnCreate() {
    node->KeepAcrossLoads();
    isMasterAudioActive = RPlayerSettings::MasterAudioEnabled;
    isSfxActive = RPlayerSettings::Sfx;
    isMusicActive = RPlayerSettings::MusicEnabled;
    Apply();
    UISounds::Click.Add(this, &AudioManager::OnClick);
    UISounds::ClickInFlight.Add(this, [this] { PlayFXOneShot(m_audioReferences->m_ingameButtonClick); });
    UISounds::Slide.Add(this, &AudioManager::OnSlide);
}
void AudioManager::OnClick() { PlayFXOneShot(m_audioReferences->m_buttonClick); }
void AudioManager::OnSlide() { PlayFXOneShot(m_audioReferences->m_slide); }

void AudioManager::SetMasterAudioActive(bool active) { RPlayerSettings::MasterAudioEnabled = isMasterAudioActive = active; Apply(); }
void AudioManager::SetFxActive(bool active) { RPlayerSettings::Sfx = isSfxActive = active; Apply(); }
void AudioManager::SetMusicActive(bool active) { RPlayerSettings::MusicEnabled = isMusicActive = active; Apply(); }
void AudioManager::Apply() {
    m_fxAudioSource->SetEnabled(isMasterAudioActive && isSfxActive);
    m_fxLoopsAudioSource->SetEnabled(isMasterAudioActive && isSfxActive);
    m_musicAudioSource->SetEnabled(isMasterAudioActive && isMusicActive);
    m_tempForCrossFade->SetEnabled(isMasterAudioActive);
}

void AudioManager::PlayFXOneShot(const std::shared_ptr<AudioClip>& clip) {
    if (clip && m_fxAudioSource->Enabled()) m_fxAudioSource->PlayOneShot(clip);
}
void AudioManager::PlayFXLoop(const std::shared_ptr<AudioClip>& clip, float volume) { Play(m_fxLoopsAudioSource, clip, volume); }
void AudioManager::PlayMusic(const std::shared_ptr<AudioClip>& clip, float volume) { Play(m_musicAudioSource, clip, volume); }
void AudioManager::Play(Ref<AudioSource> source, const std::shared_ptr<AudioClip>& clip, float volume) {
    if (!source->Enabled()) return;
    if (source->Playing()) return CrossFade(source, clip, volume);
    source->clip = clip;
    source->Play();
}

// ---- Fades ------------------------------------------------------------------------------------------------------------
void AudioManager::CrossFade(Ref<AudioSource> source, const std::shared_ptr<AudioClip>& newClip, float targetVolume) {
    if (source->Playing()) {
        m_tempForCrossFade->clip = source->clip;
        m_tempForCrossFade->loop = source->loop;
        m_tempForCrossFade->volume = source->volume;
        m_tempForCrossFade->Play();
        m_tempForCrossFade->SetPosition(source->Position());
        StartFade(m_tempForCrossFade, source->volume, 0, [this] { m_tempForCrossFade->Stop(); });
    }
    source->clip = newClip;
    source->Play();
    StartFade(source, 0, targetVolume);
}
void AudioManager::FadeOutIn(Ref<AudioSource> source, const std::shared_ptr<AudioClip>& newClip, float targetVolume) {
    StartFade(source, source->volume, 0, [this, source, newClip, targetVolume] {
        source->clip = newClip;
        source->Play();
        StartFade(source, 0, targetVolume);
    });
}
void AudioManager::StartFade(Ref<AudioSource> source, float from, float to, std::function<void()> then) {
    m_fades[source].Stop();
    m_fades[source] = StartRoutine(Fade(source, from, to, std::move(then)));
}
Routine AudioManager::Fade(Ref<AudioSource> source, float from, float to, std::function<void()> then) {
    for (float t = 0; t < m_fadeTimeSec; t += Time::unscaledDt) {
        source->volume = Lerp(from, to, Clamp01(m_fadeCurve.Evaluate(t / m_fadeTimeSec)));
        co_await NextFrame();
    }
    source->volume = to;
    if (then) then();
}

}  // namespace game
