/*
 * Plays one music track at a time through a single audio source and fades between them with a
 * small state machine. The calls only note a target volume, a start time and a state; OnUpdate
 * moves the volume and makes the next step once the fade is over. Changed settings are stored
 * first and then brought into the running state by ApplySettings. OnCreate must have run before
 * the calls that go through Get.
 */
#include "ui/background_music_manager.h"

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
    // Muted rather than Stopped: a track asked for now is only noted in nextClip, and starts when
    // the volume comes back.
    state = maxMusicVolume > 0 ? State::Stopped : State::Muted;
    SetCameraListener();
}
// Sound off turns the listener down and leaves the state and the fades of the music running.
void BackgroundMusicManager::SetCameraListener() { AudioListener::volume = soundOn ? 1 : 0; }

// ---- Tracks -------------------------------------------------------------------------------------------------------------
void BackgroundMusicManager::SetClip(int index) {
    currentClip = index;
    if (audioClips.empty()) return;
    audioSource->clip = audioClips[index];
    // A clip without an entry in loopClip loops: with the one entry false, clip 0 plays once and
    // clip 1 repeats.
    audioSource->loop = index >= int(loopClip.size()) || loopClip[index];
}
void BackgroundMusicManager::PlayTrack(int index) {
    audioSource->Stop();
    SetClip(index);
    audioSource->volume = 0;
    fadeFrom = 0;
    fadeTo = maxMusicVolume;
    fadeStart = Time::real;
    audioSource->Play();
    state = State::FadeIn;
}
void BackgroundMusicManager::FadeOut(State then) {
    // From the volume of this moment, so that breaking off a fade-in halfway makes no jump.
    fadeFrom = audioSource->volume;
    fadeTo = 0;
    fadeStart = Time::real;
    state = then;
}

void BackgroundMusicManager::FadeToMusic(int index) {
    auto& self = Get();
    int last = std::max(int(self.audioClips.size()) - 1, 0);
    if (index < 0 || index > last) {
        LogError("Selected music index out of range");
        // With three clips, 5 becomes 2 and -1 becomes 0.
        index = std::clamp(index, 0, last);
    }
    if (self.state == State::Stopped) return self.PlayTrack(index);
    if (index == self.currentClip) return;
    // Noted in every remaining state: a fade to another clip that is already running picks up the
    // latest number when it ends.
    self.nextClip = index;
    if (self.state == State::FadeIn || self.state == State::Playing || self.state == State::FadeToStop) self.FadeOut(State::FadeToOtherClip);
}
void BackgroundMusicManager::Stop() { Get().FadeOut(State::FadeToStop); }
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
    // Only the target moves, not the start time: halfway up to 1, a new target of 0.5 takes the
    // volume from 0.5 to 0.25.
    case State::FadeIn: fadeTo = maxMusicVolume; break;
    case State::FadeToMute:
        if (!on) break;
        fadeFrom = audioSource->volume;                                  // up or down to the new volume, and on from there
        fadeTo = maxMusicVolume;
        fadeStart = Time::real;
        state = State::FadeIn;
        break;
    case State::Muted: if (on) PlayTrack(nextClip); break;
    // Muted starts again from nextClip, so the present track has to be put there before the fade.
    case State::Playing: if (on) audioSource->volume = maxMusicVolume; else { nextClip = currentClip; FadeOut(State::FadeToMute); } break;
    default: break;
    }
}

void BackgroundMusicManager::OnUpdate() {
    // No fade runs in these states, and the times and volumes of the last one must not be applied
    // again.
    if (state == State::Muted || state == State::Playing || state == State::Stopped) return;
    float t = Clamp01(float(Time::real - fadeStart) / (audioSource->loop ? FadeTime : FadeTimeForNotLooping));
    audioSource->volume = std::max(Lerp(fadeFrom, fadeTo, t), 0.0f);
    if (t < 1) return;
    switch (state) {
    // The target may have dropped to zero during the fade; then it ends muted, with the source
    // stopped.
    case State::FadeIn: state = maxMusicVolume > 0 ? State::Playing : State::Muted; if (maxMusicVolume <= 0) audioSource->Stop(); break;
    case State::FadeToMute: state = State::Muted; audioSource->Stop(); break;
    case State::FadeToStop: state = State::Stopped; audioSource->Stop(); break;
    // The new track begins only after the old one is silent, with a fade-in of its own.
    case State::FadeToOtherClip: PlayTrack(nextClip); break;
    default: break;
    }
}

}  // namespace game
