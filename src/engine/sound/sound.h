#pragma once
#include "engine/files/asset.h"
#include "engine/scene/node.h"

namespace engine {

// A sound, from an Opus file. Long ones are decoded while they play.
class AudioClip : public Asset {
public:
    float length = 0;                                 // seconds
    int channels = 1;
    struct Data;
    std::shared_ptr<Data> data;
};

// Plays one clip at a time, and any number of one-shots. Without a sound card everything works, silently.
class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> clip;
    float volume = 1, pitch = 1;                      // volume 0 to 1
    bool loop = false, mute = false, playOnEnable = false, ignorePause = false;
    int priority = 128;                               // 0 is the most important

    void Play();
    void PlayOneShot(std::shared_ptr<AudioClip> clip, float volume = 1);
    void Stop();
    void Pause();
    void Resume();
    bool Playing() const;
    float Position() const;                           // seconds
    void SetPosition(float seconds);

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    struct Voice;
    std::shared_ptr<Voice> voice_;
    FIELDS(clip, volume, pitch, loop, mute, playOnEnable, ignorePause, priority)
    METHODS(Play, Stop, Pause, Resume)
};

// The ears. What matters is whether there is an enabled one, and the volume of everything.
class AudioListener : public Component {
public:
    static inline float volume = 1;
    static inline bool pause = false;
};

}  // namespace engine
