#pragma once
#include "engine/engine.h"
#include "engine/draw/camera.h"
#include "engine/sound/sound.h"

namespace game {

// Rain, snow and storm around the airplane. At most one of them runs.
class RW_WeatherEvents : public Component {
public:
    bool IsRaining = false, IsSnowing = false, IsStorming = false;

    void RainStart();
    void SnowStart();
    void StormStart();
    void EventsEnd();
    void StartThunder();
    void InitReplay() {}                               // drops are where they are: nothing has to be cleared

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void ScheduleThunder();
    Vec3 Strike();                                     // a bolt between clouds and ground, somewhere ahead: the way to its foot
    Routine Thunder(float far);                        // of a bolt so many metres away
    void Fall(const Ref<MeshRenderer>& drops, Vec3 way);                 // m/s
    Ref<MeshRenderer> m_rain, m_storm, m_snow;         // boxes of drops that stay around the camera; a storm has those of rain, too
    Vec3 m_fallen{0};                                  // metres
    void FeelSpeed();
    Vec3 m_eye{0}, m_past{0};                          // where the camera was, and how fast it goes: m/s
    void LetRainBeHeard();
    Ref<AudioSource> m_thunderAudio, m_rainAudio;      // rain as it sounds outside: an airplane's windows have their own
    std::shared_ptr<AudioClip> m_nearThunder, m_farThunder;              // a clap, and a long roll
    bool m_thunder = false;
    float m_thunderTime = 0;                           // seconds left of a flash
    Ref<MeshRenderer> m_bolt;
    FIELDS(m_rain, m_storm, m_snow, m_thunderAudio, m_rainAudio, m_nearThunder, m_farThunder)
};

// Rains, with thunder, wherever the airplane is not far above the clouds' base. The cockpit's windows ask it.
class RainFollow : public Component {
public:
    static inline Ref<RainFollow> instance;
    bool IsRaining = false;
    void startThunder();
protected:
    void OnCreate() override { instance = this; }
    void OnUpdate() override;
private:
    Ref<AudioSource> m_rainAudio, m_thunderAudio;
    Ref<MeshRenderer> m_drops;
    float m_AngleForVelocity = 45;                     // degrees, by which it leans at 150 m/s
    bool m_thunder = false, m_falls = false;
    float m_thunderTime = 0;
    FIELDS(m_rainAudio, m_thunderAudio, m_drops, m_AngleForVelocity)
};

// What lies on the ground only while it is wet: it comes and goes within ten seconds.
class WetDecal : public Component {
public:
    void check();
    void updateWet();
protected:
    void OnStart() override;
    void OnUpdate() override;
private:
    float m_wetFactor = 0, m_wetFactorStart = 0, m_wetFactorTarget = 0;
    bool m_isUpdating = false;
    float m_elapsed = 0;
};

}  // namespace game
