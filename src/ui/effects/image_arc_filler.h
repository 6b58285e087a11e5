#pragma once
#include "engine/engine.h"

namespace game {

// Makes the picture on its node a part of a ring that fills up.
class ImageArcFiller : public Component {
public:
    void Fill(float amount);                                             // 0 to 1
private:
    float m_arcBegin = 0, m_arcEnd = 360;                                  // degrees from the top
    FIELDS(m_arcBegin, m_arcEnd)
};

}  // namespace game
