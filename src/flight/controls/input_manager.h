#pragma once
#include "aircraft/aircraft.h"

namespace game {

// The pilot's hands: all that he can set, from wherever it comes (touch, a tilted device, keys, controllers, scripts), and the airplane
// follows at once. What a failed system is told is kept, but does nothing.
class InputManager : public Component {
public:
    static inline Ref<InputManager> ActiveInputManager;                  // of the running flight scene

    // ---- Steering. Degrees, above 0 nose down and to the left; of a tilted device, or the stick on the screen. --------------------------
    float Pitch = 0, Yaw = 0;                                            // as the player's sensitivity has them
    float YawNoSens = 0;                                                 // as it is, within 89 to each side
    float realPitch = 0, realYaw = 0;                                    // before calibration
    float OffsetPitch = -30, OffsetYaw = 0;                              // of a device held as the player likes it
    void CalculateControllerPosition();
    void SetCalibration();                                               // it is held that way now. Outlives the flight
    void SetCalibrationServer(float OffsetPitch, float OffsetYaw);       // for the next flights
    static bool HasKeys();                                               // else he tilts, or has a stick on the screen
    static bool HasArrows();                                             // they steer: no other keys do, and he holds no controller

    // ---- Engines, from 0. One of -1 is the one that the starter's selector points at. ---------------------------------------------------
    float Potenza() const;                                               // thrust, 0 to 1: the mean of all engines
    void SetPotenza(float value);
    float getEngineRequestPower(int engineIndex) const { return Hands().requestPower[engineIndex]; }
    void SetEngineRequestPower(int engineIndex, float value);
    float GetEngineThrootlePosition(int engineIndex) const { return Hands().throttle[engineIndex]; }     // of the lever in the cockpit
    void SetEngineThrootlePosition(int engineIndex, float value) { Hands().throttle[engineIndex] = value; }
    bool getEngineSwitch(int engineIndex) const { return Hands().engineSwitch[engineIndex]; }
    void setEngineSwitch(int engineIndex, bool value);
    bool getEngineFuel(int engineIndex) const { return m_engineFuel[engineIndex]; }                      // the fire handle is pulled
    void setAntiFire(int engineIndex, bool value);
    bool getEngineManualStarter(int engineIndex) const { return m_engineManualStarter[Chosen(engineIndex)]; }
    void setEngineManualStarter(int engineIndex, bool value);
    int CurrentSelectedStartEngine() const { return m_currentSelectedStartEngine; }
    void setCurrentSelectedStartEngine(int engineIndex) { m_currentSelectedStartEngine = engineIndex; }

    // ---- Levers -------------------------------------------------------------------------------------------------------------------------
    float Inversori() const { return Hands().inversori; }                // reversers, 0 to 1
    void SetInversori(float value);
    float Reverse(float value);                                          // the same where it can, and tells how much thrust that takes
    float Airbrake() const { return Hands().airbrake; }                  // 0 to 1; the wheels' brakes, too
    void SetAirbrake(float value);
    float Flaps() const { return Hands().flaps; }                        // degrees
    void SetFlaps(float value);
    void SetFlapTo(float degrees) { m_flapTo = degrees; }                // over a few seconds
    float RudderValue() const { return Hands().rudder; }                 // -1 to 1
    void setRudder(float value);
    float moveFuelValue() const;                                         // -1 to 1: from the left tank into the right one
    void setMoveFuel(float value);
    void AnimLandingGearDown();
    void AnimLandingGearUp();
    void AnimWingsDown();
    void AnimWingsUp();
    void SetVertical(bool Vertical, bool Force);                         // hovers, where the type can

    // ---- Systems ------------------------------------------------------------------------------------------------------------------------
    bool isDefuelingLeft() const;
    bool isDefuelingRight() const;
    void setDefuelLeft(bool value);
    void setDefuelRight(bool value);
    bool isApuOn() const;
    void setApu(bool value);
    bool isAsmOn() const;
    void setAsm(bool value);
    bool isAntiIceOn() const;
    void setAntiIce(bool value);
    bool isAircraftOptionAOn() const;                                    // what only some types have
    bool isAircraftOptionBOn() const;
    void setAircraftOptionA(bool value);
    void setAircraftOptionB(bool value);

    // ---- The autopilot: knots are for people, these are m/s, metres and degrees ---------------------------------------------------------
    bool isAutoPilot_SPD_On() const;
    bool isAutoPilot_HDG_On() const;
    bool isAutoPilot_ALT_On() const;
    bool isAutoPilot_VS_On() const;
    void setAutoPilot_SPD_On(bool on);
    void setAutoPilot_HDG_On(bool on);
    void setAutoPilot_ALT_On(bool on);
    void setAutoPilot_VS_On(bool on);
    float autoPilot_SPD_Value() const;
    float autoPilot_HDG_Value() const;
    float autoPilot_ALT_Value() const;
    void setAutoPilot_SPD_Value(float value);
    void setAutoPilot_HDG_Value(float value);
    void setAutoPilot_ALT_Value(float value);
    void setAutoPilot_VS_Value(float value);

    // ---- What the airplane does with it -------------------------------------------------------------------------------------------------
    eAereoState statoAereo() const;
    eGearState statoLandingGear() const;
    eGearState statoWings() const;
    // how a flight begins
    void InitializeInputGUI(eGearState StartCarrello, float StartPotenza, Engine::EngineState engineState, float _flap);

    // ---- Looking around: -1 to 1 --------------------------------------------------------------------------------------------------------
    float BaseZoom = 48, BaseZoomCockpit = 60;                           // degrees of view, from outside and inside
    bool DynamicSpeedZoom = false;                                       // looks closer when it is slow
    float zoom = 0;                                                      // above 0 is wider
    Vec2 PanAngle() const { return m_panAngle; }
    void SetPanAngle(Vec2 angle);
    void SetZoom(float zoom);
    void ResetView(bool extend);                                         // straight ahead
    void SetViewBase();                                                  // from behind
    void SetViewChanged();                                               // the next one
    void DisableCameraTouchInteractions();                               // while a finger steers
    void RestoreCameraTouchInteractions();

    float flapTarget() const { return m_flapTo.value_or(Flaps()); }

protected:
    void OnCreate() override { ActiveInputManager = this; }
    void OnUpdate() override;

private:
    Aircraft* Plane() const;                                             // null outside a flight
    PilotInput& Hands() const;                                           // the airplane's own: failures and replays move them, too
    int Chosen(int engineIndex) const { return engineIndex == -1 ? m_currentSelectedStartEngine : engineIndex; }
    static Vec3 Held();                                                  // the device: bank, pitch and depth axis
    void Steer();
    void MoveFlaps();
    void UpdateSpeedZoom();

    mutable PilotInput m_noHands;                                        // before there is an airplane
    bool m_engineFuel[4]{}, m_engineManualStarter[4]{};
    int m_currentSelectedStartEngine = 0;
    std::optional<float> m_flapTo;
    float m_flapsResist = 0;                           // seconds since he has moved the lever of flaps that are stuck
    float m_dynamicSpeedZoomFactor = 1;
    Vec2 m_panAngle{0};
    bool m_prevTouchState = false, m_prevCockpitTouchState = false;
};

inline Ref<InputManager> Hands() { return InputManager::ActiveInputManager; }

}  // namespace game
