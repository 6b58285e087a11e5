#pragma once
#include "engine/ui_kit.h"

// Countdowns in words, "2h 5min", as all pages write them.
namespace game {

struct ITriggerableAction;

// To a moment of the server's clock.
class TimerView : public Component {
public:
    Event<> OnTimerEnd;
    void Initialize(int64_t timestamp);                                  // seconds since 1970; 0: none
protected:
    void OnDestroy() override { OnTimerEnd.RemoveAll(); }
private:
    void UpdateView();
    int TimeLeft() const;
    Ref<Label> m_timerLabel;
    std::vector<Ref<ITriggerableAction>> m_effects;                       // those below hear the seconds left
    int64_t m_timestamp = 0;
    FIELDS(m_timerLabel)
};

// Something that knows its own time left.
struct ITimeTracker {
    virtual ~ITimeTracker() = default;
    virtual int TimeLeftInSeconds() const = 0;
};

// Counts down by itself: from a number of seconds, to a moment of the device's clock, or as a tracker says.
class TimerComponent : public Component {
public:
    float TickDuration = 1;                                              // seconds of real time
    Event<float> TimerInitialized;                                       // it knows its time; seconds left
    Event<float> TimePassedEvent;                                        // each tick; seconds left
    Event<> FinishedEvent;

    void StartTimer();                                                   // of a component that runs
    void StopTimer() { m_routine.Stop(); }
    void SetTimeLeft(float timeLeftInSeconds);
    void SetEndTimeInSeconds(int64_t utcTimestampInSeconds);             // by the device's clock, which may be wrong: for what only it knows
    void SetTimeTracker(Ref<ITimeTracker> timeTracker);
    float TimeLeftInSeconds() const;

private:
    Routine CountDown();
    float m_initialTimeLeftInSeconds = 0;
    double m_timeSinceStartup = 0;                                       // when that was set
    Ref<ITimeTracker> m_timeTracker;
    bool m_initialized = false;
    Routine m_routine;
    FIELDS(TickDuration)
};

class TimerWithText : public TimerComponent {
public:
    Ref<Label> TargetText() const { return m_targetText ? m_targetText : node->Get<Label>(); }
protected:
    void OnCreate() override { TimePassedEvent.Add(this, &TimerWithText::Write); }
private:
    void Write(float secondsLeft);
    Ref<Label> m_targetText;                                              // the one on the same node when none is named
    FIELDS(m_targetText)
};

}  // namespace game
