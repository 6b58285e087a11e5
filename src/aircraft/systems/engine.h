#pragma once
#include "aircraft/replay_object.h"

namespace game {

class AircraftBase;
class EnginesManager;
class FuelManager;

// What an engine sounds like: volume and pitch from 0, pan from -1 to 1.
struct EngineNoiseData {
    float volume = 0, pan = 0, pitch = 0;
    void add(const EngineNoiseData& engine);                             // a further one
    FIELDS(volume, pan, pitch)
};

// One engine. It gives at once what is asked; its rotation, heat and pressure follow for the eye and the ear.
class Engine : public ReplayObject {
public:
    INNER_ENUM(EngineState, Off, Started, Broken, Fired)
    INNER_ENUM(EngineStartFailure, None, ToFast, ToLate)
    INNER_ENUM(EngineDisplayState, Off, Starting, Started, Broken, EmptyFuel)

    // Its type
    float balanceFactor = -1;                                            // -1 on the left wing, 1 on the right one
    float maxRPM = 5000, minRPM = 1500;                                  // at full power; idle
    float timeForExplosion = 20;                                         // seconds that it burns
    float starterRotationAccelleration = 1000, starterDifficolty = 1;    // RPM/s; and so much of its speed each second
    Vec3 axis{0, 0, 1};                                                  // of the fan

    // What it does now
    int engineIndex = 0;                                                 // from the left
    float requestPower = 0;                                              // 0 to 1
    float currentRotation = 0, currentN1 = 0, currentTemp = 0;           // RPM; 0 to 1; degrees
    float explosionForce = 5'000'000;                                    // how hard a bang rolls the airplane
    EngineNoiseData lastNoiseData;

    EngineState CurrentEngineState() const { return m_state; }
    void SetState(EngineState newState);
    float Efficency() const { return m_efficency; }                      // its health, 0 to 1: what the oil gauge shows
    void SetEfficency(float value) { m_efficency = Clamp01(value); }
    EngineStartFailure LastEngineStartFailure() const { return m_lastEngineStartFailure; }

    bool EngineSwitch() const { return m_engineSwitch; }
    void SetEngineSwitch(bool on);
    bool StarterRunnig() const { return m_starterRunning; }
    void SetStarterRunnig(bool on);                                      // with the switch on it runs 3 s later
    void StopEngineStart();
    bool AntiFire() const { return m_antiFire; }
    void SetAntiFire(bool on);                                           // the extinguisher: it never runs again
    void initFromState(EngineState newState);                            // at the start of a flight

    float getResultPower();                                              // 0 to 1
    bool isFuelEmpty() const;                                            // of its side
    float getCurrenOil() const { return m_efficency; }
    float getCurrentPSI() const;
    float getCurrentN1() const { return currentN1; }
    float getCurrentTempFactor() const { return currentTemp / getTempScale(); }
    static constexpr float getTempScale() { return 1250; }
    EngineDisplayState engineDisplayState() const;
    EngineNoiseData getNoiseData();

    void BrokeEngine(float amount);                                      // takes so much of its health
    void SmokePuff();
    void FireEngine(bool hasTimeLimit) { FireEngine(1, hasTimeLimit); }  // with one it explodes in the end
    void FireEngine(float force = 1, bool hasTimeLimit = true);
    void FakeBrokeEngine();                                              // only looks so
    void FakeFireEngine();
    void FakeRepairEngine();
    void AlignSmokeEffectState();
    void Stop();                                                         // all its effects
    std::string ToString() const;

    std::shared_ptr<ObjectFrame> RecordReplayFrame() override;
    void SetReplayFrame(const ObjectFrame& Frame) override;
    void InitReplay(const ObjectFrame& Frame) override;
    void InitTimeTravel(const ObjectFrame& frame) override;

protected:
    virtual void StateChanged(EngineState old, EngineState now) {}
    virtual void NotifyEngineStartBegan();
    virtual void NotifyEngineStartEnd();
    virtual void RenderRotation(float rotation, EngineState state);
    void OnCreate() override;
    void OnFixedUpdate() override;
    void OnUpdate() override;                                            // what can be seen of it

    Ref<Node> fan;
    Ref<TrailRenderer> trail;                                            // only where it leaves one
    Ref<ParticleSystem> FireEffect, SmokeEffect, EngineExplosion;
    Ref<AudioSource> engineStartAudioSource;
    std::shared_ptr<AudioClip> runsOut;                                  // when it is switched off
    float randomCompressionAngle = 0;                                    // of the wind in a fan that stands still
    FIELDS(balanceFactor, maxRPM, minRPM, timeForExplosion, starterRotationAccelleration, starterDifficolty, axis, fan, trail, runsOut)

private:
    friend class EnginesManager;
    void PlayEffect(const std::string& name);
    void Puff(const std::string& name, float torque);
    void Roll(float impulse);                                            // the airplane, towards the other wing
    void UpdateTrail(float seenFrom);
    float TargetTemp() const;
    float TargetRotation() const;

    EngineState m_state = EngineState::Off;
    EngineStartFailure m_lastEngineStartFailure = EngineStartFailure::None;
    bool m_antiFire = false, m_engineSwitch = false, m_starterRunning = false, m_engineStartedProc = false, m_isFakeBroken = false;
    bool m_hasATimeLimitFromFire = true;
    double m_timeLimitFromFire = 0;
    float m_efficency = 1, m_starterRunningTime = 0, m_engineStartVolumeTarget = 1, m_lastPitch = 0, m_lastVolume = 0;
    std::string m_lastEventOccuredForReplay;
    Ref<EnginesManager> m_engineManager;
    Ref<AircraftBase> m_aircraft;
    Ref<FuelManager> m_fuelManager;
};

struct ObjectFrameEngine : ObjectFrame {
    Engine::EngineState state = Engine::EngineState::Off;
    float efficency = 1;
    std::string effectName;                                              // since the frame before
    EngineNoiseData noise;
    float currentRotation = 0;
    bool GearBroken = false;                                             // always false
    FIELDS(BASE(ObjectFrame), state, efficency, effectName, noise, currentRotation, GearBroken)
};

// The flames and the smoke of an engine lie down in the wind; the smoke grows with the damage.
class EngineFire : public Component {
protected:
    void OnUpdate() override;
private:
    float m_speedInitial = 0, m_speedVar = 10;                           // m/s; knots for each m/s more
    FIELDS(m_speedInitial, m_speedVar)
};
class EngineSmoke : public Component {
protected:
    void OnCreate() override;
    void OnUpdate() override;
private:
    float m_speedInitial = 5, m_speedVar = 7, m_maxSize = 4, m_trailStartWith = 5, m_trailEndWith = 7; // the last three in metres
    Ref<TrailRenderer> m_trail;
    FIELDS(m_speedInitial, m_speedVar, m_maxSize, m_trailStartWith, m_trailEndWith)
};

// A fan that turns into a blurred disc when the engine runs.
class EngineTurbofan : public Engine {
protected:
    void StateChanged(EngineState old, EngineState now) override;
    void NotifyEngineStartBegan() override;
    void NotifyEngineStartEnd() override;
    void RenderRotation(float rotation, EngineState state) override;
private:
    Ref<Node> m_fanBlured;
    Ref<ParticleSystem> m_engineStartEffect;                             // smoke at the start, if any
    float m_rotationBlurFactor = 1;
    FIELDS(m_fanBlured, m_engineStartEffect, m_rotationBlurFactor)
};

// A propeller, or a fan that is always blurred where pictures have to be quick.
class EngineBlured : public Engine {
protected:
    void RenderRotation(float rotation, EngineState state) override;
private:
    Ref<Node> m_fanBlured, m_fanRear;
    FIELDS(m_fanBlured, m_fanRear)
};

}  // namespace game
