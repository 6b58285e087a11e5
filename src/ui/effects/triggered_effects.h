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
    float m_minRange = 0, m_maxRange = 0;
    FIELDS(m_minRange, m_maxRange)
};

class BaseTriggerableAction : public Component, public ITriggerableAction {
public:
    void Init() override { TryToStopAction(); }                          // else it would take what it shows halfway for its normal look
    void TryToStopAction() override { if (std::exchange(m_isPlaying, false)) End(); }
    void TryToStartAction(const std::vector<Arg>& args) override;        // begins or ends it, as the trigger on the same node says
protected:
    virtual void Begin() = 0;
    virtual void End() = 0;
private:
    bool m_isPlaying = false;
};

class BlinkingObject : public BaseTriggerableAction {
protected:
    void Begin() override;
    void End() override;
private:
    float m_blinkDuration = 1, m_alphaTarget = 0;                          // seconds one way
    Ease m_blinkEase = Ease::Linear;
    int m_blinkLoops = -1;                                                // -1: until it ends
    Ref<Graphic> m_graphic;
    Tween m_tween;
    float m_originalAlpha = 1;
    FIELDS(m_blinkDuration, m_alphaTarget, m_blinkEase, m_blinkLoops, m_graphic)
};

class AnimationSequencePlayer : public BaseTriggerableAction {
protected:
    void Begin() override { m_sequence->Play(); }
    void End() override { m_sequence->Complete(); }
    void OnDestroy() override { if (m_sequence) m_sequence->Kill(); }
private:
    Ref<Sequencer> m_sequence;
    FIELDS(m_sequence)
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
    Ref<TwoStateStatusView> m_statusView;
    FIELDS(m_statusView)
};
class TwoStateStatusView : public StatusViewBase<StatusViewChanger::StatusState> {};

}  // namespace game
