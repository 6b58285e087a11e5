#include "cockpit/systems/input_rotor.h"

#include "engine/ui_kit.h"

namespace game {

COMPONENT(InputRotor)

// Close to the middle, where a circle would be too small for a finger, up and to the right is more.
void InputRotor::OnDrag(PointerEvent& e) {
    constexpr float close = 30;                        // units
    static constexpr Vec2 centers[] = {{0.5f, 0.5f}, {0.5f, 1}, {0, 0.5f}, {1, 0.5f}, {0.5f, 0}};
    const RectTransform& area = *(m_dial ? m_dial : Ref<Node>(node))->Rectangle();
    Vec2 now, before;
    if (!area.ScreenToLocal(e.position, now) || !area.ScreenToLocal(e.position - e.delta, before)) return;

    const Vec2 center = area.LocalRect().min + centers[int(CenterType)] * area.Size();
    now -= center;
    before -= center;
    const bool turns = glm::length(now) > close && glm::length(before) > close;
    const float angle = turns ? -WrapAngle(Degrees(std::atan2(now.y, now.x) - std::atan2(before.y, before.x)))
                              : (now.x - before.x + now.y - before.y) * 0.5f;
    node->Send("OnRotate", {double(angle), {}});
}

}  // namespace game
