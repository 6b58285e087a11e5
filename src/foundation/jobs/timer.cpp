/*
 * Runs a countdown as a coroutine that sleeps towards a fixed end time and, at each wake-up, works
 * out the seconds left from the clock. Starting, stopping and updating all meet in the same end
 * time and routine handle, and every end goes through End. Listeners are called along the way, so
 * the code checks that the timer still exists before it touches it again.
 */
#include "foundation/jobs/timer.h"

#include "foundation/logger.h"
#include "foundation/jobs/routine_job.h"
#include "model/server.h"

namespace game {

// Listeners may do anything, even delete the timer; what they throw must not stop the countdown.
template<class F> static void Contained(F raise) {
    try { raise(); } catch (const std::exception& e) { LogError(typeid(Timer), std::string("Timer End exception ") + e.what()); }
}

void Timer::HandleServerPlayfabSucess() {
    if (IServer::current && IServer::current->isInitialized()) SetScaled(IServer::current->isTutorial);
}

void Timer::SetScaled(bool gameTime) {
    // Moves the end by the gap between the clocks, so the time left stays: with real time 500,
    // game time 200 and an end at 530, the end becomes 230 and 30 seconds remain.
    if (std::exchange(m_scaled, gameTime) != gameTime) m_end += gameTime ? Time::now - Time::real : Time::real - Time::now;
}

void Timer::StartTimer(int seconds) {
    m_inProgressRoutine.Stop();
    if (std::exchange(m_isNew, false)) {               // not where it is made: samples of views are, on any thread
        SetScaled(IServer::current && IServer::current->isTutorial);
        IServer::InitializationSuccess.Add(this, &Timer::HandleServerPlayfabSucess);
    }
    m_currentTiming = seconds;
    m_end = Now() + seconds;
    m_inProgressRoutine = UpdateTiming();
    RoutineJobManager::Instance().GetDefaultPersistentRunner().StartRoutine(m_inProgressRoutine);
}
void Timer::StopTimer(bool notify) {
    IServer::InitializationSuccess.Remove(this, &Timer::HandleServerPlayfabSucess);
    // Before End, which would otherwise raise the events.
    if (!notify) ClearEvents();
    m_currentTiming = 0;
    End();
}
void Timer::UpdateTime(int seconds) {
    if (isRunning) return StartTimer(seconds);        // else it would sleep on by the old time, up to an hour
    m_currentTiming = seconds;
    m_end = Now() + seconds;
    // The listeners come last, since they may delete the timer.
    if (seconds < 1) End(); else Contained([&] { OnTimerUpdate(seconds); });
}
void Timer::ClearEvents() {
    IServer::InitializationSuccess.Remove(this, &Timer::HandleServerPlayfabSucess);
    OnTimerUpdate.RemoveAll();
    OnTimerEndOneShot.RemoveAll();
    OnTimerEnd.RemoveAll();
}

Routine Timer::UpdateTiming() {
    Ref<Timer> alive = this;
    isRunning = true;
    while (m_currentTiming > 0) {
        int sleep = SecondsToSleep();
        Contained([&] { OnTimerUpdate(m_currentTiming); });
        if (!alive) co_return;
        // Measured from the end, so a late wake-up shortens the next sleep: with the end at 100,
        // 10 seconds shown and the clock at 90.2, it waits 0.8 to reach 9.
        const double wait = m_end - (m_currentTiming - sleep) - Now();
        co_await (m_scaled ? Seconds(wait) : RealSeconds(wait));
        // Rounds up, less a millisecond for waking a touch early: 9.0005 left is 9, not 10.
        m_currentTiming = int(std::ceil(std::max(0.0, m_end - Now() - 0.001)));
    }
    End();
}
int Timer::SecondsToSleep() const {
    // With 3700 left and minutes as the unit, 3699 % 60 + 2 is 41, so it wakes at 3659.
    auto until = [&](int unit) { return (m_currentTiming - 1) % unit + 2; };             // a second past the next whole unit
    if (m_timingPolicy == TimingPolicy::ALL || m_currentTiming <= HOUR) return SECOND;
    return m_currentTiming > DAY ? until(HOUR) : until(MINUTE);
}
void Timer::End() {
    Ref<Timer> alive = this;
    m_inProgressRoutine.Stop();
    isRunning = false;
    // Taken out first: the local outlives a timer that a listener deletes.
    Event<> once = std::move(OnTimerEndOneShot);
    Contained([&] {
        once();
        if (alive) OnTimerEnd();
    });
}

}  // namespace game
