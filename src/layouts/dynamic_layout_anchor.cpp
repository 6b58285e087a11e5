/*
 * Brings a chosen element of a list to an anchor's place by scrolling, and can hold the scrolling
 * to such places. The anchor takes requests and passes them to an algorithm that it gets from the
 * library when it is first attached. Right after a new adapter a request is kept until BeforeDraw.
 * For a list in a ScrollRect the algorithm turns an element's place into a normalized scroll
 * position and gives that to the controller.
 */
#include "layouts/dynamic_layout_anchor.h"

#include "layouts/dynamic_layout.h"

namespace game {

COMPONENT(DynamicLayoutAnchor, DynamicLayoutExtension)

void DynamicLayoutAnchor::OnAttach(DynamicLayout& to) {
    DynamicLayoutExtension::OnAttach(to);
    if (!m_algorithm) m_algorithm = RectScrollAnchorAlgorithmLibrary::CreateAlgorithm(to, *this);
    m_algorithm->OnAttach();
}
void DynamicLayoutAnchor::OnDetach(DynamicLayout& from) {
    DynamicLayoutExtension::OnDetach(from);
    m_algorithm->OnDetach();
}
void DynamicLayoutAnchor::SetPivot(Vec2 value) {
    // The new value is stored in any case, but only a move beyond the tolerance is passed on.
    if (glm::distance(value, std::exchange(m_pivot, value)) > 1e-5f && m_algorithm) m_algorithm->OnParametersChanged();
}
void DynamicLayoutAnchor::SetConstrainAnchoring(bool on) {
    if (std::exchange(m_constrainAnchoring, on) != on && m_algorithm) m_algorithm->OnParametersChanged();
}

// What is asked for right after a new adapter waits until the new places are final, but not until they were drawn.
void DynamicLayoutAnchor::Request(int position, bool animate) {
    if (position < 0 || !IsAttached() || position >= layout->ElementsCount()) return;
    // Only the last request before drawing counts, as each one replaces the one before.
    if (m_applied) m_moveToAfterApply = {position, animate}; else Move(position, animate);
}
void DynamicLayoutAnchor::OnAdapterApplied(const AdapterRef&) {
    // A wish that was meant for the previous adapter is dropped.
    m_moveToAfterApply = {};
    // The exchange returns true if a callback is already waiting, so several adapters before one
    // draw register it once.
    if (!std::exchange(m_applied, true)) World::Get().BeforeDraw.Once({this, &DynamicLayoutAnchor::MoveAfterApply});
}
void DynamicLayoutAnchor::MoveAfterApply() {
    m_applied = false;
    if (auto wish = std::exchange(m_moveToAfterApply, {}); wish && Alive()) Move(wish->position, wish->animate);
}
void DynamicLayoutAnchor::Move(int position, bool animate) {
    if (animate) m_algorithm->MoveToElement(position); else m_algorithm->MoveToElementImmediately(position);
}

// ---- Lists in a ScrollRect ----------------------------------------------------------------------------------------------
namespace {
// Uses two opposite corners as minimum and maximum, which fits only while the rectangle isn't
// rotated.
Rect Pixels(const RectTransform& rect) {
    Vec3 corners[4];
    rect.WorldCorners(corners);
    return {Vec2(corners[0]), Vec2(corners[2])};
}

class DynamicLayoutRectScrollAnchorAlgorithm : public DynamicLayoutAnchorAlgorithm {
public:
    DynamicLayoutRectScrollAnchorAlgorithm(ScrollRect& scroll, DynamicLayoutAnchor& anchor) : m_scroll(&scroll), m_anchor(&anchor) {}

    void OnAttach() override {
        m_controller = &m_scroll->node->GetOrAdd<ScrollRectController>();
        OnParametersChanged();
    }
    void OnDetach() override { if (m_controller) m_controller->Constraint = {}; }
    void OnParametersChanged() override {
        if (!m_controller) return;
        m_controller->Constraint = {};
        // The controller holds this function, so the captured Ref tells whether the algorithm
        // still exists. An empty list has no nearest element and leaves the position as it is.
        if (m_anchor->ConstrainAnchoring()) m_controller->Constraint = [this, alive = Ref(this)](Vec2 position) {
            return alive && Layout().ElementsCount() ? PositionFor(Nearest(position)) : position;
        };
    }
    void MoveToElementImmediately(int element) override { if (m_controller) m_controller->MoveImmediately(Target(element)); }
    void MoveToElement(int element) override { if (m_controller) m_controller->Move(Target(element)); }
    int GetNearestElement() const override { return m_scroll ? Nearest(m_scroll->NormalizedPosition()) : 0; }

private:
    const DynamicLayout& Layout() const { return *m_anchor->Layout(); }
    Vec2 Target(int element) const {
        // The rectangles read below have to be laid out first, or the target would come from old
        // places.
        Canvas::UpdateAll();
        const Vec2 now = m_scroll->NormalizedPosition(), wanted = PositionFor(element);
        // An axis that doesn't scroll keeps its present position.
        return {m_scroll->horizontal ? wanted.x : now.x, m_scroll->vertical ? wanted.y : now.y};
    }
    // The normalized position, perhaps beyond 0 to 1, that brings the element's point to the middle of the anchor.
    Vec2 PositionFor(int element) const {
        const RectTransform& list = Layout().UiRect();
        const ElementRect e = Layout().GetRectForElement(element);
        const Rect& own = list.LocalRect();
        // Element places count down from the list's top, while local y goes up. With the top at 0,
        // e.y = 100 and a height of 50, a pivot y of 1 gives -100, 0.5 gives -125 and 0 gives
        // -150.
        const Vec2 pivot = m_anchor->Pivot(), inList(own.min.x + e.x + e.width * pivot.x, own.max.y - e.y - e.height * (1 - pivot.y));
        const Rect content = Pixels(*m_scroll->content);
        const Rect view = Pixels(m_scroll->viewport ? *m_scroll->viewport : *m_scroll->node->Rectangle());
        const Vec2 point = Vec2(list.node->ToWorld() * Vec4(inList, 0, 1)) - content.min;
        // The way is how far the content has to shift, and hidden is how much of it doesn't fit.
        // With a content of 1000, a view of 400, the point at 500 and the anchor at 200, it is 300
        // of 600, so 0.5.
        const Vec2 way = point - (Pixels(*m_anchor->node->Rectangle()).Center() - view.min), hidden = content.Size() - view.Size();
        // Where content and view are equally large there is nothing to scroll, and 0 avoids
        // dividing by almost nothing.
        return {std::abs(hidden.x) > 0.01f ? way.x / hidden.x : 0, std::abs(hidden.y) > 0.01f ? way.y / hidden.y : 0};
    }
    int Nearest(Vec2 position) const {
        // The factors are 1 or 0, so distance along an axis that doesn't scroll has no weight.
        const Vec2 counts(m_scroll->horizontal, m_scroll->vertical);
        int nearest = 0;
        float least = FLT_MAX;
        for (int i = 0; i < Layout().ElementsCount(); ++i)
            if (const float away = glm::length((PositionFor(i) - position) * counts); away < least) {
                least = away;
                nearest = i;
            }
        return nearest;
    }
    Ref<ScrollRect> m_scroll;
    Ref<ScrollRectController> m_controller;
    Ref<DynamicLayoutAnchor> m_anchor;
};

// It lies in the viewport, or in a content there.
std::unique_ptr<DynamicLayoutAnchorAlgorithm> InScrollRect(DynamicLayout& layout, DynamicLayoutAnchor& anchor) {
    Node* parent = layout.node->Parent();
    // The nearer ancestor is tried first, and a missing one is passed over.
    for (Node* above : {parent, parent ? parent->Parent() : nullptr})
        if (auto scroll = above ? above->Get<ScrollRect>() : Ref<ScrollRect>())
            return std::make_unique<DynamicLayoutRectScrollAnchorAlgorithm>(*scroll, anchor);
    return nullptr;
}
std::vector<RectScrollAnchorAlgorithmLibrary::Definition>& Definitions() {
    // Created at the first call, so registering works even during static initialization.
    static std::vector<RectScrollAnchorAlgorithmLibrary::Definition> all{InScrollRect};
    return all;
}
}  // namespace

void RectScrollAnchorAlgorithmLibrary::RegisterAlgorithm(Definition definition) { Definitions().push_back(std::move(definition)); }
std::unique_ptr<DynamicLayoutAnchorAlgorithm>
RectScrollAnchorAlgorithmLibrary::CreateAlgorithm(DynamicLayout& layout, DynamicLayoutAnchor& anchor) {
    // The first definition that returns an algorithm wins, so the built-in one comes before
    // registered ones.
    for (auto& definition : Definitions()) if (auto algorithm = definition(layout, anchor)) return algorithm;
    // The base algorithm stands in when none fits, so the anchor can call m_algorithm without
    // testing for null once it was attached.
    return std::make_unique<DynamicLayoutAnchorAlgorithm>();
}

}  // namespace game
