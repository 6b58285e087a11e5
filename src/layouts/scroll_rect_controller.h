#pragma once
#include "engine/ui_kit.h"

namespace game {

// Moves the ScrollRect on its node to places of its own choice. With a constraint it only comes to rest where that lets it.
class ScrollRectController : public Component, public IBeginDrag, public IEndDrag {
public:
    std::function<Vec2(Vec2)> Constraint;                                // from a normalized position to the one allowed for it

    void Move(Vec2 position);                                            // glides there while there is a constraint
    void MoveImmediately(Vec2 position);
    Vec2 ConstrainPosition(Vec2 position) const;
    void OnBeginDrag(PointerEvent&) override { m_isDuringDrag = true; m_isDuringMove = false; }
    void OnEndDrag(PointerEvent&) override { m_isDuringDrag = false; }

protected:
    void OnCreate() override { m_scrollRect = node->Get<ScrollRect>(); }
    void OnUpdate() override;
    void OnDisable() override { m_isDuringDrag = false; }

private:
    void Show(Vec2 position);
    Ref<ScrollRect> m_scrollRect;
    bool m_isDuringDrag = false, m_isDuringMove = false;
    Vec2 m_targetMovePosition{0};
};

}  // namespace game
