#pragma once
#include "engine/engine.h"

namespace engine { class Label; }

namespace game {

// What the pilot reads while he stops at the gate. It sits on the airplane, near its nose, at the point that has to come to rest in the
// box.
class ParkingCameraScript : public Component {
public:
    void DisplayData(float distance, bool reached, float suggestedSpeed, float speed, float countdown, float firstCriticalCountdown,
                     float secondCriticalCountdown);                     // metres, knots, seconds
    void DisplayMessage(const std::string& message);
    std::string Message() const;                                         // that is shown
    void Show(bool on);
    bool IsShown() const;

private:
    void SetLabelColor(const Ref<engine::Label>& label, float animationTime, Color color1, Color color2);
    void Pulse(const Ref<engine::Label>& label, float& animationTime, Color dark, Color bright);
    Color m_green{0.37f, 0.87f, 0.63f}, m_red{1, 0.52f, 0.5f}, m_darkRed{0.65f, 0.14f, 0.19f}, m_yellow{1, 0.75f, 0.27f},
        m_darkYellow{0.65f, 0.35f, 0.03f};
    Curve m_animationCurve = Curve::EaseInOut(0, 0, 1, 1);
    float m_animationSpeed = 1;                                          // pulses a second
    float m_speedAnimationTime = 0, m_distanceScaleAnimationTime = 0, m_countdownScaleAnimationTime = 0;
    Ref<Node> m_overlay;
    Ref<engine::Label> m_speedLabel, m_distanceLabel, m_countdownLabel, m_messageLabel;
    FIELDS(m_green, m_red, m_darkRed, m_yellow, m_darkYellow, m_animationCurve, m_animationSpeed)
};

}  // namespace game
