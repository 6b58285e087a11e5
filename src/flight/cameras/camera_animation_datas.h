#pragma once
#include "engine/engine.h"

namespace game {

// One slow move of the camera: from one place to another, while it looks from one point to the next.
struct CameraAnimationData {
    bool m_enabled = true;
    bool m_editTargetEnabled = false;                                    // also while the player paints the airplane
    bool m_worldSpacePositions = false;                                  // else as the object with the list has them
    Vec3 m_startPosition{0}, m_startLookPosition{0}, m_endPosition{0}, m_endLookPosition{0};
    float m_startFOV = 60, m_endFOV = 60;                                // degrees
    Curve m_animationCurve = Curve::EaseInOut(0, 0, 1, 1);
    float m_duration = 10;                                               // seconds
    FIELDS(m_enabled, m_editTargetEnabled, m_worldSpacePositions, m_startPosition, m_startLookPosition, m_startFOV, m_endPosition,
           m_endLookPosition, m_endFOV, m_animationCurve, m_duration)
};

// The places from which a camera shows what carries this. The first one leaves room for a page's panels.
class CameraAnimationDatas : public Component {
public:
    std::vector<CameraAnimationData> m_cameraAnimationDatas;
    float m_fadeTime = 0.5f;                                             // seconds
    bool m_looping = true, m_shuffle = true;
    FIELDS(m_cameraAnimationDatas, m_fadeTime, m_looping, m_shuffle)
};

}  // namespace game
