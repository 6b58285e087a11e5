#include "flight/controls/virtual_joystick.h"

#include "app/master.h"
#include "engine/ui_kit.h"
#include "flight/base_level.h"
#include "flight/cameras/level_views.h"
#include "flight/controls/input_manager.h"

namespace game {

COMPONENT(VirtualJoystick, Graphic)

static constexpr float VP_OFF_CENTER_THRESH = 0.3f;    // parts of the picture around its middle, where no stick begins
static constexpr float GRAPHIC_CLAMP_LIMIT = 0.4f;     // how far the knob goes, in parts of the ring

Ref<VirtualJoystick> VirtualJoystick::Instance() {
    if (!m_Instance) m_Instance = Instantiate(TEMPLATE_NAME).GetBelow<VirtualJoystick>();
    return m_Instance;
}
void VirtualJoystick::Destroy() { if (m_Instance) m_Instance->node->GetAbove<Canvas>()->node->Destroy(), m_Instance = nullptr; }

bool VirtualJoystick::InteractionEnabled() const { return node->GetAbove<Canvas>()->Enabled(); }
void VirtualJoystick::SetInteractionEnabled(bool on) { node->GetAbove<Canvas>()->SetEnabled(on); }

Vec2 VirtualJoystick::InputVector() const {
    auto shaped = [](const Curve& curve, float way) { return std::copysign(curve.Evaluate(std::abs(way)), way); };
    return {shaped(m_SensitivityCurveX, m_InputVector.x), shaped(m_SensitivityCurveY, m_InputVector.y)};
}

bool VirtualJoystick::Hits(Vec2 local) const {
    if (m_currentPointerId != INVALID_POINTER_ID) return true;           // held: wherever the finger goes
    const auto level = FlownLevel();
    const auto camera = level ? level->views.currentMainCamera : Ref<Camera>();
    if (!camera || !camera->Running()) return false;
    const Rect& all = Rectangle()->LocalRect();
    const Vec2 screen = (local - all.min) / all.Size();
    const Vec2 view = (screen - camera->viewport.min) / camera->viewport.Size();
    return view.x >= 0 && view.x <= 1 && view.y >= 0 && view.y <= 1 && glm::distance(view, Vec2(0.5f)) > VP_OFF_CENTER_THRESH;
}

void VirtualJoystick::OnPointerDown(PointerEvent& e) {
    if (m_currentPointerId != INVALID_POINTER_ID) return;
    m_currentPointerId = e.finger;
    Vec2 local;
    if (Rectangle()->ScreenToLocal(e.position, local)) {
        m_home = m_ContainerTransform->LocalPosition();
        m_ContainerTransform->SetLocalPosition(Vec3(local, 0));
    }
    Tweens::Kill(m_Fade.Get());
    Tweens::Fade(m_Fade, 1, 0.12f);
    if (EventSystem::dragThreshold > 0) {             // it follows from the first pixel on
        if (auto input = InputManager::ActiveInputManager) input->DisableCameraTouchInteractions();
        m_prevDragTresh = std::exchange(EventSystem::dragThreshold, 0);
    }
    OnDrag(e);
}
void VirtualJoystick::OnDrag(PointerEvent& e) {
    Vec2 local;
    auto* ring = m_ContainerTransform->Rectangle();
    if (e.finger != m_currentPointerId || !ring->ScreenToLocal(e.position, local)) return;
    m_InputVector = (local - ring->LocalRect().Center()) / ring->Size() * 2.f;
    if (const float length = glm::length(m_InputVector); length > 1) m_InputVector /= length;
    m_JoistickImage->SetLocalPosition(Vec3(ring->Size() * GRAPHIC_CLAMP_LIMIT * m_InputVector, 0));
    if (RPlayerSettings::IsJoystickInverted) m_InputVector.y *= -1;
}
void VirtualJoystick::OnPointerUp(PointerEvent& e) { if (e.finger == m_currentPointerId) Release(); }
void VirtualJoystick::OnDisable() {
    if (m_currentPointerId != INVALID_POINTER_ID) Release();
    Graphic::OnDisable();
}
void VirtualJoystick::Release() {
    m_currentPointerId = INVALID_POINTER_ID;
    m_InputVector = {};
    m_JoistickImage->SetLocalPosition(Vec3(0));
    m_ContainerTransform->SetLocalPosition(m_home);
    Tweens::Kill(m_Fade.Get());
    m_Fade->SetAlpha(m_restAlpha);
    if (!m_prevDragTresh) return;
    EventSystem::dragThreshold = *std::exchange(m_prevDragTresh, {});
    if (auto input = InputManager::ActiveInputManager) input->RestoreCameraTouchInteractions();
}

}  // namespace game
