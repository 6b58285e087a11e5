#pragma once
#include "engine/ui_kit.h"

namespace game {

// A dot for each page, and a longer one for the present. With one page there is nothing to see.
class ContentShifterDots : public Component {
public:
    void SetCount(int count);
    void SetCurrent(int page);
private:
    Ref<Node> m_selectedDot, m_dotTemplate;
    FIELDS(m_selectedDot, m_dotTemplate)
};

}  // namespace game
