#pragma once
#include "ui/update_every_base.h"
#include "world/flights/rw_flight.h"
#include "world/navigation/rw_ils.h"

namespace game {

// Where the flight leads now, for instruments and missions. Metres, m/s, degrees.
struct RW_NavigationState {
    bool IsAirport = false;                            // the target is an airport or a runway
    bool isILSAvailable = false;                       // and its runway stands in the scene
    float VAngle = 0, HAngle = 0;                      // off the glide path: sideways and up or down, -1 to 1
    Vec3 Orientation{0};                               // of the runway, Euler angles
    Vec3 Position{0};                                  // of the target in the scene
    std::string Ident, Description;
    float Distance = 0, Heading = 0;
    bool isInRange = false;                            // of the runway's signal
    bool isTo = false;                                 // the runway lies ahead
    float targetAltitude = 0, targetSpeed = 0;
    std::string CSpeedLabel;                           // a speed to watch, "VREF"; empty for none
    float CSpeedValue = 0;
    bool isAlignedForLanding = false;
    std::string ToString() const;
};

// Works out how far the airplane is off the glide path. Its node also carries a camera that draws nothing: its view is the signal's cone.
class RW_AccurateILSCalculator : public Component {
public:
    void Calculate(RW_NavigationState& state);

protected:
    void OnCreate() override;

private:
    Ref<Camera> m_ILSPov;
};

// The one source of navigation in a flight.
class RW_NavigationManager : public UpdateEveryBase {
public:
    static inline Ref<RW_NavigationManager> instance;

    Ref<RW_AccurateILSCalculator> AccurateILSCalculator;
    RW_NavigationState NavigationState;
    bool customAltitudeTarget = false;                 // a mission sets targetAltitude itself
    FIELDS(AccurateILSCalculator)

    const std::shared_ptr<RW_Waypoint>& CurrentWaypoint() const { return m_currentWaypoint; }
    const std::string& CurrentIdent() const { return m_currentIdent; }
    int ILSIndex() const { return m_ilsIndex; }
    Ref<RW_ILS> CurrentILS();                          // the runway to land on; none where the target has none

    void SetWaypoint(std::shared_ptr<RW_Waypoint> Waypoint);             // none: the last one stays as long as the world knows its ident
    void SetTarget(const std::shared_ptr<RW_FlightPoint>& target);
    bool NextILS();                                    // the airport's next runway end; false when it begins anew
    void NextTargetTag() { NextILS(); }

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void UpdateEvery() override;

private:
    std::string TargetAirport() const;                 // empty when the target is none
    void FollowPath();

    Ref<RW_ILS> m_currentIls;
    std::shared_ptr<RW_Waypoint> m_currentWaypoint;
    int m_ilsIndex = 0;
    std::string m_ilsRunwayIdent, m_currentIdent;
};

}  // namespace game
