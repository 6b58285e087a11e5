#pragma once
#include "aircraft/flying_aircraft.h"

namespace game {

// All types fly alike, by their figures. What each has of its own is how its spoilers and reversers move.
struct TypeLooks {
    float spoilers = 60;                                                 // degrees up
    Reversers reversers = Reversers::None;
    float travel = 0;                                                    // of a sleeve, metres
};

class AircraftType : public FlyingAircraft {
public:
    explicit AircraftType(TypeLooks looks = {})
        : m_airBrakeTargetMultiplier(looks.spoilers), m_reverseMaxMovement(looks.travel), m_reversers(looks.reversers) {}

protected:
    void SetAirbrake() override;
    void RenderInversor() override { MoveReversers(m_reversers, m_reverseMaxMovement, 0); }
    float lastAirBrakeAngle = 99999;                                     // degrees; none yet

    float m_airBrakeTargetMultiplier, m_reverseMaxMovement;
    float m_tolerance = 0.01f;                                           // degrees: nearer than this they are there
    int m_airbrakeSpeedMultiplier = 2;
    Reversers m_reversers;
    FIELDS(m_airBrakeTargetMultiplier, m_reverseMaxMovement, m_tolerance, m_airbrakeSpeedMultiplier)
};
template<TypeLooks looks> struct AircraftOf : AircraftType { AircraftOf() : AircraftType(looks) {} };

class Aircraft_A300 : public AircraftOf<{60, Reversers::Sleeve, 0.6f}> {};
class Aircraft_A319_100 : public AircraftOf<{60, Reversers::Sleeve, 0.4f}> {};
class Aircraft_A320 : public AircraftOf<{60}> {};
class Aircraft_A321N : public Aircraft_A319_100 {};
class Aircraft_A330 : public AircraftOf<{40, Reversers::DoorsY}> {};
class Aircraft_A340 : public AircraftOf<{40, Reversers::DoorsY}> {};
class Aircraft_A350 : public AircraftOf<{60, Reversers::DoorsY}> {};
class Aircraft_A380 : public AircraftOf<{40, Reversers::Sleeve, 1}> {
    void RenderInversor() override { MoveReversers(m_reversers, m_reverseMaxMovement, 1); }            // only the inner engines have them
};
class Aircraft_AT42 : public AircraftOf<{50}> {};
class Aircraft_AT72 : public AircraftOf<{50}> {};
class Aircraft_B146 : public AircraftOf<{60}> {
    void SetAirbrake() override;                                         // another brake opens at its tail
};
class Aircraft_B717 : public AircraftOf<{60, Reversers::DoorX}> {};
class Aircraft_B737 : public AircraftOf<{50, Reversers::Sleeve, 0.5f}> {};
class Aircraft_B747 : public AircraftOf<{60, Reversers::Sleeve, 0.6f}> {};
class Aircraft_B757 : public AircraftOf<{60, Reversers::Sleeve, 0.6f}> {};
class Aircraft_B767 : public AircraftOf<{60, Reversers::Sleeve, 0.6f}> {};
class Aircraft_B777 : public AircraftOf<{60, Reversers::Sleeve, 1}> {};
class Aircraft_B787 : public AircraftOf<{60, Reversers::DoorsY}> {};
class Aircraft_BM80 : public AircraftOf<{60, Reversers::DoorX}> {};
class Aircraft_BM90 : public AircraftOf<{60, Reversers::Sleeve, 0.5f}> {};
class Aircraft_CRJ9 : public AircraftOf<{50, Reversers::Sleeve, 0.5f}> {};
class Aircraft_DHC8 : public AircraftOf<{50}> {};
class Aircraft_E140 : public AircraftOf<{60, Reversers::DoorX}> {};
class Aircraft_E170 : public AircraftOf<{50, Reversers::Sleeve, 0.5f}> {};
class Aircraft_E190 : public AircraftOf<{50, Reversers::Sleeve, 0.5f}> {};
class Aircraft_S340 : public AircraftOf<{50}> {};

// A type without a class of its own: its template says how it looks, a RenderReverseComponent how its reversers open.
class GenericAircraft : public AircraftOf<{60}> {
    void RenderInversor() override { AircraftBase::RenderInversor(); }
};

}  // namespace game
