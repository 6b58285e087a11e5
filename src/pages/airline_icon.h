#pragma once
#include "career/user_airline_data.h"
#include "engine/ui_kit.h"
#include "model/airline.h"

namespace game {

// An airline's emblem: a round shield with two lines, in its three colours.
class AirlineIcon : public Component {
public:
    void SetData(const UserAirlineData& airline);
    void SetData(const AirlineData& airline);
    void SetData(const Color& background, const Color& line1, const Color& line2);

private:
    Ref<Image> m_colorBackground, m_colorLine1, m_colorLine2;
    FIELDS(m_colorBackground, m_colorLine1, m_colorLine2)
};

}  // namespace game
