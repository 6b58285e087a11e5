/*
 * Two countdowns that work differently. One listens to the shared global timer and compares a
 * fixed timestamp with its clock; the other runs its own routine, which waits in real seconds and
 * asks either a stored starting point or a tracker. Both work out the remaining time afresh on
 * each tick instead of subtracting from a counter, so late ticks add no drift.
 */
#include "ui/widgets/timers.h"

#include "foundation/app_utils.h"
#include "foundation/date_time_extensions.h"
#include "foundation/jobs/global_timer.h"
#include "ui/effects/triggered_effects.h"

namespace game {

COMPONENT(TimerView)
COMPONENT(TimerComponent)
COMPONENT(TimerWithText, TimerComponent)

int TimerView::TimeLeft() const { return ToInt(m_timestamp - GlobalTimer::Instance().CurrentTimeStamp()); }
void TimerView::Initialize(int64_t timestamp) {
    m_effects = node->GetAllBelow<ITriggerableAction>();
    for (auto& effect : m_effects) effect->Init();
    m_timestamp = timestamp;
    // A view may be initialized again. Removing first leaves one subscription at most, and a time
    // of 0 or in the past leaves none and raises no OnTimerEnd.
    GlobalTimer::Instance().OnTick.Remove(this, &TimerView::UpdateView);
    if (!m_timestamp || TimeLeft() <= 0) return;
    GlobalTimer::Instance().OnTick.Add(this, &TimerView::UpdateView);
    UpdateView();
}
// A device that slept past the end still reports it, once.
void TimerView::UpdateView() {
    const int seconds = std::max(TimeLeft(), 0);
    m_timerLabel->SetText(AppUtils::FormatPrettyTimeCeil(seconds));
    TimerText::Tint(*m_timerLabel, seconds);
    for (auto& effect : m_effects) if (effect) effect->TryToStartAction({seconds});
    if (seconds) return;
    // Leaves the tick before telling of the end, so a listener that calls Initialize() again keeps
    // its new subscription.
    GlobalTimer::Instance().OnTick.Remove(this, &TimerView::UpdateView);
    OnTimerEnd();
}

void TimerComponent::StartTimer() {
    StopTimer();
    if (Running()) m_routine = StartRoutine(CountDown());
}
void TimerComponent::SetTimeLeft(float timeLeftInSeconds) {
    // TimeLeftInSeconds() prefers a tracker, so an old one must go before the number counts.
    m_timeTracker = nullptr;
    m_initialized = true;
    m_initialTimeLeftInSeconds = timeLeftInSeconds;
    m_timeSinceStartup = Time::real;
    TimerInitialized(timeLeftInSeconds);
}
void TimerComponent::SetEndTimeInSeconds(int64_t utcTimestampInSeconds) {
    SetTimeLeft(float(utcTimestampInSeconds - ToTimeStamp(DateTime::UtcNow())));
}
void TimerComponent::SetTimeTracker(Ref<ITimeTracker> timeTracker) {
    m_timeTracker = std::move(timeTracker);
    m_initialized = true;
    TimerInitialized(TimeLeftInSeconds());
}
float TimerComponent::TimeLeftInSeconds() const {
    float left = m_timeTracker ? float(m_timeTracker->TimeLeftInSeconds())
                               : m_initialTimeLeftInSeconds - float(Time::real - m_timeSinceStartup);
    return std::max(left, 0.0f);
}
Routine TimerComponent::CountDown() {
    while (!m_initialized) co_await NextFrame();
    // Read once: a changed TickDuration counts from the next StartTimer().
    const double tick = TickDuration;
    // Reports first, then waits: 2.5 s with a tick of 1 gives about 2.5, 1.5 and 0.5, then
    // FinishedEvent.
    do {
        TimePassedEvent(TimeLeftInSeconds());
        co_await RealSeconds(tick);
    } while (TimeLeftInSeconds() > 0);
    FinishedEvent();
}

void TimerWithText::Write(float secondsLeft) { TargetText()->SetText(AppUtils::FormatPrettyTimeCeil(int(secondsLeft))); }

}  // namespace game
