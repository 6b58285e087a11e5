#pragma once
#include "engine/engine.h"
#include "engine/ui/events.h"
#include "engine/ui/graphic.h"

namespace game {

// A stick to steer with a finger or the mouse. It appears below a touch anywhere in the outer part of the picture; the middle is for
// looking around. All else on the screen lies above it.
class VirtualJoystick : public Graphic, public IPointerDown, public IDrag, public IPointerUp {
public:
    static constexpr const char* TEMPLATE_NAME = "UI/Cockpit/VirtualJoystickCanvas";
    static Ref<VirtualJoystick> Instance();                              // made when there is none
    static bool HasInstance() { return bool(m_Instance); }
    static void Destroy();

    bool InteractionEnabled() const;
    void SetInteractionEnabled(bool on);
    Vec2 InputVector() const;                                            // -1 to 1 each: right, and up

    bool Hits(Vec2 local) const override;
    void OnPointerDown(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnPointerUp(PointerEvent& e) override;

protected:
    void OnDisable() override;
    void Build(Paint&) override {}

private:
    void Release();
    static constexpr int INVALID_POINTER_ID = -1;
    static inline Ref<VirtualJoystick> m_Instance;
    Ref<Node> m_ContainerTransform, m_JoistickImage;                     // the ring, which is placed below the finger; the knob in it
    Ref<CanvasGroup> m_Fade;
    float m_restAlpha = 0;                                               // of the stick while nobody holds it
    Curve m_SensitivityCurveX = Curve::Linear(0, 0, 1, 1), m_SensitivityCurveY = Curve::Linear(0, 0, 1, 1);
    int m_currentPointerId = INVALID_POINTER_ID;
    std::optional<float> m_prevDragTresh;                                // of the whole UI, while a finger steers
    Vec2 m_InputVector{0};
    Vec3 m_home{0};
    FIELDS(m_ContainerTransform, m_JoistickImage, m_Fade, m_restAlpha, m_SensitivityCurveX, m_SensitivityCurveY)
};

}  // namespace game
