#pragma once
#include "engine/engine.h"

namespace game {

// The arrow on the compass that points at where the flight leads now. Scripts ask it whether the airplane flies there.
class GUI_Compass_Target : public Component {
public:
    static inline float EffectiveAngle = 0;                              // from the target to the nose, clockwise, 0 to 360 degrees
    static bool hasCorrectHeading() { return EffectiveAngle <= 65 || EffectiveAngle >= 295; }
    static bool hasCorrectHeadingToEscape() { return EffectiveAngle > 155 && EffectiveAngle < 205; }
protected:
    void OnFixedUpdate() override;
private:
    float m_compassLimitLow = 65, m_compassLimitHigh = 295;              // it stays at the edge of the arc that can be seen
    FIELDS(m_compassLimitLow, m_compassLimitHigh)
};

}  // namespace game
