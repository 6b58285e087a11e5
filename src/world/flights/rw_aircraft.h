#pragma once
#include "engine/engine.h"

namespace game {

class IUserLicensesDataProvider;
struct SkillData;

// A type of airplane, as flights and missions know it. Speeds in m/s, heights in metres.
class RW_Aircraft {
public:
    std::string ID, cockpitID, cockpitInstrumentName;  // the last says whose dials it has: they are part of the cockpit
    std::vector<std::string> EquipmentIataPrefix;      // the codes by which flight schedules call it: "73H", or "73" for all of them
    std::string title;
    int iconIndex = 0;                                 // on the map
    float iconSize = 40;
    int seatings = 0, maxLoad = 0;                     // the second in kg
    float VSClean = 0, VLO = 0, maxSpeed = 0;          // stalls without flaps; fastest with moving gear; fastest at all
    float decisionSpeed = 0, takeoffSpeed = 77, safetyTakeoffSpeed = 0, landingSpeed = 67;       // V1, VR, V2, VREF
    float takeoffRampTime = 300, landingRampTime = 900;                  // seconds of climb and descent
    float CruiseAltitude = 11000, shortCruiseAltitude = 7000;            // the second on short flights
    float rangeMaxKm = 10000, rangeMinKm = 0;
    int engines = 2;
    float takeOffRun = 0;                              // metres, half fuelled
    // What can fail
    bool failureSpeedSensor = true, failureAltitudeSensor = true, failureASM = true, failureLeftTank = true, failureRightTank = true,
         failureAirBrake = true, failureGear = true, failureEngine1 = true, failureEngine2 = true, failureEngine3 = false,
         failureEngine4 = false, failureFlaps = true, failureTurn = true, failureInversor = true, failureDeflate = true,
         failureRudder = true, failureBrake = true, failureRadar = true;
    Color color1{0, 0, 0, 0}, color2{0, 0, 0, 0}, color3{0, 0, 0, 0};
    FIELDS(ID, cockpitID, cockpitInstrumentName, EquipmentIataPrefix, title, iconIndex, iconSize, seatings, maxLoad, VSClean, VLO, maxSpeed,
           decisionSpeed, takeoffSpeed, safetyTakeoffSpeed, landingSpeed, takeoffRampTime, landingRampTime, CruiseAltitude,
           shortCruiseAltitude, rangeMaxKm, rangeMinKm, engines, failureSpeedSensor, failureAltitudeSensor, failureASM, failureLeftTank,
           failureRightTank, failureAirBrake, failureGear, failureEngine1, failureEngine2, failureEngine3, failureEngine4, failureFlaps,
           failureTurn, failureInversor, failureDeflate, failureRudder, failureBrake, failureRadar, color1, color2, color3)

    float CruiseSpeed() const { return maxSpeed * 0.9f; }
    // metres; whatever can leave there stops there in the rain, too
    bool CanUse(float runway) const { return runway >= 1.25f * takeOffRun; }
    float RunwayWithFullTanks() const { return 1.15f * 1.25f * takeOffRun; }
    bool Reaches(float distance) const {               // metres
        constexpr float longest = 5000;                // km: more would take a whole evening
        return distance > std::max(rangeMinKm, 0.f) * 1000 && distance < std::min(rangeMaxKm, longest) * 1000;
    }
    // The emergencies that this type can have, out of those that the player's licences allow. None before the login.
    std::vector<std::shared_ptr<SkillData>> GetSkillsAvailable(const IUserLicensesDataProvider& dataProvider) const;
    uint32_t GetHashCode() const { return TextHash(ID.data(), ID.size()); }
    friend bool operator==(const RW_Aircraft& a, const RW_Aircraft& b) { return a.ID == b.ID; }
};

}  // namespace game
