#include "app/background_music_manager.h"

#include "app/player_settings.h"

namespace game {

COMPONENT(BackgroundMusicManager)

BackgroundMusicManager& BackgroundMusicManager::Get() {
    if (!instance) throw std::logic_error("Background Music Manager is not in the scene");
    return *instance;
}

void BackgroundMusicManager::OnCreate() {
    audioSource = &node->GetOrAdd<AudioSource>();
    audioSource->priority = 0;
    instance = this;
    musicVolume = RPlayerSettings::MusicVolume;
    musicEnabled = RPlayerSettings::MusicEnabled;
    AudioRadioEnabled = RPlayerSettings::RadioEnabled;
    soundOn = RPlayerSettings::MasterAudioEnabled;
    maxMusicVolume = musicEnabled ? musicVolume : 0;
    state = maxMusicVolume > 0 ? State::Stopped : State::Muted;
    SetCameraListener();
}
void BackgroundMusicManager::SetCameraListener() { AudioListener::volume = soundOn ? 1 : 0; }

// ---- Tracks -------------------------------------------------------------------------------------------------------------
void BackgroundMusicManager::FadeTo(float volume, State then) {
    fadeFrom = audioSource->volume;
    fadeTo = volume;
    fadeStart = Time::real;
    state = then;
}
void BackgroundMusicManager::PlayNext() {
    audioSource->Stop();
    state = State::Muted;
    if (maxMusicVolume <= 0 || audioClips.empty()) return;
    currentClip = nextClip;
    audioSource->clip = audioClips[currentClip];
    audioSource->loop = currentClip >= int(loopClip.size()) || loopClip[currentClip];
    audioSource->volume = 0;
    audioSource->Play();
    FadeTo(maxMusicVolume, State::FadeIn);
}

void BackgroundMusicManager::FadeToMusic(int index) {
    auto& self = Get();
    int last = std::max(int(self.audioClips.size()) - 1, 0);
    if (index < 0 || index > last) {
        LogError("Selected music index out of range");
        index = std::clamp(index, 0, last);
    }
    self.nextClip = index;
    if (self.state == State::Muted || self.state == State::FadeToMute) return;         // it comes when the music is on again
    bool leaving = self.state == State::FadeToOtherClip || self.state == State::FadeToStop;
    if (self.state == State::Stopped) self.PlayNext();
    else if (index != self.currentClip && self.state != State::FadeToOtherClip) self.FadeTo(0, State::FadeToOtherClip);
    else if (index == self.currentClip && leaving) self.FadeTo(self.maxMusicVolume, State::FadeIn);
}
void BackgroundMusicManager::Stop() {
    auto& self = Get();
    if (self.state == State::Muted) self.state = State::Stopped;
    if (self.state != State::Stopped) self.FadeTo(0, State::FadeToStop);
}
void BackgroundMusicManager::Stop(int index) { if (Get().state == State::Playing && Get().currentClip == index) Stop(); }
void BackgroundMusicManager::StopNow() { Get().audioSource->Stop(); }
void BackgroundMusicManager::Pause() { Get().audioSource->Pause(); }
void BackgroundMusicManager::Resume() { Get().audioSource->Resume(); }

// ---- Settings -----------------------------------------------------------------------------------------------------------
void BackgroundMusicManager::SetMusicVolume(float volume) {
    auto& self = Get();
    if (volume == musicVolume) return;
    RPlayerSettings::MusicVolume = musicVolume = volume;
    self.ApplySettings();
}
void BackgroundMusicManager::SetSoundOn(bool on) {
    auto& self = Get();
    if (on == soundOn) return;
    RPlayerSettings::MasterAudioEnabled = soundOn = on;
    self.ApplySettings();
}
void BackgroundMusicManager::SetMusicEnabled(bool on) {
    auto& self = Get();
    RPlayerSettings::MusicEnabled = musicEnabled = on;
    self.ApplySettings();
}
void BackgroundMusicManager::ApplySettings() {
    maxMusicVolume = musicEnabled ? musicVolume : 0;
    SetCameraListener();
    bool on = maxMusicVolume > 0;
    switch (state) {
    case State::FadeIn: if (on) fadeTo = maxMusicVolume; else FadeTo(0, State::FadeToMute); break;
    case State::Playing: if (on) audioSource->volume = maxMusicVolume; else FadeTo(0, State::FadeToMute); break;
    case State::FadeToMute:
        if (on && nextClip == currentClip) FadeTo(maxMusicVolume, State::FadeIn);      // up or down to the new volume
        else if (on) state = State::FadeToOtherClip;
        break;
    case State::Muted: if (on) PlayNext(); break;
    default: break;
    }
}

void BackgroundMusicManager::OnUpdate() {
    if (state == State::Muted || state == State::Stopped) return;
    if (state == State::Playing) {
        bool over = !audioSource->Playing() && audioSource->Position() == 0;           // not just paused: a track without a loop has ended
        if (over) state = State::Stopped;
        return;
    }
    float t = Clamp01(float(Time::real - fadeStart) / (audioSource->loop ? FadeTime : FadeTimeForNotLooping));
    audioSource->volume = Lerp(fadeFrom, fadeTo, t);
    if (state == State::FadeIn ? t < 1 : audioSource->volume > 0) return;
    switch (state) {
    case State::FadeIn: state = State::Playing; break;
    case State::FadeToMute: state = State::Muted; audioSource->Stop(); break;
    case State::FadeToStop: state = State::Stopped; audioSource->Stop(); break;
    case State::FadeToOtherClip: PlayNext(); break;
    default: break;
    }
}

}  // namespace game
