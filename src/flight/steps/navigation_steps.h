#pragma once
#include "flight/steps/level_step.h"
#include "world/places/rw_coordinate.h"

namespace game {

// Until the airplane has got somewhere. Distances in metres.

// Until the nose points at the next target, within so many degrees.
class LevelStep_AlignNextFlightPoint : public LevelStep {
public:
    explicit LevelStep_AlignNextFlightPoint(
        Message message, float tolerance = 4, std::string control = {}, std::string verb = {}, Pool pool = {}) :
        LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), tollerance(tolerance) {}
    bool isAccomplished() override;
private:
    float tollerance;
};

// Nearer to a place than that, or farther away. The pilot is told when he flies the wrong way.
class LevelStep_FlyTo : public LevelStep {
public:
    LevelStep_FlyTo(Message message, const RW_Coordinate& target, float distance, bool messagesEnabled);
    void checkForOtherSolicitMessage() override;
    bool isAccomplished() override;
private:
    RW_Coordinate target;
    float distance;
    bool messagesEnabled;
    Pool headingControl;
};
class LevelStep_FlyFrom : public LevelStep {
public:
    LevelStep_FlyFrom(Message message, const RW_Coordinate& target, float distance, bool sollecit);
    void checkForOtherSolicitMessage() override;
    bool isAccomplished() override;
private:
    RW_Coordinate target;
    float distance;
    bool sollecit;
    Pool headingControl;
};

// At that distance from the next target.
class LevelStep_ReachNextFlightPointDistance : public LevelStep {
public:
    LevelStep_ReachNextFlightPointDistance(
        Message message, float metres, Reach way = Reach::Either, std::string control = {}, std::string verb = {}, Pool pool = {}) :
        LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)),
        meterDistanceToReach(metres),
        way(way),
        wanted(way) {}
    void Init() override;
    bool isAccomplished() override;
private:
    float meterDistanceToReach;
    Reach way, wanted;
};
// The same, when that is an airport.
class LevelStep_ReachAirportRunwayDistance : public LevelStep_ReachNextFlightPointDistance {
public:
    using LevelStep_ReachNextFlightPointDistance::LevelStep_ReachNextFlightPointDistance;
    bool isAccomplished() override;
};

// ---- Landing ----------------------------------------------------------------------------------------------------------------------------
// Until it is in line with the runway.
class LevelStep_QrAlignForLanding : public LevelStep {
public:
    explicit LevelStep_QrAlignForLanding(Message message, std::string control = {}, std::string verb = {}, Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)) {}
    bool isAccomplished() override;
};
// Until it is on the ground at that airport. On the way down the pilot hears what to correct, but not in an exam.
class LevelStep_QrLandingAirbaseTutorial : public LevelStep {
public:
    LevelStep_QrLandingAirbaseTutorial(Message message, std::string target);
    LevelStep_QrLandingAirbaseTutorial(Message message, std::string target, bool hints);
    void checkForOtherSolicitMessage() override;
    bool isAccomplished() override;
private:
    std::string target;
    bool isStepAccomplished = false, correctionHintsSollecit;
    Pool tooSpeed, lowSpeed, tooAlt, lowAlt, tooVSpeed, noILS, inLine;
};
// Until it stands there.
class LevelStep_QrLandingStopTutorial : public LevelStep {
public:
    LevelStep_QrLandingStopTutorial(Message message, std::string target, std::string control = {}, std::string verb = {}, Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), target(std::move(target)) {}
    bool isAccomplished() override;
private:
    std::string target;
    bool isStepAccomplished = false;
};

// ---- On the way over the airport --------------------------------------------------------------------------------------------------------
// Near a point of it, or past it. The last one is -1 for LevelStep_ReachLastTaxiPoint alone: here that means the last but one.
class LevelStep_ReachTaxiPoint : public LevelStep {
public:
    LevelStep_ReachTaxiPoint(Message message, int index, float tolerance = 25);
    void Init() override;
    void checkForOtherSolicitMessage() override;
    bool isAccomplished() override;
protected:
    LevelStep_ReachTaxiPoint(Message message, float tolerance, Pool tooSpeed) :
        LevelStep(std::move(message)), tollerance(tolerance), tooSpeed(std::move(tooSpeed)) {}
    static Pool Slower();                                                // reminds who taxies too fast
    virtual Vec3 Target() const;
private:
    bool HasPassed() const;
    int taxiPointIndex = std::numeric_limits<int>::max();                // nobody comes past the last one
    float tollerance;
    Vec3 targetPos{0};
    Pool tooSpeed;
};
class LevelStep_ReachLastTaxiPoint : public LevelStep_ReachTaxiPoint {
public:
    explicit LevelStep_ReachLastTaxiPoint(Message message) : LevelStep_ReachTaxiPoint(std::move(message), 25, Pool()) {}
    LevelStep_ReachLastTaxiPoint(Message message, float tolerance) : LevelStep_ReachTaxiPoint(std::move(message), tolerance, Slower()) {}
protected:
    Vec3 Target() const override;
};

}  // namespace game
