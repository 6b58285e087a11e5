#include "ui/widgets/timers.h"

#include "foundation/app_utils.h"
#include "foundation/global_timer.h"

namespace game {

COMPONENT(TimerView)
COMPONENT(TimerComponent)
COMPONENT(TimerWithText, TimerComponent)

int TimerView::TimeLeft() const { return _timestamp - GlobalTimer::Instance().CurrentTimeStamp(); }
void TimerView::Initialize(int64_t timestamp) {
    _effects = node->GetAllBelow<ITriggerableAction>(false);
    for (auto& effect : _effects) effect->Init();
    _timestamp = int(timestamp);
    GlobalTimer::Instance().OnTick.Remove(this, &TimerView::UpdateView);
    if (!_timestamp || TimeLeft() <= 0) return;
    UpdateView();
    GlobalTimer::Instance().OnTick.Add(this, &TimerView::UpdateView);
}
// A device that slept past the end still reports it, once.
void TimerView::UpdateView() {
    int seconds = std::max(TimeLeft(), 0);
    _timerLabel->SetText(AppUtils::FormatPrettyTimeCeil(seconds));
    for (auto& effect : _effects) if (effect) effect->TryToStartAction({seconds});
    if (seconds) return;
    GlobalTimer::Instance().OnTick.Remove(this, &TimerView::UpdateView);
    OnTimerEnd();
}

void TimerComponent::StartTimer() {
    StopTimer();
    if (Running()) routine = StartRoutine(CountDown());
}
void TimerComponent::SetTimeLeft(float timeLeftInSeconds) {
    _timeTracker = {};
    initialized = true;
    initialTimeLeftInSeconds = timeLeftInSeconds;
    timeSinceStartup = Time::real;
    TimerInitialized(timeLeftInSeconds);
}
void TimerComponent::SetTimeTracker(const ITimeTracker* timeTracker, const Object& owner) {
    _timeTracker = {const_cast<ITimeTracker*>(timeTracker), owner};
    initialized = true;
    TimerInitialized(float(timeTracker->TimeLeftInSeconds()));
}
float TimerComponent::TimeLeftInSeconds() const {
    float left = _timeTracker ? float(_timeTracker->TimeLeftInSeconds()) : initialTimeLeftInSeconds - float(Time::real - timeSinceStartup);
    return std::max(left, 0.0f);
}
Routine TimerComponent::CountDown() {
    while (!initialized) co_await NextFrame();
    double tick = TickDuration;
    do {
        TimePassedEvent(TimeLeftInSeconds());
        co_await RealSeconds(tick);
    } while (TimeLeftInSeconds() > 0);
    FinishedEvent();
}

void TimerWithText::Write(float secondsLeft) { if (auto text = TargetText()) text->SetText(AppUtils::FormatPrettyTimeCeil(int(secondsLeft))); }

}  // namespace game
