#pragma once
#include "flight/steps/flow_steps.h"

namespace game {

class RW_ILS;

// Until the airplane climbs.
class LevelStep_LiveTakeoff : public LevelStep {
public:
    bool isAccomplished() override;
    bool IsTakeoff() const override { return true; }
private:
    float m_minAltitude = 200;                                           // metres
};

// For so many seconds in the air; with 0, to the end of the way.
class LevelStep_FlyFor : public LevelStep {
public:
    LevelStep_FlyFor(std::shared_ptr<TextMessageEntity> message, float timetofly) :
        LevelStep(std::move(message)), m_toTheEnd(timetofly == 0), m_timetofly(timetofly) {}
    bool isAccomplished() override;
    bool IsTargetPointReached() const;
private:
    bool m_toTheEnd;
    float m_timetofly;
};

// The next target is this point of the flight's path.
class LevelStep_SetWaypoint : public LevelStep {
public:
    LevelStep_SetWaypoint(Message message, int nextIndex) : LevelStep(std::move(message)), m_nextIndex(nextIndex) {}
    void Init() override;
private:
    int m_nextIndex;
};

class LevelStep_WaitForAirportLoaded : public LevelStep {
public:
    explicit LevelStep_WaitForAirportLoaded(std::string ident) : m_airport(std::move(ident)) {}
    bool isAccomplished() override;
private:
    std::string m_airport;
};

// Until the airplane stands on the runway, or at its gate. It grades the touchdown.
class LevelStep_LiveLanding : public LevelStep {
public:
    LevelStep_LiveLanding() = default;
    void RecordReplayFrame(BaseLevel::ObjectFrameLevel& frame) override { frame.VerticalSpeed = m_verticalSpeed; }
    void InitTimeTravel(const BaseLevel::ObjectFrameLevel& frame) override { m_verticalSpeed = frame.VerticalSpeed; }
    void Update() override;
    bool isAccomplished() override;
protected:
    virtual void ShowGrade(std::shared_ptr<TextMessageEntity> message) { message->Show(); }
private:
    void ReserveRunway();
    void GradeTouchdown();
    void ForgetTouchdown();
    float m_verticalSpeed = 999;                                         // m/s; not yet graded
    bool m_skipEnabled = true;
    Ref<RW_ILS> m_ils;                                                   // of the runway that is his
};
class LevelStep_LiveLandingGate : public LevelStep_LiveLanding {
public:
    bool isAccomplished() override;
protected:
    void ShowGrade(std::shared_ptr<TextMessageEntity> message) override;
};

}  // namespace game
