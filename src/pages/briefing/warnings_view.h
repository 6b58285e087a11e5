#pragma once
#include "engine/ui_kit.h"

namespace game {

class RW_FlightActivity;

// What a flight is a test of: the controls, faults, the radio or the weather. The symbol's colour says how hard it is.
class WarningsView : public Component {
public:
    void SetWarning(RW_FlightActivity& flight);        // nothing is shown for one without anything special

private:
    Ref<Icon> m_controls, m_faults, m_communications, m_weather;
    FIELDS(m_controls, m_faults, m_communications, m_weather)
};

}  // namespace game
