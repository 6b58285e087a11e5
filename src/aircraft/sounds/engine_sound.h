#pragma once
#include "engine/engine.h"

namespace game {

class Wheel;

// Sets a loop's volume and pitch, and plays it only while somebody can hear it.
void Hear(AudioSource* loop, float volume, float pitch = 1);

// The engines, as they sound from where the player's ears are: a few loops at one pitch, blended by power, view and distance.
class EngineSound : public Component {
public:
    float pitch = 1, volume = 0;                                         // of all loops; 0 to 1
    float power = 0;                                                     // 0 idle, 1 full
    void SetPan(float pan);                                              // the side that is louder: -1 left, 1 right

    void Play();
    void Stop();
    bool Playing() const { return playing; }

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    struct Layer {
        Ref<AudioSource> source;
        bool inside = false, far = false;                                // heard in the cockpit; from far away
        bool steady = false;                                             // keeps its own pitch
        // the power at which it begins and is there; is there and has ended
        Vec2 up{-2, -1}, down{2, 3};
        float level = 1;
        FIELDS(source, inside, far, steady, up, down, level)
    };
    std::vector<Layer> layers;
    bool playing = false;
    FIELDS(layers)
};

// What else an airplane lets its pilots hear: tyres, brakes, reversers, rain on the glass, the hum of the cabin, what rattles in rough air,
// a touchdown.
class AirframeSound : public Component {
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    void OnTouchedDown();
    void OnWheelBroke(Wheel& wheel);
    void Once(const std::shared_ptr<AudioClip>& clip);
    Ref<AudioSource> tyres, brakes, reverser, rain, cabin, rattle, touchdown;
    std::vector<std::shared_ptr<AudioClip>> touchdowns;                  // for 2, 4 and 8 m/s
    std::shared_ptr<AudioClip> tyreBurst, reverserMove;
    bool reversed = false;
    // when the last tyre did: those that break together are heard as one
    double burst = -1;
    FIELDS(tyres, brakes, reverser, rain, cabin, rattle, touchdown, touchdowns, tyreBurst, reverserMove)
};

}  // namespace game
