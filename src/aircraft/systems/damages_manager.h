#pragma once
#include "aircraft/pilot_input.h"

namespace game {

class AircraftBase;
struct SkillData;

// One system that can fail.
struct Damage {
    float probability = 0;                                               // these two are a scripted failure's own
    int maxOccur = 0;
    float recoverableProbability = 0;                                    // that an attempt to repair it is a lucky one, 0 to 1
    int numberOfAttemForRecovery = 9999;                                 // lucky ones that it still takes
    bool isCurrentyDamaged = false;
    float damageAmount = 0;                                              // how much and to which side
    bool rendered = false;                                               // it can be seen

    explicit Damage(bool startDamaged = false) : isCurrentyDamaged(startDamaged) {}
    void DamageInit(bool startDamaged) { *this = Damage(startDamaged); }
    bool RepairWillSuccess();                                            // one attempt
};

// What a failure still has in store. The running level makes steps of it and plays them before its own.
struct FailureStep {
    enum Kind { Wait, BreakEngine, Say, NearRunway, GearDown, DeflateTyres };
    Kind kind;
    float amount = 0;                                                    // seconds to wait; metres to the runway
    int engine = 0;
    std::string text;                                                    // what the co-pilot says, or the examiner: a key
};

// Which systems of an airplane have failed, and how failures begin. What follows from them stands where each system works.
class DamagesManager {
public:
    using GearInvolved = game::GearInvolved;

    GearInvolved gearInvolved = GearInvolved::Front;
    Damage gear, leftTank, rightTank, speedSensor, altitudeSensor, asm_, airBrake, brake, flaps, inversor, turn, control, wheelDeflated,
        rudder, radar;
    bool IceCondition = false;                                           // ice grows on the wings,
    float IceConditionFactor = 0.6f;                                     // this fast
    int damageCount = 0;                                                 // failures so far

    explicit DamagesManager(AircraftBase& aircraft) : m_aircraft(aircraft) {}
    void Init() { rudder.rendered = false; }          // each airplane comes with a register of its own, so that is how it begins
    // Begins the failure that a skill teaches, "enginefire". Answers its record, for whoever wants it in another way; null when it has
    // none.
    Damage* SetFailure(const std::string& skillID);
    static std::vector<std::string> Failures();                          // all such skills
    void DamagePool();                                                   // call it each frame: seldom, in the air, something fails
    // land and stop, never mind the gate. A mission timer counts as one
    bool IsDamageEmergency(bool timerEnabled) const;
    bool IsLostForGood() const { return gear.isCurrentyDamaged && gear.recoverableProbability == 0; }            // that leg

    Event<const std::string&> failureBegun;                              // the skill's id
    Event<const std::vector<FailureStep>&, bool> stepsFollow;            // the second: behind a scripted failure, when one is playing
    Event<> cockpitBlackout;                                             // the displays are dark

private:
    std::vector<std::shared_ptr<SkillData>> PossibleFailures() const;
    AircraftBase& m_aircraft;
    std::optional<std::vector<std::shared_ptr<SkillData>>> m_damages;    // that this airplane and pilot can have
};

}  // namespace game
