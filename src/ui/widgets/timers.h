#pragma once
#include "ui/effects/triggered_effects.h"

namespace game {

// Counts down to a moment of the server's clock, once a second.
class TimerView : public Component {
public:
    Event<> OnTimerEnd;
    void Initialize(int64_t timestamp);                                  // seconds since 1970; 0: none
protected:
    void OnDestroy() override { OnTimerEnd.RemoveAll(); }
private:
    void UpdateView();
    int TimeLeft() const;
    Ref<Label> _timerLabel;
    std::vector<Ref<ITriggerableAction>> _effects;                       // hear the seconds left
    int _timestamp = 0;
    FIELDS(_timerLabel)
};

struct ITimeTracker {
    virtual ~ITimeTracker() = default;
    virtual int TimeLeftInSeconds() const = 0;
};
struct ITimerComponent {
    virtual ~ITimerComponent() = default;
    Event<float> TimePassedEvent;                                        // each tick, with the seconds left
    Event<> FinishedEvent;
    virtual float TimeLeftInSeconds() const = 0;
};

// Counts down by itself, from a number of seconds, to a moment of the device's clock, or what a tracker says.
class TimerComponent : public Component, public ITimerComponent {
public:
    float TickDuration = 1;                                              // seconds of real time
    Event<float> TimerInitialized;                                       // a source was set; seconds left

    void StartTimer();
    void StopTimer() { routine.Stop(); }
    void SetTimeLeft(float timeLeftInSeconds);
    void SetEndTimeInSeconds(int64_t utcTimestampInSeconds) { SetTimeLeft(float(double(utcTimestampInSeconds) - std::floor(DateTime::UtcNow().Unix()))); }
    void SetTimeTracker(const ITimeTracker* timeTracker, const Object& owner);
    float TimeLeftInSeconds() const override;

protected:
    void OnDestroy() override { StopTimer(); }
private:
    Routine CountDown();
    float initialTimeLeftInSeconds = 0;
    double timeSinceStartup = 0;
    Ref<ITimeTracker> _timeTracker;
    bool initialized = false;
    Routine routine;
    FIELDS(TickDuration)
};

class TimerWithText : public TimerComponent {
public:
    Ref<Label> TargetText() { return _targetText ? _targetText : _targetText = node->Get<Label>(); }
protected:
    void OnCreate() override { TimePassedEvent.Add(this, &TimerWithText::Write); }
private:
    void Write(float secondsLeft);
    Ref<Label> _targetText;
    FIELDS(_targetText)
};

}  // namespace game
