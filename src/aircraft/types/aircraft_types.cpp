#include "aircraft/types/aircraft_types.h"
#include "aircraft/hinge.h"

namespace game {

COMPONENT(AircraftType, FlyingAircraft)
COMPONENT(Aircraft_A300, AircraftType)
COMPONENT(Aircraft_A319_100, AircraftType)
COMPONENT(Aircraft_A320, AircraftType)
COMPONENT(Aircraft_A321N, Aircraft_A319_100)
COMPONENT(Aircraft_A330, AircraftType)
COMPONENT(Aircraft_A340, AircraftType)
COMPONENT(Aircraft_A350, AircraftType)
COMPONENT(Aircraft_A380, AircraftType)
COMPONENT(Aircraft_AT42, AircraftType)
COMPONENT(Aircraft_AT72, AircraftType)
COMPONENT(Aircraft_B146, AircraftType)
COMPONENT(Aircraft_B717, AircraftType)
COMPONENT(Aircraft_B737, AircraftType)
COMPONENT(Aircraft_B747, AircraftType)
COMPONENT(Aircraft_B757, AircraftType)
COMPONENT(Aircraft_B767, AircraftType)
COMPONENT(Aircraft_B777, AircraftType)
COMPONENT(Aircraft_B787, AircraftType)
COMPONENT(Aircraft_BM80, AircraftType)
COMPONENT(Aircraft_BM90, AircraftType)
COMPONENT(Aircraft_CRJ9, AircraftType)
COMPONENT(Aircraft_DHC8, AircraftType)
COMPONENT(Aircraft_E140, AircraftType)
COMPONENT(Aircraft_E170, AircraftType)
COMPONENT(Aircraft_E190, AircraftType)
COMPONENT(Aircraft_S340, AircraftType)
COMPONENT(GenericAircraft, AircraftType)

void AircraftType::SetAirbrake() {
    const float target = m_airBrakeTargetMultiplier * AirBrake;
    if (target == lastAirBrakeAngle) return;
    const bool first = lastAirBrakeAngle == 99999;
    const float angle = first ? target : Lerp(lastAirBrakeAngle, target, Clamp01(Time::dt * float(m_airbrakeSpeedMultiplier)));
    lastAirBrakeAngle = std::abs(target - angle) < m_tolerance ? target : angle;
    for (auto& panel : goSpoilersx) TurnHinge(panel, lastAirBrakeAngle);
}
void Aircraft_B146::SetAirbrake() {
    AircraftType::SetAirbrake();
    for (auto& panel : goSpoilersy) TurnHinge(panel, lastAirBrakeAngle);
    for (auto& panel : goSpoilersym) TurnHinge(panel, -lastAirBrakeAngle);
}

}  // namespace game
