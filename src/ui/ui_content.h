#pragma once
#include "engine/engine.h"

#include "ui/ui_content_behavior.h"

namespace game {

class ApplicationContext;
class UIManager;
class UISceneAnimator;
class UITransitionBehaviour;

// How a content comes and goes. Several contents can share these settings: UIContentSettingsPreset.
struct UIContentSettings {
    INNER_ENUM(AnimationType, FADE, SCALE, SLIDE)
    INNER_ENUM(Category, PAGE, POPUP, OVERLAY, PAGE_ITEM, PAGE_ITEM2)
    INNER_ENUM(TransitionBehaviour, INSTANT, SCRIPT_ANIMATION)           // instant: the end look is there in the next frame
    // What a content does about others when it is to be shown. The exclusive ones hide each other within a category; the queued
    // ones are shown one at a time, whatever their category.
    INNER_ENUM(ConflictBehaviour, IGNORE_CONFLICTS, SAME_CAT_MUTUALLY_EXCLUSIVE, SAME_CAT_QUEUED_EXCLUSIVE)

    TransitionBehaviour m_transitionBehaviourID = TransitionBehaviour::SCRIPT_ANIMATION;
    AnimationType m_animationType = AnimationType::FADE;
    Curve m_animationCurve = Curve::Linear(0, 0, 1, 1);                  // of the parts of a transition
    ConflictBehaviour m_contentConflictBehaviourID = ConflictBehaviour::IGNORE_CONFLICTS;
    Category m_category = Category::PAGE;
    bool m_hasTimeout = false;                                           // hides by itself
    float m_timeOut = 3;                                                 // seconds of game time after it has appeared
    float m_targetTransitionDurationSecs = 0.33f;
    float m_targetHiddenAlpha = 0, m_targetVisibleAlpha = 1;             // FADE
    Vec3 m_targetHiddenScale{0}, m_targetVisibleScale{1};                // SCALE
    FIELDS(m_transitionBehaviourID, m_animationType, m_animationCurve, m_contentConflictBehaviourID, m_category, m_hasTimeout, m_timeOut,
           m_targetTransitionDurationSecs, m_targetHiddenAlpha, m_targetVisibleAlpha, m_targetHiddenScale, m_targetVisibleScale)
};

class UIContentSettingsPreset : public DataAsset, public UIContentSettings {
public:
    UIContentSettingsPreset() { m_contentConflictBehaviourID = ConflictBehaviour::SAME_CAT_MUTUALLY_EXCLUSIVE; }
    FIELDS(BASE(UIContentSettings))
};

// A page, popup, overlay, toast, tooltip or indicator, or a part of one. The UI manager makes it from its template and puts it on
// a canvas; then it can be shown and hidden any number of times. A page derives from this and overrides the steps it cares for:
//     loaded -> (WillAppear -> DidAppear -> WillDisappear -> DidDisappear) any number of times -> WillBeUnloaded -> WillUnload
class UIContent : public Component, protected UIContentSettings {
public:
    using UIContentSettings::AnimationType, UIContentSettings::Category;
    using UIContentSettings::TransitionBehaviour, UIContentSettings::ConflictBehaviour;
    INNER_ENUM(QueueBufferId, DEFAULT, LOW_PRI)
    INNER_ENUM(QueueReplaceID, DEFAULT)
    INNER_ENUM(QueuePushMode, DEFAULT, FRONT, REPLACE_SAME_ID)
    INNER_ENUM(TransitionState, HIDDEN, VISIBLE, IN_TRANSITION)          // where it is
    INNER_ENUM(TargetState, VISIBLE, HIDDEN, DESTROYED)                  // where it is going

    UIContent();
    ~UIContent() override;

    // A request that makes no sense now (showing what is shown) is ignored.
    void Show(QueuePushMode mode = QueuePushMode::DEFAULT);              // starts as soon as no other transition runs
    void ShowImmediately(QueuePushMode mode = QueuePushMode::DEFAULT);   // beside running ones
    void ShowAndUnloadOldOnCompleted(QueuePushMode mode = QueuePushMode::DEFAULT);   // as the new page
    void Hide();
    void HideAndUnload();
    bool SkipTransition();                                               // to its end; false when none runs

    Event<UIContent&> OnShowStarted, OnShowCompleted, OnHideStarted, OnHideCompleted, OnTransitionStart, OnTransitionCompleted;
    Event<> OnTransitionCompletedOneShot, OnHideCompletedOneShot;        // for `Once`: after the others
    static inline Event<UIContent&> OnDidAppear, OnDidDisappear;         // of any content
    static inline Event<UIContent&> OnNavigation;                        // the player came to a content that is tracked

    virtual void ContentDidLoad() {}                                     // after all contents of the same template were set up
    virtual void ContentWillBeUnloaded() {}                              // may come twice, and before it hides
    virtual bool ContentBackNavigation() { return false; }               // the back key; true: handled

    std::string contentName() const;                                     // of its template
    int orderInLayer() const { return m_orderInLayer; }
    bool scalingActive() const { return m_scalingActive; }
    bool IsFullHD() const { return m_isFullHD; }
    bool isVisibilityTracked() const { return m_isVisibilityTracked; }
    Category category() const { return m_category; }
    TransitionState transitionState() const { return m_transitionState; }
    TargetState currentTargetState() const { return m_currentTargetState; }
    bool contentIsUnloading() const { return m_isUnloading; }
    bool destroyCalled() const { return m_destroyCalled; }
    const Ref<UIManager>& uiManager() const { return m_uiManager; }
    const Ref<ApplicationContext>& appContext() const { return m_appContext; }
    const Ref<CanvasGroup>& canvasGroup() const { return m_canvasGroupRef; }
    const std::shared_ptr<SpriteAtlas>& atlas() const { return m_atlas; }
    int SortKey() const;                                                 // the back key asks the highest first

    QueueBufferId m_queueBufferId = QueueBufferId::DEFAULT;              // where it waits while that buffer is locked
    QueueReplaceID m_replaceID = QueueReplaceID::DEFAULT;
    float& currentTargetTransitionDuration() { return m_targetTransitionDurationSecs; }   // seconds
    void SetAnimationCurve(Curve curve) { m_animationCurve = std::move(curve); }
    void RestoreAnimationCurve() { m_animationCurve = m_originalAnimationCurve; }

    // An object that follows this content's life; a new one takes over from the old.
    void SetBehavior(std::unique_ptr<UIContentBehaviorBase> behavior);
    template<class B> B* GetBehavior() const { return dynamic_cast<B*>(m_contentBehaviour.get()); }

protected:
    virtual void ContentWillAppear();
    virtual void ContentDidAppear() {}
    virtual void ContentWillDisappear() {}
    virtual void ContentDidDisappear() {}
    virtual void ContentTransitionUpdate() {}                            // each frame of a transition
    virtual void ContentWillUnload() {}                                  // the last one
    virtual void ContentBehaviourSet(UIContentBehaviorBase& behavior) {}
    void OnDestroy() override;

    std::shared_ptr<SpriteAtlas> m_atlas;
    int m_orderInLayer = 0;                                              // which canvas; beyond the last: the persistent one

private:
    friend class UIManager;
    friend class UITransitionBehaviour;
    enum class How { Normal, Immediately, AsNewPage };
    void Initialize();
    void Tell(const char* what, void (UIContent::*step)());              // an error in a page's own step ends only that step
    void RequestShow(QueuePushMode mode, How how);
    void ConflictResolved();                                             // its turn has come
    void HandleConflictWithOtherContent(UIContent& other);
    void UpdateTransition();
    Vec3 Look(AnimationType type, bool visible) const;                   // alpha (as x), scale or position
    void Apply(AnimationType type, Vec3 look);
    void ShowStarted();                                                  // these four are the transition's reports
    void ShowCompleted();
    void HideStarted();
    void HideCompleted();
    void TransitionStarted();
    void Unload();

    std::shared_ptr<UIContentSettingsPreset> m_settingsPreset;           // takes the place of the own settings, but for the curve
    bool m_isTrackable = false, m_isFullHD = false, m_scalingActive = true, m_isVisibilityTracked = true;
    std::vector<int> m_disableLayerIndices;                              // canvases that nobody sees behind this one
    std::vector<Ref<UISceneAnimator>> m_showAnimations, m_hideAnimations;
    TargetState m_initialState = TargetState::HIDDEN;
    Vec3 m_targetHiddenSlidingPos{0}, m_targetVisibleSlidingPos{0};      // SLIDE
    FIELDS(BASE(UIContentSettings), m_settingsPreset, m_atlas, m_orderInLayer, m_isTrackable, m_isFullHD, m_disableLayerIndices,
           m_scalingActive, m_isVisibilityTracked, m_showAnimations, m_hideAnimations, m_queueBufferId, m_replaceID, m_initialState,
           m_targetHiddenSlidingPos, m_targetVisibleSlidingPos)

    TransitionState m_transitionState = TransitionState::HIDDEN;
    TargetState m_currentTargetState = TargetState::HIDDEN;
    How m_how = How::Normal;
    bool m_isWaiting = false, m_isUnloading = false, m_destroyCalled = false;
    Ref<UIManager> m_uiManager;
    Ref<ApplicationContext> m_appContext;
    Ref<CanvasGroup> m_canvasGroupRef;
    Curve m_originalAnimationCurve;
    std::unique_ptr<UITransitionBehaviour> m_transitionBehaviour;
    std::unique_ptr<UIContentBehaviorBase> m_contentBehaviour;
};

}  // namespace game
