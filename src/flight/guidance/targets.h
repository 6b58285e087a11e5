#pragma once
#include "flight/guidance/hud_pins.h"
#include "world/flights/rw_flight.h"

namespace game {

// A point of the flight's path in the scene, with its pin.
class RW_FlightPointTarget : public Component {
public:
    std::optional<RW_FlightPoint> flightPoint;                           // none: the player's own
    int PointIndex = 0;                                                  // in the flight's path
    float Distance = 0;                                                  // metres over the ground
    bool CustomTarget = false;

    void Initialize(const RW_FlightPoint& point, int index);
    void InitializeCustomTarget();                                       // the one that the player chose
    void MoveTo(const RW_Coordinate& place);                             // at the same height
    void LoadWorldEnded();
    METHODS(LoadWorldEnded)

protected:
    void OnFixedUpdate() override;

private:
    void MakePin();
    void Update();
    Ref<HudPinFlightPoint> m_hudPinFlightPoint;
    double m_nextUpdateTime = 0;                                         // real time: what is far is seldom looked at
};

// The same for the way over the airport.
class RW_TaxiwayPointTarget : public Component {
public:
    Ref<Node> hudPinTaxiwayPoint;                                        // whoever lent it takes it back
    Vec3 position{0};
    int PointIndex = 0;
    float Distance = 0;

    void Initialize(Ref<Node> pin, Vec3 position, int index);
    void TurnRight() { Turn(true); }
    void TurnLeft() { Turn(false); }

private:
    void Turn(bool right);
};

}  // namespace game
