#include "aircraft/sounds/audio_radio.h"
#include "app/background_music_manager.h"
#include "app/master.h"

namespace game {

COMPONENT(AudioRadio)

static constexpr float behindVoices = 0.1f;                              // volume of the chatter
static float WhenOn(float volume) { return BackgroundMusicManager::AudioRadioEnabled ? volume : 0; }

void AudioRadio::OnCreate() {
    instance = this;
    audioSource = node->Get<AudioSource>();
    Master::PausedChanged.Add(this, &AudioRadio::OnPausedChanged);
    SetEnabled(false);
}
void AudioRadio::OnStart() { audioSource->volume = WhenOn(1); }
void AudioRadio::OnPausedChanged() {
    if (!commAudioSourcePlaying) return;
    if (Master::Paused()) commAudioSource->Pause(); else commAudioSource->Resume();
}

void AudioRadio::StartRadioComm() {
    commAudioSource->volume = WhenOn(commAudioSourceVolume);
    commAudioSource->Play();
    if (commAudioSource->clip) commAudioSource->SetPosition(Random::Shared().Range(0.f, commAudioSource->clip->length));
    commAudioSourcePlaying = true;
}
void AudioRadio::AddAudioMessage(const std::string& message) {
    if (audioSource->Playing()) SecondaryMessage = message; else Say(message);
}
void AudioRadio::AddAudioOkMessage() {
    if (Master::GameState != eGameState::PLAYING || audioSource->Playing() || OkMessages.empty()) return;
    Say(OkMessages[size_t(Random::Shared().Range(0, int(OkMessages.size())))]);
}
void AudioRadio::Say(const std::string& message) {
    audioSource->clip = Resources::Load<AudioClip>("Audio/" + message);
    audioSource->volume = WhenOn(1);
    audioSource->Play();
    commAudioSource->volume = WhenOn(behindVoices);
    SetEnabled(true);
}
void AudioRadio::OnUpdate() {
    if (audioSource->Playing()) return;
    if (!SecondaryMessage.empty()) return Say(std::exchange(SecondaryMessage, {}));
    commAudioSource->volume = WhenOn(commAudioSourceVolume);
    SetEnabled(false);
}

}  // namespace game
