#pragma once
#include "aircraft/systems/engines_manager.h"
#include "ui/update_every_base.h"

namespace game {

class Aircraft;

// A nozzle at a wing's end through which fuel is dumped.
class DefuelEffect : public Component {
public:
    INNER_ENUM(DefuelEffectState, Off, Moving, On)
    float TrailMaxSize = 7;                                              // metres

    float Defuel();                                                      // keeps it open for another 0.25 s. Answers how far it is, 0 to 1
    void DefuelReplay(bool on);
    DefuelEffectState State() const { return m_state; }

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    FIELDS(TrailMaxSize)

private:
    void Show();
    DefuelEffectState m_state = DefuelEffectState::Off;
    float m_currentPos = 0;
    double m_exipiryDefuelNotification = -99;
};

// Two tanks: what the engines burn, what is pumped over, dumped or leaks, and what the rest weighs.
class FuelManager : public UpdateEveryBase {
public:
    INNER_ENUM(TankPosition, Left, Right)
    INNER_ENUM(RefuelStateEnum, NonInZone, InZoneButEngineOn, InZoneStarting, InZoneRefueling, InZoneRefuelComplete)
    static constexpr float normalPSI = 0.765f, REFUEL_TIME_FOR_ACTIVATION = 6;       // seconds

    float maxXAxisSbalance = 2;                                          // metres the centre of mass shifts when one tank is empty
    float FuelCapacity = 147'800, FuelMaxWeight = 50'000;                // of both tanks; kg
    float consumeFactor = 2.73f;                                         // a second at full power
    float originalMass = 0, extraMass = 0;                               // kg, without fuel
    Vec3 centerOfMass{0};                                                // the same
    float leftQuantity = 0, rightQuantity = 0;
    float leftPSI = normalPSI, rightPSI = normalPSI;
    Ref<AudioSource> fuelMoveAudio;
    Ref<DefuelEffect> leftDefuel, rightDefuel;

    void SetInitialQuantity(float left, float right);                    // 0 to 1 of each tank
    // Once in a physics step
    void Consume(const EnginePowerResult& power);
    void FuelMove(float move);                                           // -1 to 1: from the left tank into the right one
    void Defuel(bool left, bool right);
    void DefuelReplay(bool left, bool right);
    void NotifyRefuelZone(bool refuelZone);                              // a refuel zone says whether the airplane stands in it

    RefuelStateEnum RefuelState() const { return m_refuelState; }
    int RefuelTimeLeftToStart() const { return int(m_refuelTimeLeftForStart); }      // seconds
    int RefuelPercentage() const { return int(getTankRatio() * 100); }
    float getTankRatio() const { return (leftQuantity + rightQuantity) / FuelCapacity; }
    float getTankRatio(TankPosition position) const {
        return (position == TankPosition::Left ? leftQuantity : rightQuantity) / (FuelCapacity / 2);
    }
    bool isAsyState() const { return std::abs(leftQuantity - rightQuantity) / (FuelCapacity / 2) > 0.05f; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void UpdateEvery() override;                                         // weighs it
    FIELDS(maxXAxisSbalance, FuelCapacity, FuelMaxWeight, consumeFactor, fuelMoveAudio, leftDefuel, rightDefuel)

private:
    Ref<Aircraft> m_aircraft;
    float DefuelVelocity() const { return FuelCapacity / 55; }           // a second
    float LeakVelocity() const { return FuelCapacity / 1600; }           // a third of a tank lasts some four minutes
    bool m_leftDefuelValue = false, m_rightDefuelValue = false, m_isRefueling = false;
    float m_refuelTimeLeftForStart = 0, m_lastMove = 0;
    RefuelStateEnum m_refuelState = RefuelStateEnum::NonInZone;
};

}  // namespace game
