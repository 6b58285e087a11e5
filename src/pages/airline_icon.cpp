#include "pages/airline_icon.h"

namespace game {

COMPONENT(AirlineIcon)

void AirlineIcon::SetData(const UserAirlineData& airline) { SetData(airline.Color1(), airline.Color2(), airline.Color3()); }
void AirlineIcon::SetData(const AirlineData& airline) {
    const auto colors = airline.Colors();
    SetData(colors[3], colors[4], colors[5]);          // the first three are for its airplanes
}
void AirlineIcon::SetData(const Color& background, const Color& line1, const Color& line2) {
    m_colorBackground->SetColor(background);
    m_colorLine1->SetColor(line1);
    m_colorLine2->SetColor(line2);
}

}  // namespace game
