#pragma once
#include "engine/ui_kit.h"
#include "ui/animators/slide_animator.h"

namespace game {

// A scroll view that tells of its drags.
class ScrollRectEvent : public ScrollRect {
public:
    Event<> InitPotentialDrag, BeginDrag, EndDrag, Drag;
    void OnPotentialDrag(PointerEvent& e) override { ScrollRect::OnPotentialDrag(e); InitPotentialDrag(); }
    void OnBeginDrag(PointerEvent& e) override { ScrollRect::OnBeginDrag(e); BeginDrag(); }
    void OnEndDrag(PointerEvent& e) override { ScrollRect::OnEndDrag(e); EndDrag(); }
    void OnDrag(PointerEvent& e) override { ScrollRect::OnDrag(e); Drag(); }
};

// Makes a sideways list of equally spaced items come to rest on one of them. A short swipe goes to the next.
class ScrollRectScroller : public Component, public IBeginDrag, public IEndDrag {
public:
    const Ref<ScrollRect>& scrollRect() const { return m_scrollRect; }
    Event<int> ScrollEndedOnItemIdx, CentralItemIdxChanged;

    void SetItemsNumber(int numbers);
    void ScrollTo(float normalizedHorizontalTargetPos, bool instantSnap);
    void SnapToIndex(int index);

    void OnBeginDrag(PointerEvent& e) override;
    void OnEndDrag(PointerEvent&) override { m_command = ScrollCommand::RELEASED; }

protected:
    void OnUpdate() override;

private:
    enum class ScrollCommand { NONE, SCROLLING, RELEASED, CLICKED };
    int CentralItem() const { return RoundToInt(Position() * float(m_currentItemsNumber - 1)); }
    float Position() const { return m_scrollRect->NormalizedPosition().x; }
    void SetPosition(float x) { m_scrollRect->SetNormalizedPosition({x, m_scrollRect->NormalizedPosition().y}); }
    float SnapStep() const { return m_currentItemsNumber > 1 ? 1.0f / float(m_currentItemsNumber - 1) : 1; }
    void HandleOnScrollValueChanged(Vec2 position);

    Ref<ScrollRect> m_scrollRect;
    Curve m_snappingCurve = Curve::EaseInOut(0, 0, 1, 1);                // more speed the farther it has to go
    bool m_instantSnap = false;
    float m_minSpeed = 0.01f, m_speedFactor = 10, m_snapTreshPerc = 0.02f;
    float m_velocitySnapTresh = 1500;                                    // units a second; faster flings slow down first
    int m_currentItemsNumber = 1, m_currentItemIdx = 0, m_dragStartedFromItemIdx = 0;
    float m_targetHNPos = 0;
    ScrollCommand m_command = ScrollCommand::NONE;
    FIELDS(m_scrollRect, m_snappingCurve, m_instantSnap, m_minSpeed, m_speedFactor, m_snapTreshPerc, m_velocitySnapTresh)
};

// Slides one of several items out to mark it.
class ItemSelector : public Component {
public:
    void AddTarget(Ref<SlideAnimator> target);
    void Select(int index);
    void Deselect(int index);
    void DeselectInstant(int index);
    void Reset();
private:
    Ref<SlideAnimator> At(int index) const { return index >= 0 && index < int(m_targets.size()) ? m_targets[index] : nullptr; }
    Vec2 m_normalPosition{0}, m_targetPosition{0, 18};
    float m_transitionDuration = 0.3f;                                   // seconds
    std::vector<Ref<SlideAnimator>> m_targets;
    int m_prevSelectedIndex = -1;
    FIELDS(m_normalPosition, m_targetPosition, m_transitionDuration, m_targets)
};

}  // namespace game
