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
        LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), m_tollerance(tolerance) {}
    bool isAccomplished() override;
private:
    float m_tollerance;
};

// Nearer to a place than that, or farther away. The pilot is told when he flies the wrong way.
class LevelStep_FlyTo : public LevelStep {
public:
    LevelStep_FlyTo(Message message, const RW_Coordinate& target, float distance, bool messagesEnabled);
    void checkForOtherSolicitMessage() override;
    bool isAccomplished() override;
private:
    RW_Coordinate m_target;
    float m_distance;
    bool m_messagesEnabled;
    Pool m_headingControl;
};
class LevelStep_FlyFrom : public LevelStep {
public:
    LevelStep_FlyFrom(Message message, const RW_Coordinate& target, float distance, bool sollecit);
    void checkForOtherSolicitMessage() override;
    bool isAccomplished() override;
private:
    RW_Coordinate m_target;
    float m_distance;
    bool m_sollecit;
    Pool m_headingControl;
};

// At that distance from the next target.
class LevelStep_ReachNextFlightPointDistance : public LevelStep {
public:
    LevelStep_ReachNextFlightPointDistance(
        Message message, float metres, Reach way = Reach::Either, std::string control = {}, std::string verb = {}, Pool pool = {}) :
        LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)),
        m_meterDistanceToReach(metres),
        m_way(way),
        m_wanted(way) {}
    void Init() override;
    bool isAccomplished() override;
private:
    float m_meterDistanceToReach;
    Reach m_way, m_wanted;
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
    std::string m_target;
    bool m_isStepAccomplished = false, m_correctionHintsSollecit;
    Pool m_tooSpeed, m_lowSpeed, m_tooAlt, m_lowAlt, m_tooVSpeed, m_noILS, m_inLine;
};
// Until it stands there.
class LevelStep_QrLandingStopTutorial : public LevelStep {
public:
    LevelStep_QrLandingStopTutorial(Message message, std::string target, std::string control = {}, std::string verb = {}, Pool pool = {})
        : LevelStep(std::move(message), std::move(control), std::move(verb), std::move(pool)), m_target(std::move(target)) {}
    bool isAccomplished() override;
private:
    std::string m_target;
    bool m_isStepAccomplished = false;
};

}  // namespace game
