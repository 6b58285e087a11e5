#pragma once
#include "engine/engine.h"

namespace game {

class Wheel;

// The engines, as they sound from where the player's ears are: a few loops at one pitch, blended by power, view and distance.
class EngineSound : public Component {
public:
    float pitch = 1, volume = 0;                                         // of all loops; 0 to 1
    float power = 0;                                                     // 0 idle, 1 full
    float reversed = 1;                                                  // what reversers make of the pitch, which has it already
    void SetPan(float pan);                                              // the side that is louder: -1 left, 1 right

    void Play();
    void Stop();
    bool Playing() const { return m_playing; }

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
    float Pace() const;
    std::vector<Layer> m_layers;
    // Propellers hardly change their speed. Theirs is the pitch in idle and at full power; without one engines follow `pitch`.
    Vec2 m_paces{0};
    bool m_playing = false;
    FIELDS(m_layers, m_paces)
};

// What else an airplane lets its pilots hear: tyres and the water below them, brakes, reversers, rain on the glass, the hum of the cabin,
// what rattles in rough air, a touchdown.
class AirframeSound : public Component {
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    void OnTouchedDown();
    void OnWheelBroke(Wheel& wheel);
    void Once(const std::shared_ptr<AudioClip>& clip);
    Ref<AudioSource> m_tyres, m_spray, m_brakes, m_reverser, m_rain, m_cabin, m_rattle, m_touchdown;
    std::vector<std::shared_ptr<AudioClip>> m_touchdowns;                // for 2, 4 and 8 m/s
    std::shared_ptr<AudioClip> m_tyreBurst, m_reverserMove;
    bool m_reversed = false;
    double m_burst = -1;                                                 // when the last tyre did that was heard
    FIELDS(m_tyres, m_spray, m_brakes, m_reverser, m_rain, m_cabin, m_rattle, m_touchdown, m_touchdowns, m_tyreBurst, m_reverserMove)
};

}  // namespace game
