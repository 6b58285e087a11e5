#pragma once
#include "pages/tutorial/tutorial_step.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

class UISceneAnimator;
class UISceneAnimatorScheduler;

// What steps do to the page behind them while something is explained. Most never end by themselves: another step beside them does. Whatever
// they change is as before once they have gone.

// Nodes stand out of the dark, by their name or by a component that they have.
class TutorialStepEvidenceElement : public TutorialStep {
protected:
    void OnExecute() override;
    void OnDestroy() override;
    void Lift(Node& node);
    std::string m_objName;
    bool m_raycastable = true;                         // and can be tapped
    int m_orderInLayerOffset = 0;
    FIELDS(m_objName, m_raycastable, m_orderInLayerOffset)
private:
    std::vector<Ref<Component>> m_added;
};
class TutorialStepEvidenceElementsOfType : public TutorialStepEvidenceElement {
    void OnExecute() override;
    std::string m_compType;
    FIELDS(m_compType)
};

// Nodes that come or go meanwhile.
class TutorialStepChangeObjectsVisibility : public TutorialStep {
    void OnExecute() override;
    void OnDestroy() override;
    void Show(Node& node, bool visible) const;
    std::vector<std::string> m_objsNames;
    bool m_activate = false, m_useCanvasGroup = false, m_restoreActiveStateOnEnd = true;
    FIELDS(m_objsNames, m_activate, m_useCanvasGroup, m_restoreActiveStateOnEnd)
    std::vector<std::pair<Ref<Node>, bool>> m_before;
};

class TutorialStepHideContents : public TutorialStep {
    void OnExecute() override;
    void OnDestroy() override;
    std::vector<std::string> m_contentsNames;
    bool m_restoreActiveStateOnEnd = true;
    FIELDS(m_contentsNames, m_restoreActiveStateOnEnd)
    std::vector<Ref<UIContent>> m_hidden;              // that were to be seen
};

// Pages that take no taps meanwhile.
class TutorialStepLockContentsInput : public TutorialStep {
    void OnExecute() override;
    void OnDestroy() override;
    std::vector<std::string> m_contentNames;
    bool m_completeStepOnEnd = false;
    FIELDS(m_contentNames, m_completeStepOnEnd)
    std::vector<std::pair<Ref<CanvasGroup>, bool>> m_before;
};

// The key of a flight in one of these states can be pressed, or can't.
class TutorialStepSetActivityDetailEnabled : public TutorialStep {
    void OnExecute() override;
    void OnDestroy() override;
    void Refreshed(const RW_FlightActivity& flight, UIBaseButton& key);
    std::vector<RW_FlightActivityState> m_statesToCheck;
    bool m_enable = false;
    FIELDS(m_statesToCheck, m_enable)
    Ref<UIBaseButton> m_target;
};

// Plays what a node has: its scheduler, or its animator.
class TutorialStepAnimateObj : public TutorialStep {
    void OnExecute() override;
    void OnDestroy() override;
    std::string m_objName;
    bool m_animateScheduler = false, m_resetAtEnd = false;
    FIELDS(m_objName, m_animateScheduler, m_resetAtEnd)
    Ref<UISceneAnimatorScheduler> m_scheduler;
    Ref<UISceneAnimator> m_animator;
};

// Plays something of its own; a key goes on to the next part of it.
class TutorialStepUIAnimation : public TutorialStep {
    void OnExecute() override;
    void Ended();
    Ref<UIBaseButton> m_skipButton;
    Ref<UISceneAnimatorScheduler> m_animation;
    bool m_completeStepWithAnimationEnd = true;
    FIELDS(m_skipButton, m_animation, m_completeStepWithAnimationEnd)
};

class TutorialStepScrollTo : public TutorialStep {
    void OnExecute() override;
    std::string m_objName;
    Vec2 m_normalizedPos{0};
    bool m_completeStepOnEnd = false;
    FIELDS(m_objName, m_normalizedPos, m_completeStepOnEnd)
};

}  // namespace game
