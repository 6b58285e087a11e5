/*
 * Sorts drags into horizontal and vertical events, after a general event for each step. The
 * direction found at the start is kept as a state until the drag ends.
 */
#include "ui/input_observable.h"

namespace game {

COMPONENT(InputObservable)
COMPONENT(UIInputObservable)

bool UIInputObservable::Horizontal(const PointerEvent& e) const {
    // At 0.5 the longer side wins, and a tie is horizontal; at 0.25 a move must go three times as
    // far sideways as up or down.
    return std::abs(e.delta.x) * m_horVertRatio >= std::abs(e.delta.y) * (1 - m_horVertRatio);
}
// A direction that nobody listens to is not followed.
void UIInputObservable::OnBeginDrag(PointerEvent& e) {
    DragStarted(e);
    if (Horizontal(e)) {
        if (HorizontalDragStarted.Empty()) return;
        m_draggingState = DraggingState::DRAGGING_HORIZONTALLY;
        HorizontalDragStarted(e);
    } else if (!VerticalDragStarted.Empty()) {
        m_draggingState = DraggingState::DRAGGING_VERTICALLY;
        VerticalDragStarted(e);
    }
}
void UIInputObservable::OnDrag(PointerEvent& e) {
    Dragging(e);
    if (!Horizontal(e)) DraggingVertically(e);
    else if (m_draggingState == DraggingState::DRAGGING_HORIZONTALLY) DraggingHorizontally(e);
}
void UIInputObservable::OnEndDrag(PointerEvent& e) {
    DragEnded(e);
    if (m_draggingState == DraggingState::DRAGGING_HORIZONTALLY && !HorizontalDragEnded.Empty()) HorizontalDragEnded(e);
    else VerticalDragEnded(e);
    m_draggingState = DraggingState::IDLING;
}

}  // namespace game
