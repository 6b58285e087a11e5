#pragma once
#include "engine/engine.h"

namespace game {

// Fires the triggers of an animator that show and hide something.
class ShowHideAnimatorPlayer : public Component {
public:
    void StartAnimation() { if (m_animator) m_animator->SetTrigger(m_showTriggerName); }
    void FinishAnimation() { if (m_animator) m_animator->SetTrigger(m_hideTriggerName); }
protected:
    void OnCreate() override { if (!m_animator) m_animator = node->Get<Animator>(); }
private:
    Ref<Animator> m_animator;                                             // its own node's when none is named
    std::string m_showTriggerName = "Show", m_hideTriggerName = "Hide";
    FIELDS(m_animator, m_showTriggerName, m_hideTriggerName)
    METHODS(StartAnimation, FinishAnimation)
};

}  // namespace game
