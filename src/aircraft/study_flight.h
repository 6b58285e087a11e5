#pragma once
#include "engine/engine.h"

namespace game {

class Aircraft;

// Lets an airplane fly or stand as its scene says, without a level: to look at it, and to try it out. What stands below its node, such as a
// camera, goes with the airplane. In the air the autopilot keeps height, heading and speed.
class StudyFlight : public Component {
protected:
    void OnUpdate() override;
private:
    void Begin();
    void Then();
    std::string aircraft = "A320", m_airline;                            // its type; three colours, "1B3567 FFFFFF C3D0E8", and a livery
    float m_speed = 0, m_power = 0, m_flaps = 0, m_airBrake = 0, m_inversori = 0, m_brakes = 1; // m/s; degrees; the others 0 to 1
    bool m_flies = false, m_parked = false, m_gearDown = true, m_dumpsFuel = false, m_cockpit = false; // the last: seen from there
    Vec3 m_look{0};                                                      // where the pilot turns his head, degrees
    float m_roll = 0, m_pitch = 0, m_rudder = 0;                         // the pilot's hands, -1 to 1: they switch the autopilot off
    std::vector<std::string> m_failures;                                 // skills that begin, "enginefire"
    float m_later = 0;                                                   // seconds, after which the gear moves,
    float m_laterFlaps = -1;                                             // and the flaps go there
    double m_started = 0;
    Ref<Aircraft> m_aircraft;
    FIELDS(aircraft, m_airline, m_speed, m_power, m_flaps, m_airBrake, m_inversori, m_brakes, m_flies, m_parked, m_gearDown, m_dumpsFuel,
        m_cockpit, m_look, m_roll, m_pitch, m_rudder, m_failures, m_later, m_laterFlaps)
};

}  // namespace game
