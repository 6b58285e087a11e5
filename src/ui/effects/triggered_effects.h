#pragma once
#include "ui/widgets/status_view.h"

// Effects that run while a value is in some range: a countdown that blinks in its last minute.
namespace game {

struct IActionTrigger {
    virtual ~IActionTrigger() = default;
    virtual bool CheckTrigger(const std::vector<Arg>& args) const = 0;
};
struct ITriggerableAction {
    virtual ~ITriggerableAction() = default;
    virtual void Init() = 0;
    virtual void TryToStopAction() = 0;
    virtual void TryToStartAction(const std::vector<Arg>& args) = 0;
};

// True for a whole number from min to max.
class IntRangeUiTrigger : public Component, public IActionTrigger {
public:
    bool CheckTrigger(const std::vector<Arg>& args) const override;
private:
    float _minRange = 0, _maxRange = 0;
    FIELDS(_minRange, _maxRange)
};

class BaseTriggerableAction : public Component, public ITriggerableAction {
public:
    void Init() override { _isPlaying = false; }
    void TryToStopAction() override { if (std::exchange(_isPlaying, false)) End(); }
    void TryToStartAction(const std::vector<Arg>& args) override;        // begins or ends it, as the trigger on the same node says
protected:
    virtual void Begin() = 0;
    virtual void End() = 0;
private:
    bool _isPlaying = false;
};

class BlinkingObject : public BaseTriggerableAction {
protected:
    void Begin() override;
    void End() override;
private:
    float _blinkDuration = 1, _alphaTarget = 0;                          // seconds one way
    Ease _blinkEase = Ease::Linear;
    int _blinkLoops = -1;                                                // -1: until it ends
    Ref<Graphic> _graphic;
    Tween _tween;
    float _originalAlpha = 1;
    FIELDS(_blinkDuration, _alphaTarget, _blinkEase, _blinkLoops, _graphic)
};

class AnimationSequencePlayer : public BaseTriggerableAction {
protected:
    void Begin() override { _sequence->Play(); }
    void End() override { _sequence->Complete(); }
    void OnDestroy() override { if (_sequence) _sequence->Kill(); }
private:
    Ref<Sequencer> _sequence;
    FIELDS(_sequence)
};

// Changes a status view while it runs.
class TwoStateStatusView;
class StatusViewChanger : public BaseTriggerableAction {
public:
    INNER_ENUM(StatusState, Enabled, Disabled)
    void Init() override;
protected:
    void Begin() override;
    void End() override;
private:
    Ref<TwoStateStatusView> _statusView;
    FIELDS(_statusView)
};
class TwoStateStatusView : public StatusViewBase<StatusViewChanger::StatusState> {};

}  // namespace game
