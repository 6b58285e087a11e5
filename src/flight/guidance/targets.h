#pragma once
#include "world/flights/rw_flight.h"

namespace game {

// A point of the flight's path in the scene, with its pin.
class RW_FlightPointTarget : public Component {
public:
    void Initialize(const RW_FlightPoint& flightPoint, int index) {}
    void InitializeCustomTarget() {}                                     // the one that the player chose
};

// The same for the way over the airport.
class RW_TaxiwayPointTarget : public Component {
public:
    Ref<Node> hudPinTaxiwayPoint;
    void Initialize(Ref<Node> pin, Vec3 position, int index) { hudPinTaxiwayPoint = pin; }
    void TurnRight() {}
    void TurnLeft() {}
};

// The pin: the ident and the height of a flight's point.
class HudPinFlightPoint : public Component {
public:
    std::string IdentText() const { return {}; }
};

}  // namespace game
