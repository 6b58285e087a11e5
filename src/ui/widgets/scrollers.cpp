/*
 * Brings a sideways list to rest on an item, and slides one of several items out to mark it. A
 * swipe takes the scroller from SCROLLING through RELEASED to CLICKED: the drag handlers set the
 * first two, a change of position or OnUpdate picks the item, and OnUpdate steps towards it until
 * the command is NONE. Positions run from 0 to 1 over the items, so SetItemsNumber has to come
 * before any index is used.
 */
#include "ui/widgets/scrollers.h"

namespace game {

COMPONENT(ScrollRectEvent, ScrollRect)
COMPONENT(ScrollRectScroller)
COMPONENT(ItemSelector)

void ScrollRectScroller::SetItemsNumber(int numbers) {
    // An empty list counts as one item, so that the number of gaps is 0 and not -1.
    m_currentItemsNumber = std::max(numbers, 1);
    m_scrollRect->Stop();
    m_scrollRect->changed.Add(this, &ScrollRectScroller::HandleOnScrollValueChanged);
}
void ScrollRectScroller::OnBeginDrag(PointerEvent& e) {
    if (e.dragged != node) return;                                       // it was handed on to the page: no sideways drag
    m_command = ScrollCommand::SCROLLING;
    m_currentItemIdx = m_dragStartedFromItemIdx = CentralItem();
}
// Towards the item that the swipe goes to; content that moves to the right shows earlier ones.
void ScrollRectScroller::HandleOnScrollValueChanged(Vec2 position) {
    const float speed = m_scrollRect->velocity.x;
    // Once the command is CLICKED this returns at once, so the scroller's own steps do not choose
    // an item again.
    if (m_command != ScrollCommand::RELEASED || std::abs(speed) >= m_velocitySnapTresh) return;
    const float steps = position.x / SnapStep();
    // With 5 items a step is 0.25, so position 0.6 is 2.4 steps: content moving right goes to item
    // 2, moving left to item 3.
    int item = ToInt(speed > 0 ? std::floor(steps) : std::ceil(steps));
    // Begun on item 2 and let go at 2.3 steps while moving right, floor gives 2 again, so it goes
    // to 1.
    if (item == m_dragStartedFromItemIdx && speed != 0) item += speed > 0 ? -1 : 1;      // a short one still goes to the next
    SnapToIndex(item);
}
// The clamp catches an index beyond the ends: with 5 items, 5 would give 1.25 and becomes 1.
void ScrollRectScroller::SnapToIndex(int index) { ScrollTo(m_currentItemsNumber < 2 ? 0 : Clamp01(float(index) * SnapStep()), false); }
void ScrollRectScroller::ScrollTo(float target, bool instantSnap) {
    m_targetHNPos = target;
    if (!instantSnap && !m_instantSnap) { m_command = ScrollCommand::CLICKED; return; }
    m_command = ScrollCommand::NONE;
    SetPosition(target);
    m_currentItemIdx = CentralItem();
    CentralItemIdxChanged(m_currentItemIdx);
    ScrollEndedOnItemIdx(m_currentItemIdx);
}
void ScrollRectScroller::OnUpdate() {
    int central = CentralItem();
    if (std::exchange(m_currentItemIdx, central) != central) CentralItemIdxChanged(central);
    if (m_command == ScrollCommand::RELEASED && m_scrollRect->velocity.x == 0) SnapToIndex(central);       // held still, then let go
    if (m_command != ScrollCommand::CLICKED) return;
    // m_minSpeed keeps it moving near the target, where the curve is almost 0.
    float left = m_targetHNPos - Position(), step = Time::dt * m_speedFactor * (m_minSpeed + m_snappingCurve.Evaluate(std::abs(left)));
    // What is still left after this frame; the clamp prevents overshooting. With 0.25 to go and a
    // step of 0.1, 0.15 is left.
    left -= std::clamp(left, -step, step);
    bool there = std::abs(left) < SnapStep() * m_snapTreshPerc;
    SetPosition(there ? m_targetHNPos : m_targetHNPos - left);
    if (!there) return;
    m_command = ScrollCommand::NONE;
    ScrollEndedOnItemIdx(CentralItem());
}

void ItemSelector::AddTarget(Ref<SlideAnimator> target) {
    target->Set(Vec3(m_normalPosition, 0), Vec3(m_targetPosition, 0), m_transitionDuration);
    m_targets.push_back(std::move(target));
}
void ItemSelector::Select(int index) {
    if (index == m_prevSelectedIndex) return;
    // The first time the old index is -1, for which At gives null, so nothing slides back.
    Deselect(std::exchange(m_prevSelectedIndex, index));
    if (auto target = At(index)) {
        target->StopAnimation(UISceneAnimator::ToBeginning);                                     // it may still be on its way back
        target->StartAnimation();
    }
}
void ItemSelector::Deselect(int index) {
    if (auto target = At(index)) {
        target->StopAnimation();
        target->StartAnimation(UISceneAnimator::Backwards);
        target->AnimationEndedOneShotEvent.Once(target, [t = target.Get()] { t->StopAnimation(UISceneAnimator::ToBeginning); });
    }
}
void ItemSelector::DeselectInstant(int index) { if (auto target = At(index)) target->StopAnimation(UISceneAnimator::ToBeginning); }
// Back at -1, the next Select of the same index slides it out again instead of returning early.
void ItemSelector::Reset() { DeselectInstant(std::exchange(m_prevSelectedIndex, -1)); }

}  // namespace game
