#include "pages/hangar/airplane_info_content.h"

#include "career/ga_events.h"
#include "services/r_analytics.h"
#include "world/flights/rw_aircraft.h"

namespace game {

COMPONENT(AirplaneInfoContent, UIContent)

void AirplaneInfoContent::ContentDidLoad() { for (auto& button : m_closeButtons) button->Init({this, [this] { Hide(); }}); }
void AirplaneInfoContent::ContentDidDisappear() {
    RAnalytics::DesignEvents("HANGARDETAIL", "PlaneSpeedInfoExit", m_airplaneID, GAEvents::PlayerLevel());
}

std::string AirplaneInfoContent::Knots(float speed) { return Format("{0:0} kn", speed / Knot); }
void AirplaneInfoContent::Init(const AirplaneData& airplane, const Licence& licence) {
    const auto& type = *airplane.AircraftData;
    m_airplaneID = airplane.AirplaneID;
    m_vrValue->SetText(Knots(type.takeoffSpeed));
    m_vrefValue->SetText(Knots(type.landingSpeed));
    m_vloValue->SetText(Knots(type.VLO));
    m_vsValue->SetText(Knots(type.VSClean));

    m_license->SetActive(!licence.name.empty() || !licence.nextName.empty());
    m_licenseName->node->Parent()->SetActive(!licence.name.empty());
    m_licenseName->SetText(licence.name);
    m_pay->SetText(licence.pay);
    m_next->SetActive(!licence.nextName.empty());
    m_nextName->SetText(licence.nextName);
    m_gain->SetText(licence.gain);
    RAnalytics::DesignEvents("HANGARDETAIL", "PlaneSpeedInfo", m_airplaneID, GAEvents::PlayerLevel());
}

}  // namespace game
