#pragma once
#include "layouts/element_cache.h"
#include "layouts/layout_animation.h"

namespace game {

// A list that shows what its adapter has. It can fade or move its elements when they come, go and change places; touches wait until that
// is over, and what is set up meanwhile comes next.
//     m_list->Setup(std::make_shared<UniformListAdapter<Flight>>(*m_row, flights));
// RecycleLayout is the one for long lists. EngineLayoutWrapper leaves the places to a layout group, FanLayout shows a hand of cards.
class DynamicLayout : public Component, public ISetupable<AdapterRef>, public ILayoutElement {
public:
    INNER_ENUM(AnimationState, None, ShowAnimation, HideAnimation, ReorderAnimation)

    void Setup(const AdapterRef& adapter) override;                      // null empties it
    const AdapterRef& Adapter() const { return m_adapter; }              // the one that shows now
    DynamicLayoutAnimationLibrary animations;

    virtual int ElementsCount() const = 0;
    virtual ElementRect GetRectForElement(int position) const = 0;
    virtual std::vector<DynamicLayoutCreatedElement> CreatedElements() const = 0;        // those with a view, in order
    bool TryGetCreateElement(int position, DynamicLayoutCreatedElement& element) const;

    void MarkForRebuild() { m_needRebuild = true; }                      // in the next frame, as if it was set up anew
    void Rebuild();
    void AddExtension(DynamicLayoutExtension& extension);
    void RemoveExtension(DynamicLayoutExtension& extension);
    void SetupWidth(float width) { SetupSize(0, width); }                // what it asks of the group that it stands in
    void SetupHeight(float height) { SetupSize(1, height); }
    LayoutSizes Sizes(int axis) const override { return m_sizes[axis]; }
    RectTransform& UiRect() const { return RectTransform::Of(*node); }

protected:
    void OnEnable() override;
    void OnUpdate() override { if (m_needRebuild) Rebuild(); }
    void OnDestroy() override;

    virtual void BeforeAdapterChanged() = 0;                             // give all views back
    virtual void OnAdapterChanged() = 0;                                 // take those that show
    virtual void FlushChanges() {}                                       // places are right afterwards
    virtual void ForceElementCreated(int position, bool force) {}        // it has a view although it is out of sight
    virtual void SetManualPositioningMode(bool on) {}                    // somebody else moves the views

    RectTransform& ParentUiRect() const { return RectTransform::Of(*node->Parent()); }
    AdapterRef m_adapter;
    std::optional<DynamicLayoutCache> m_cache;                           // from the first adapter on

private:
    void SetupSize(int axis, float size);
    AdapterRef Newest() const { return m_adapterToApply && *m_adapterToApply ? *m_adapterToApply : m_adapter; }
    void ApplyAdapter();
    Token Enter(AnimationState state);
    Task<bool> Ended(Task<> animation);                                  // whatever became of it; false when the list has gone meanwhile
    Task<> PlayHideAnimation();
    Task<> PlayShowAnimation();
    Task<> PlayReorderAnimation();
    Task<> Reorder(Token token);
    DynamicLayoutReorder ApplyNewOrder();
    void TryPlayNextAnimation();
    void OnOrderedChanged(const ReorderList& order);

    std::optional<AdapterRef> m_adapterToApply;                          // it waits for an animation; null: to be emptied
    bool m_needRebuild = false, m_needAdapterChangedAfterEnable = false;
    AnimationState m_animationState = AnimationState::None;
    Token m_animationCancellation;
    std::vector<Ref<DynamicLayoutExtension>> m_extensions;
    std::optional<ReorderList> m_newOrderToAnimate;
    std::vector<Ref<RectTransform>> m_elementsRemovedDuringAnimation;    // copies
    std::vector<int> m_forcedDuringAnimation;                            // out of sight, where some elements go
    LayoutSizes m_sizes[2];
    FIELDS(animations)
};

}  // namespace game
