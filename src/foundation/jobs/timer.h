#pragma once
#include "engine/engine.h"

namespace game {

// Counts whole seconds down to zero, across scenes. Real time; game time while the player is in the first-run tutorial.
//     m_recharge.OnTimerUpdate.Add(this, &Badge::ShowSeconds);    m_recharge.StartTimer(3700);
class Timer : public Object {
public:
    INNER_ENUM(TimingPolicy,
        TWO_GREATER,                                  // wakes when the two largest units shown change: hourly, by the minute, each second
        ALL)                                          // wakes each second
    static constexpr int SECOND = 1, MINUTE = 60, HOUR = 3600, DAY = 86400;

    explicit Timer(TimingPolicy policy = TimingPolicy::TWO_GREATER) : m_timingPolicy(policy) {}
    ~Timer() override { m_inProgressRoutine.Stop(); }

    Event<int> OnTimerUpdate;                         // the seconds left: at the start and at each wake-up
    Event<> OnTimerEndOneShot;                        // the next end only
    Event<> OnTimerEnd;

    void StartTimer(int seconds);                     // anew when it runs already, without an end in between
    void StopTimer(bool notify);                      // true: listeners hear an end; false: they are all dropped
    void UpdateTime(int seconds);                     // goes on from there
    void ClearEvents();
    void SetScaled(bool gameTime);

    int currentTiming() const { return m_currentTiming; }                // seconds left
    bool isRunning = false;

private:
    void HandleServerPlayfabSucess();
    Routine UpdateTiming();
    int SecondsToSleep() const;
    void End();
    double Now() const { return m_scaled ? Time::now : Time::real; }
    int m_currentTiming = 0;
    double m_end = 0;                                 // on its clock: neither late frames nor a sleeping device add up
    bool m_isNew = true, m_scaled = false;
    TimingPolicy m_timingPolicy;
    Routine m_inProgressRoutine;
};

}  // namespace game
