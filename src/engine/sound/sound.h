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
// Volume, mute, pitch, pan and loop may change at any time; nothing ever clicks.
class AudioSource : public Component {
public:
    std::shared_ptr<AudioClip> clip;
    float volume = 1, pitch = 1;                      // volume 0 to 1
    float pan = 0;                                    // -1 left to 1 right
    bool loop = false, mute = false, playOnEnable = false, ignorePause = false;
    int priority = 128;                               // 0 is the most important

    bool placed = false;                              // in the world: heard from where its node is
    // metres: up to there it is at its loudest, at twice that half as loud; nothing from `far` on
    float near = 10, far = 3000;
    float doppler = 1;                                // how much it sounds higher while it comes closer; 1 as in life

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
    FIELDS(clip, volume, pitch, pan, loop, mute, playOnEnable, ignorePause, priority, placed, near, far, doppler)
    METHODS(Play, Stop, Pause, Resume)
};

// The ears. Nothing is heard without an enabled one; of several, the last one enabled counts.
class AudioListener : public Component {
public:
    bool here = false;                                // they are at its own node, not at the main camera
    static inline float volume = 1;                   // of everything
    static inline bool pause = false;
    static AudioListener* Current() { return all_.empty() ? nullptr : all_.back(); }
    FIELDS(here)

protected:
    void OnEnable() override { all_.push_back(this); }
    void OnDisable() override { std::erase(all_, this); }
private:
    static inline std::vector<AudioListener*> all_;
};

struct Speakers {
    static inline bool wanted = false;                // else all is played, but nobody hears it: in tests, and for pictures
    static inline std::function<void(const float* samples, size_t count)> overheard;     // stereo, 48,000 a second; only when not wanted
    static void Step();                               // the world calls this once a frame
};

}  // namespace engine
