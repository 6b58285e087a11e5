/*
 * Lays all cards of a list out as a fan and turns them over one at a time, round and round.
 * m_selectedNumber says which card is in front, and Target works out from it where each card
 * belongs. A turn either puts the cards there at once or hands their targets to
 * FanLayoutAnimation. While that runs, m_moving holds its token and further turns are refused; a
 * new adapter cancels it.
 */
#include "layouts/fan_layout.h"

namespace game {

COMPONENT(FanLayoutParameters)
COMPONENT(DefaultFanLayoutParameters, FanLayoutParameters)
COMPONENT(FanLayoutAnimation)
COMPONENT(FanLayout, DynamicLayout)

// ---- Places -------------------------------------------------------------------------------------------------------------
ElementRect FanLayout::GetRectForElement(int) const {
    const Rect& own = UiRect().LocalRect();
    return {own.min.x, own.min.y, own.Width(), own.Height()};
}
FanLayoutAnimationElementData FanLayout::Target(int position) const {
    // Counts from the front card: of 5 cards with 3 selected, card 3 gets 0, card 4 gets 1 and
    // card 0 gets Wrap(-3), which is 2.
    const int inner = Wrap(position - m_selectedNumber);
    FanLayoutAnimationElementData data{m_created[size_t(position)].uiRect};
    // Without parameters the defaults stand, and all cards lie on one pile, unturned and at full
    // scale.
    if (auto p = node->Get<FanLayoutParameters>()) {
        data.targetPosition = p->GetAnchoredPosition(inner);
        data.targetRotation = p->GetLocalEulerAngles(inner);
        data.targetScale = p->GetLocalScale(inner);
    }
    return data;
}
void FanLayout::UpdateElementsPositionsImmediately() {
    for (int inner = ElementsCount(); inner--;) {     // the front one last: it is drawn on top
        const auto to = Target(Wrap(inner + m_selectedNumber));
        if (!to.uiRect) continue;
        to.uiRect->SetAnchoredPosition(to.targetPosition);
        to.uiRect->node->SetLocalEuler(to.targetRotation);
        to.uiRect->node->SetLocalScale(to.targetScale);
        to.uiRect->node->SetLast();
    }
}
void FanLayout::BeforeAdapterChanged() {
    // Before the cards go back, so that no motion goes on with a view that has been handed in.
    // Backwards below, so that position 0 is served first again.
    if (auto moving = std::exchange(m_moving, {})) moving->Cancel();
    for (auto i = m_created.rbegin(); i != m_created.rend(); ++i) if (i->uiRect) m_cache->Push(*i->uiRect);
    m_created.clear();
}
void FanLayout::OnAdapterChanged() {
    for (int p = 0; p < ElementsCount(); ++p) m_created.push_back({p, &m_cache->Pop(p)});
    // The selected number stays from the adapter before, and Wrap fits it in: 4 with only 3 cards
    // puts card 1 in front.
    UpdateElementsPositionsImmediately();
}

// ---- Turning over -------------------------------------------------------------------------------------------------------
void FanLayout::MoveToNextImmediately(Tell tell) {
    if (!CanMove()) return;
    m_selectedNumber = Wrap(std::min(m_selectedNumber + 1, ElementsCount()));
    UpdateElementsPositionsImmediately();
    if (tell == Tell::Yes) selectedChanged(m_selectedNumber);
}
void FanLayout::MoveToPreviousImmediately() {
    if (!CanMove()) return;
    // From 0 this goes to -1, which Wrap makes the last card.
    m_selectedNumber = Wrap(m_selectedNumber - 1);
    UpdateElementsPositionsImmediately();
    selectedChanged(m_selectedNumber);
}
void FanLayout::MoveToNext() {
    if (!node->Get<FanLayoutAnimation>()) MoveToNextImmediately();
    else if (CanMove()) Animate(Step::Next);
}
void FanLayout::MoveToPrevious() {
    if (!node->Get<FanLayoutAnimation>()) MoveToPreviousImmediately();
    else if (CanMove()) Animate(Step::Previous);
}
Task<> FanLayout::Animate(Step step) {
    const int front = Wrap(m_selectedNumber), other = step == Step::Next ? front : Wrap(front - 1);      // the card that goes all the way
    // Has to change before Target is called, which counts from it. Of 5 cards with 2 in front,
    // Next makes 3 the front one and sends 2 to inner place 4; Previous brings 1 from there to the
    // front.
    m_selectedNumber = Wrap(step == Step::Next ? front + 1 : front - 1);
    FanLayoutAnimationData data;
    for (auto& card : m_created) if (card.position != other) data.toMove.push_back(Target(card.position));
    (step == Step::Next ? data.toHide : data.toShow) = Target(other);
    // Set before the event, so that a listener can't start another turn in the middle of this one.
    const Token token = m_moving.emplace();
    selectedChanged(m_selectedNumber);
    co_await node->Get<FanLayoutAnimation>()->Animate(std::move(data), token);
    if (!token.Result().Finished()) m_moving = {};    // else another adapter has put all of them in their places
}

// ---- Motion -------------------------------------------------------------------------------------------------------------
namespace {
struct Motion {
    float time;
    Curve dynamic;
    Token token;
    template<class T, class F> Task<> Go(Ref<RectTransform> card, T from, T to, F set) const {
        // The card may be gone before the motion ends, so it is tested at each step.
        return LayoutMotion::Run(time, dynamic, token, [=](float t) { if (card) set(*card, Lerp(from, to, t)); });
    }
};

Task<> Slide(Ref<RectTransform> card, Vec2 to, const Motion& m) {
    return m.Go(card, card->AnchoredPosition(), to, [](RectTransform& c, Vec2 at) { c.SetAnchoredPosition(at); });
}
Task<> Turn(Ref<RectTransform> card, Vec3 to, const Motion& m) {
    return m.Go(card, card->node->LocalEuler(), to, [](RectTransform& c, Vec3 angles) { c.node->SetLocalEuler(angles); });
}
Task<> TurnTheShorterWay(Ref<RectTransform> card, Vec3 to, const Motion& m) {
    const Vec3 from = card->node->LocalEuler();       // 0 to 360
    // Adds whole turns until the target is at most half a turn away, for each axis by itself: from
    // 350 to 10 the goal becomes 370, so the card turns by 20 and not back by 340.
    return Turn(card, to + 360.0f * glm::round((from - to) / 360.0f), m);
}
Task<> Scale(Ref<RectTransform> card, Vec3 to, const Motion& m) {
    return m.Go(card, card->node->LocalScale(), to, [](RectTransform& c, Vec3 scale) { c.node->SetLocalScale(scale); });
}
std::vector<Task<>> GoTo(const FanLayoutAnimationElementData& e, const Motion& m) {
    return {Slide(e.uiRect, e.targetPosition, m), TurnTheShorterWay(e.uiRect, e.targetRotation, m), Scale(e.uiRect, e.targetScale, m)};
}
}  // namespace

Task<> FanLayoutAnimation::Animate(FanLayoutAnimationData data, Token token) {
    std::vector<Task<>> tasks;
    if (data.toHide) tasks.push_back(AnimateHideOrShow(*data.toHide, m_hideAnimation, Way::ToBack, token));
    if (data.toShow) tasks.push_back(AnimateHideOrShow(*data.toShow, m_showAnimation, Way::ToFront, token));
    for (auto& element : data.toMove) tasks.push_back(AnimateMove(element, token));
    // Cancelling ends here, so FanLayout::Animate goes on after its wait and can look at the
    // token.
    try { co_await LayoutMotion::All(std::move(tasks)); } catch (const Cancelled&) {}
}
Task<> FanLayoutAnimation::AnimateMove(Element element, Token token) {
    co_await LayoutMotion::Wait(m_moveAnimation.delay, token);
    // GoTo reads the starting place only now, after the delay.
    co_await LayoutMotion::All(GoTo(element, {m_moveAnimation.time, m_moveAnimation.dynamic, token}));
}
// Both cards wait and come in as `hideAnimation` says; only the way out differs.
Task<> FanLayoutAnimation::AnimateHideOrShow(Element element, HideOrShowAnimationOptions options, Way way, Token token) {
    co_await LayoutMotion::Wait(m_hideAnimation.moveOutDelay, token);
    const Ref<RectTransform> card = element.uiRect;
    // The slide has its own time; turning and scaling share the other. With the defaults they take
    // 0.2 and 0.4.
    const Motion out{options.moveOutTime, options.moveOutDynamic, token}, turning{options.moveInTime, options.moveInDynamic, token};
    // All three start from how the card lies now. Turn is used as it is, so a rotation of 360
    // makes a full round, which the shorter way would drop.
    co_await LayoutMotion::All({Slide(card, card->AnchoredPosition() + options.moveOutShift, out),
                                Turn(card, card->node->LocalEuler() + Vec3(0, 0, options.moveOutRotation), turning),
                                Scale(card, card->node->LocalScale() * options.moveOutScale, turning)});
    co_await LayoutMotion::Wait(m_hideAnimation.moveInDelay, token);
    // The drawing order changes between the way out and the way in, when the card has been shifted
    // aside.
    if (way == Way::ToFront) card->node->SetLast(); else card->node->SetFirst();
    co_await LayoutMotion::All(GoTo(element, {m_hideAnimation.moveOutTime, m_hideAnimation.moveOutDynamic, token}));
}

}  // namespace game
