#include "ui/ui_content.h"

#include "ui/animators/ui_scene_animator.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"
#include "ui/ui_transition_behaviour.h"

namespace game {

COMPONENT(UIContent)
DATA_ASSET(UIContentSettingsPreset)

UIContent::UIContent() = default;
UIContent::~UIContent() = default;

std::string UIContent::contentName() const {
    std::string name = node->name.substr(0, node->name.find('('));       // "UIPopup(Clone)"
    return name.empty() ? "UnknownContent" : name;
}
int UIContent::SortKey() const { return m_orderInLayer * 10000 + (m_scalingActive ? 0 : 1000) + node->SiblingIndex(); }

void UIContent::Tell(const char* what, void (UIContent::*step)()) { Guard((contentName() + "." + what).c_str(), [&] { (this->*step)(); }); }

void UIContent::Initialize() {
    m_appContext = ApplicationContext::current();
    m_uiManager = m_appContext->ui();
    m_canvasGroupRef = &node->GetOrAdd<CanvasGroup>();
    m_originalAnimationCurve = m_animationCurve;
    if (m_settingsPreset) {
        static_cast<UIContentSettings&>(*this) = *m_settingsPreset;
        m_animationCurve = m_originalAnimationCurve;
    }
    m_transitionBehaviour = std::make_unique<UITransitionBehaviour>(*this);

    bool visible = m_initialState == TargetState::VISIBLE;
    if (visible) Tell("ContentWillAppear", &UIContent::ContentWillAppear);
    Apply(m_animationType, Look(m_animationType, visible));
    if (!visible || m_animationType == AnimationType::FADE) m_canvasGroupRef->SetBlocksRaycasts(visible);
    m_transitionState = visible ? TransitionState::VISIBLE : TransitionState::HIDDEN;
    m_currentTargetState = visible ? TargetState::VISIBLE : TargetState::HIDDEN;
    if (!visible) return;
    Tell("ContentDidAppear", &UIContent::ContentDidAppear);
    OnDidAppear(*this);
}

Vec3 UIContent::Look(AnimationType type, bool visible) const {
    switch (type) {
    case AnimationType::FADE: return Vec3(visible ? m_targetVisibleAlpha : m_targetHiddenAlpha);
    case AnimationType::SCALE: return visible ? m_targetVisibleScale : m_targetHiddenScale;
    case AnimationType::SLIDE: return visible ? m_targetVisibleSlidingPos : m_targetHiddenSlidingPos;
    }
    return {};
}
void UIContent::Apply(AnimationType type, Vec3 look) {
    switch (type) {
    case AnimationType::FADE: return m_canvasGroupRef->SetAlpha(look.x);
    case AnimationType::SCALE: return node->SetLocalScale(look);
    case AnimationType::SLIDE: return node->SetLocalPosition(look);
    }
}

// ---- Show ---------------------------------------------------------------------------------------------------------------
void UIContent::Show(QueuePushMode mode) { RequestShow(mode, How::Normal); }
void UIContent::ShowImmediately(QueuePushMode mode) { RequestShow(mode, How::Immediately); }
void UIContent::ShowAndUnloadOldOnCompleted(QueuePushMode mode) { RequestShow(mode, How::AsNewPage); }

void UIContent::RequestShow(QueuePushMode mode, How how) {
    if (m_currentTargetState == TargetState::HIDDEN) m_transitionBehaviour->OnInterruptTransitionRequest();
    if (m_currentTargetState != TargetState::HIDDEN || m_isUnloading || node->Leaving()) {
        if (how == How::AsNewPage) m_uiManager->UnloadOldContents();
        return;
    }
    if (how == How::AsNewPage) m_uiManager->NotifyWillBeUnloadedToOldContents();
    m_currentTargetState = TargetState::VISIBLE;
    m_how = how;
    m_isWaiting = true;
    if (m_contentConflictBehaviourID == ConflictBehaviour::SAME_CAT_QUEUED_EXCLUSIVE) return m_uiManager->EnqueueShow(*this, mode);
    m_uiManager->ManageMutexConflictsFromContent(*this);
    ConflictResolved();
}
void UIContent::ConflictResolved() {
    if (!std::exchange(m_isWaiting, false)) return;
    if (m_how == How::Immediately) m_transitionBehaviour->OnShowImmediatelyRequest();
    else m_transitionBehaviour->OnShowRequest();
}
void UIContent::HandleConflictWithOtherContent(UIContent& other) {
    constexpr auto exclusive = ConflictBehaviour::SAME_CAT_MUTUALLY_EXCLUSIVE;
    if (m_contentConflictBehaviourID == exclusive && other.m_contentConflictBehaviourID == exclusive && m_category == other.m_category &&
        m_transitionState != TransitionState::HIDDEN)
        Hide();
}

void UIContent::TransitionStarted() {
    m_transitionState = TransitionState::IN_TRANSITION;
    OnTransitionStart(*this);
}
void UIContent::ShowStarted() {
    for (auto& a : m_showAnimations) if (a) a->StartAnimation();
    Tell("ContentWillAppear", &UIContent::ContentWillAppear);
    if (m_contentBehaviour) m_contentBehaviour->WillAppear();
    m_canvasGroupRef->SetBlocksRaycasts(true);
    TransitionStarted();
    OnShowStarted(*this);
}
void UIContent::ShowCompleted() {
    if (m_hasTimeout) After(m_timeOut, &UIContent::Hide);
    m_transitionState = TransitionState::VISIBLE;
    OnTransitionCompleted(*this);
    OnTransitionCompletedOneShot();
    OnShowCompleted(*this);
    Tell("ContentDidAppear", &UIContent::ContentDidAppear);
    if (m_contentBehaviour) m_contentBehaviour->DidAppear();
    OnDidAppear(*this);
    if (m_currentTargetState == TargetState::VISIBLE) m_uiManager->DeactivateRenderOnLayerIndices(m_disableLayerIndices);
    if (std::exchange(m_how, How::Normal) == How::AsNewPage) m_uiManager->UnloadOldContents();
}

// ---- Hide ---------------------------------------------------------------------------------------------------------------
void UIContent::Hide() {
    if (m_currentTargetState == TargetState::VISIBLE) m_transitionBehaviour->OnInterruptTransitionRequest();
    if (m_currentTargetState != TargetState::VISIBLE) return;            // whoever heard of the end may have hidden it
    CancelCall(&UIContent::Hide);
    m_currentTargetState = TargetState::HIDDEN;
    if (std::exchange(m_isWaiting, false)) {                             // nobody has seen it, so there is nothing to animate
        OnHideCompleted(*this);
        OnHideCompletedOneShot();
        return;
    }
    m_uiManager->ReactivateRenderOnLayerIndices(m_disableLayerIndices);
    m_transitionBehaviour->OnHideRequest();
}
void UIContent::HideStarted() {
    for (auto& a : m_hideAnimations) if (a) a->StartAnimation();
    Tell("ContentWillDisappear", &UIContent::ContentWillDisappear);
    if (m_contentBehaviour) m_contentBehaviour->WillDisappear();
    m_canvasGroupRef->SetBlocksRaycasts(false);
    TransitionStarted();
    OnHideStarted(*this);
}
void UIContent::HideCompleted() {
    m_transitionState = TransitionState::HIDDEN;
    Tell("ContentDidDisappear", &UIContent::ContentDidDisappear);
    if (m_contentBehaviour) m_contentBehaviour->DidDisappear();
    OnDidDisappear(*this);
    OnTransitionCompleted(*this);
    OnTransitionCompletedOneShot();
    OnHideCompleted(*this);
    OnHideCompletedOneShot();
}

void UIContent::HideAndUnload() {
    if (std::exchange(m_isUnloading, true)) return;
    m_uiManager->RemoveFromLoadedContents(*this);
    Tell("ContentWillBeUnloaded", &UIContent::ContentWillBeUnloaded);
    if (m_transitionState == TransitionState::HIDDEN) return Unload();
    OnHideCompletedOneShot.Once(this, &UIContent::Unload);
    Hide();
}
void UIContent::Unload() { m_uiManager->UnloadContent(*this); }

bool UIContent::SkipTransition() {
    if (m_transitionState != TransitionState::IN_TRANSITION || m_currentTargetState == TargetState::DESTROYED) return false;
    m_transitionBehaviour->OnSkipTransitionRequest();
    return true;
}
void UIContent::UpdateTransition() {
    m_transitionBehaviour->OnBehaviourUpdateRequest();
    ContentTransitionUpdate();
    if (m_contentBehaviour) m_contentBehaviour->Update();
}

void UIContent::ContentWillAppear() { if (m_isTrackable) OnNavigation(*this); }

void UIContent::OnDestroy() {
    m_destroyCalled = true;
    if (App::Quitting() || !m_uiManager) return;
    m_transitionBehaviour->OnInterruptTransitionRequest();
    m_uiManager->NotifyContentDestroyed(*this);
    if (m_currentTargetState == TargetState::VISIBLE) {
        m_isUnloading = true;
        m_uiManager->ReactivateRenderOnLayerIndices(m_disableLayerIndices);
        Tell("ContentWillBeUnloaded", &UIContent::ContentWillBeUnloaded);
        Tell("ContentWillDisappear", &UIContent::ContentWillDisappear);
        Tell("ContentDidDisappear", &UIContent::ContentDidDisappear);
        OnDidDisappear(*this);
    }
    Tell("ContentWillUnload", &UIContent::ContentWillUnload);
    if (m_contentBehaviour) m_contentBehaviour->WillUnload();
    m_currentTargetState = TargetState::DESTROYED;
}

void UIContent::SetBehavior(std::unique_ptr<UIContentBehaviorBase> next) {
    auto last = std::move(m_contentBehaviour);
    if (last) {
        last->SwapToBehavior(*next);
        next->SwapFromBehavior(*last);
        last->OnDispose();
    }
    next->m_content = this;
    next->OnInit();
    m_contentBehaviour = std::move(next);
    if (last && m_currentTargetState == TargetState::VISIBLE) {
        m_contentBehaviour->WillAppear();
        if (m_transitionState == TransitionState::VISIBLE) m_contentBehaviour->DidAppear();
    }
    ContentBehaviourSet(*m_contentBehaviour);
}

}  // namespace game
