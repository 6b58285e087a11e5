#pragma once
#include "engine/ui_kit.h"

namespace game {

// Reports the back key: a phone's, or Escape.
class InputObservable : public Component {
public:
    Event<> CancelPressed;                                               // once a press
protected:
    void OnUpdate() override { if (EventSystem::BackPressed()) CancelPressed(); }
};

// Reports the pointer over its node, and tells drags along the screen from those up and down it.
class UIInputObservable : public Component, public IPointerDown, public IPointerUp, public IPointerClick, public IBeginDrag, public IDrag,
                          public IEndDrag {
public:
    using PointerHeard = Event<PointerEvent&>;
    PointerHeard PointerDown, PointerUp, PointerClick, DragStarted, Dragging, DragEnded, HorizontalDragStarted, DraggingHorizontally,
        HorizontalDragEnded, VerticalDragStarted, DraggingVertically, VerticalDragEnded;

    void SetDirectionalRatio(float horVerRatio) { m_horVertRatio = Clamp01(horVerRatio); }   // 1: every drag is horizontal

    void OnPointerDown(PointerEvent& e) override { PointerDown(e); }
    void OnPointerUp(PointerEvent& e) override { PointerUp(e); }
    void OnPointerClick(PointerEvent& e) override { PointerClick(e); }
    void OnBeginDrag(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnEndDrag(PointerEvent& e) override;

private:
    bool Horizontal(const PointerEvent& e) const;
    enum class DraggingState { IDLING, DRAGGING_HORIZONTALLY, DRAGGING_VERTICALLY } m_draggingState = DraggingState::IDLING;
    float m_horVertRatio = 0.5f;
    FIELDS(m_horVertRatio)
};

}  // namespace game
