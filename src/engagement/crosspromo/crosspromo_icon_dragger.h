#pragma once
#include "engine/ui_kit.h"

namespace game {

// The bubble. A tap opens it; held longer it follows the finger, and drifts back to its place when it is let go.
class CrosspromoIconDragger : public Component, public IPointerDown, public IDrag, public IPointerUp {
public:
    Event<> onClick;
    void Show(std::shared_ptr<Sprite> picture) { m_picture->SetSprite(std::move(picture)); }

protected:
    void OnUpdate() override;
    void OnPointerDown(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnPointerUp(PointerEvent& e) override;

private:
    void Click() { onClick(); }
    Ref<RectTransform> m_bubble;                      // what moves
    Ref<Image> m_picture;
    Ref<Sequencer> m_open;
    FIELDS(m_bubble, m_picture, m_open)
    bool m_isHeld = false;
    double m_downTime = 0, m_upTime = 0;              // real time
    Vec2 m_destination{0}, m_start{0};                // of the bubble, from its place
};

}  // namespace game
