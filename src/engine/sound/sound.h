#pragma once
#include "engine/files/asset.h"
#include "engine/scene/node.h"

#include <functional>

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
// Volume, mute, pitch and loop may change at any time; nothing ever clicks.
class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> clip;
    float volume = 1, pitch = 1;                      // volume 0 to 1
    bool loop = false, mute = false, playOnEnable = false, ignorePause = false;
    int priority = 128;                               // 0 is the most important

    void Play();                                      // from the beginning; nothing happens while the source is disabled
    void PlayOneShot(std::shared_ptr<AudioClip> clip, float volume = 1);
    void Stop();                                      // the one-shots, too
    void Pause();
    void Resume();
    bool Playing() const;                             // not while paused
    float Position() const;                           // seconds
    void SetPosition(float seconds);

    struct Voice;
protected:
    void OnEnable() override;

private:
    std::shared_ptr<Voice> voice_;
    FIELDS(clip, volume, pitch, loop, mute, playOnEnable, ignorePause, priority)
    METHODS(Play, Stop, Pause, Resume)
};

// The ears. Nothing is heard without an enabled one.
class AudioListener : public Component {
public:
    static inline float volume = 1;                   // of everything
    static inline bool pause = false;
    static inline int enabled = 0;                    // how many

protected:
    void OnEnable() override { ++enabled; }
    void OnDisable() override { --enabled; }
};

struct Speakers {
    static inline bool wanted = false;                // else all is played, but nobody hears it: in tests, and for pictures
    static inline std::function<void(const float* samples, size_t count)> overheard;     // stereo, 48,000 a second; only when not wanted
    static void Step();                               // the world calls this once a frame
};

}  // namespace engine
