#pragma once
#include "aircraft/systems/damages_manager.h"
#include "aircraft/systems/engines_manager.h"
#include "flight/steps/level_step.h"

namespace game {

// Engines: started, stopped, burning, broken. They count from 0, from the left.

// Until that engine runs. It tells the pilot what he does wrong.
class LevelStep_EngineOneStart : public LevelStep {
public:
    LevelStep_EngineOneStart(Message message, int engine, std::string control = {}, std::string verb = {}, Pool pool = {});
    void checkForOtherSolicitMessage() override;
    void StopTutorial() override;                                        // "Tutorial_...": a control of its own, made for this step only
    bool isAccomplished() override;
private:
    int m_engineIndex;
    Pool m_wrongTime_Low, m_wrongTime_high, m_engineOn;
};
class LevelStep_EngineStartAll : public LevelStep {
public:
    explicit LevelStep_EngineStartAll(Message message, bool showPowerAlert = true, bool showSolicit = true);
    void checkForOtherSolicitMessage() override;
    bool isAccomplished() override;
private:
    Pool m_noPower;
};
// Until none of the first four runs.
class LevelStep_EnginesNoStart : public LevelStep {
public:
    using LevelStep::LevelStep;
    bool isAccomplished() override;
};
class LevelStep_EngineOffAll : public LevelStep {
public:
    using LevelStep::LevelStep;
    bool isAccomplished() override;
};
// Until its switch is on, or off.
class LevelStep_EngineOneSwitch : public LevelStep {
public:
    LevelStep_EngineOneSwitch(Message message, int engine, bool engineOn, std::string control = {}, std::string verb = {}, Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)),
          m_engineIndex(engine), m_enigneOn(engineOn) {}
    bool isAccomplished() override;
private:
    int m_engineIndex;
    bool m_enigneOn;
};
// Until no more than that thrust is asked of it, 0 to 1.
class LevelStep_EngineDown : public LevelStep {
public:
    LevelStep_EngineDown(Message message, int engine, float power, std::string control = {}, std::string verb = {}, Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)),
          m_engineIndex(engine), m_enginePower(power) {}
    bool isAccomplished() override;
private:
    int m_engineIndex;
    float m_enginePower;
};

// Until it is no longer broken; -1: until none is.
class LevelStep_EngineBroked : public LevelStep {
public:
    explicit LevelStep_EngineBroked(Message message, std::string control = {}, std::string verb = {}, Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)) {}
    explicit LevelStep_EngineBroked(int engine) : m_engineIndex(engine) {}
    bool isAccomplished() override;
private:
    int m_engineIndex = 0;
};
// Until it no longer burns; -1: until none does. Without a control to point at, it reminds the pilot of what to do.
class LevelStep_EngineFire : public LevelStep {
public:
    LevelStep_EngineFire(Message message, int engine, std::string control = {}, std::string verb = {});
    bool isAccomplished() override;
private:
    int m_engineIndex;
};

// ---- What goes wrong --------------------------------------------------------------------------------------------------------------------
// Begins a failure, by the id of the skill that knows how to deal with it. The record says how bad it is, and how often one must try.
class LevelStep_Damage : public LevelStep {
public:
    LevelStep_Damage(std::string key, const Damage& failure) : m_damageKey(std::move(key)), m_damage(failure) {}
    LevelStep_Damage(
        std::string key, float amount, float probability, int maxOccur, int attempts, float recoverableProbability, bool rendered);
    LevelStep_Damage(std::string key, int attempts, float recoverableProbability)
        : LevelStep_Damage(std::move(key), 0, 1, 1, attempts, recoverableProbability, false) {}
    void Init() override;
private:
    std::string m_damageKey;
    Damage m_damage;
};
// Something happens to an engine, with a bang; the amount breaks so much of it, 0 to 1.
class LevelStep_DamageMotor : public LevelStep {
public:
    INNER_ENUM(DamageType, Stop, Damage, Explode, ExplodeDontDie, FakeBroke)
    LevelStep_DamageMotor(int engine, DamageType type, float amount = 0);
    void Init() override;
private:
    int m_engineIndex;
    DamageType m_damageType;
    float m_damage;
};
// Sets the first two engines on fire below that height, in metres.
class LevelStep_DamageEngineAtAlt : public LevelStep {
public:
    LevelStep_DamageEngineAtAlt(Message message, float altitude) : LevelStep(std::move(message)), m_alt(altitude) {}
    bool isAccomplished() override;
private:
    float m_alt;
};

}  // namespace game
