#pragma once
#include "flight/steps/gear_steps.h"

namespace game {

// Heights in metres, as the altimeter has them, and speeds in m/s.

// Tells the instruments which height is wanted, in place of the planned path. None: the path again.
void AimAtAltitude(std::optional<float> altitude);
// What the tower would say: whole hundreds of feet, and none that an autopilot can't hold. In metres.
float TowerAltitude(float altitude);
// A part of an order as it is shown: "8,100 ft", and in green once it is done.
std::string OrderedPart(float value, const char* unit, bool done);
std::string OrderedAltitude(float altitude, float tolerance);            // metres

class LevelStep_ReachAltitude : public LevelStep {
public:
    LevelStep_ReachAltitude(Message message, float altitude, std::string control = {}, std::string verb = {}, Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), targetAltitude(altitude) {}
    void Init() override;
    bool isAccomplished() override;
private:
    bool initialized = false, increaseToReach = false;
    float targetAltitude;
};

// An order of the tower: that height, within the time, or the flight is lost. The message gets {0} the flight's number and {1} the feet.
class LevelStep_ReachAltitudeInTime : public LevelStep {
public:
    LevelStep_ReachAltitudeInTime(Message message, float altitude, float maxtime, float tolerance = 30, Pool pool = {})
        : LevelStep(std::move(message), {}, {}, std::move(pool)), targetAltitude(altitude), timeLeft(maxtime), tollerance(tolerance) {}
    void Init() override;
    bool isAccomplished() override;
    std::string Order() const override { return OrderedAltitude(targetAltitude, tollerance); }
    float TargetAltitude() const { return targetAltitude; }
protected:
    virtual float Wanted() const { return targetAltitude; }
private:
    void CallInTime();                                 // it takes seconds to level off: who hears it only up there climbs past it
    bool initialized = false, called = false;
    float targetAltitude, timeLeft, tollerance;
};
// So much higher or lower than now.
class LevelStep_ReachAltitudeDelta : public LevelStep_ReachAltitudeInTime {
public:
    LevelStep_ReachAltitudeDelta(Message message, float delta, float maxtime, Pool pool = {})
        : LevelStep_ReachAltitudeInTime(std::move(message), 0, maxtime, 20, std::move(pool)), altitudeDelta(delta) {}
protected:
    float Wanted() const override;
private:
    float altitudeDelta;
};
// Stays here for so long, and never more than 5 seconds in all outside the limits. Behind an order it is that height.
class LevelStep_MaintainAltitude : public LevelStep {
public:
    LevelStep_MaintainAltitude(Message message, float maxDelta, float duration, Pool pool = {})
        : LevelStep(std::move(message), {}, {}, std::move(pool)), maxAltitudeDelta(maxDelta), timeLeft(duration) {}
    void Init() override;
    bool isAccomplished() override;
    std::string Order() const override { return OrderedAltitude(targetAltitude, maxAltitudeDelta); }
    std::shared_ptr<LevelStep_ReachAltitudeInTime> ordered;              // null: where he is
private:
    float maxAltitudeDelta, targetAltitude = 0, delta = 0, timeLeft, timeKO = 5;
};

// What the instruments ask for.
class LevelStep_ReachIdealAltitude : public LevelStep {
public:
    explicit LevelStep_ReachIdealAltitude(
        Message message, float tolerance = 10, std::string control = {}, std::string verb = {}, Pool pool = {}) :
        LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), tolerance(tolerance) {}
    bool isAccomplished() override;
private:
    float tolerance;
};
class LevelStep_ReachIdealSpeed : public LevelStep {
public:
    explicit LevelStep_ReachIdealSpeed(
        Message message, float tolerance = 50, std::string control = {}, std::string verb = {}, Pool pool = {}) :
        LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), tolerance(tolerance) {}
    bool isAccomplished() override;
private:
    float tolerance;
};

class LevelStep_ReachSpeed : public LevelStep {
public:
    LevelStep_ReachSpeed(Message message, float speed, Reach way = Reach::Either, std::string control = {}, std::string verb = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb)), targetSpeed(speed), way(way), wanted(way) {}
    // Slower, and it points at what brakes.
    static std::shared_ptr<LevelStep_ReachSpeed> Braking(Message message, float speed);
    void Init() override;
    void StopTutorial() override;
    bool isAccomplished() override;
private:
    static constexpr float tollerance = 2;
    float targetSpeed;
    Reach way, wanted;
    bool speedAndBrakeEvidence = false;
    BrakeHints hints;
};
// Below 150 m/s.
class LevelStep_Speed : public LevelStep {
public:
    using LevelStep::LevelStep;
    bool isAccomplished() override;
};

// So far from where the step began, and so high.
class LevelStep_TakeOff : public LevelStep {
public:
    LevelStep_TakeOff(
        Message message, float distance, float minAltitude = 200, std::string control = {}, std::string verb = {}, Pool pool = {}) :
        LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), Distance(distance), minAltitude(minAltitude) {}
    void Init() override;
    bool isAccomplished() override;
private:
    float Distance, minAltitude;
};

}  // namespace game
