#pragma once
#include "aircraft/aircraft.h"

namespace game {

// The pilot's hands: all that he can set, from wherever it comes (touch, keys, controllers, scripts), and the airplane follows at once.
class InputManager : public Component {
public:
    static inline Ref<InputManager> ActiveInputManager;                  // of the running flight scene

    float OffsetPitch = -30, OffsetYaw = 0;                              // degrees, of a device held as the player likes it
    float BaseZoom = 48, BaseZoomCockpit = 60;                           // degrees of view
    bool DynamicSpeedZoom = false;                                       // looks closer when it is slow
    float zoom = 0;                                                      // -1 to 1

    void InitializeInputGUI(eGearState StartCarrello, float StartPotenza, Engine::EngineState engineState, float _flap);
    void SetCalibration() {}                                             // the device is held as the player likes it
    void ResetView(bool extend) {}

    float Potenza() const;                                               // 0 to 1
    void SetPotenza(float value);
    float Inversori() const;
    void SetInversori(float value);
    float Airbrake() const;                                              // the wheels' brakes, too
    void SetAirbrake(float value);
    float Flaps() const;                                                 // degrees
    void SetFlaps(float value);
    void SetFlapTo(float degrees) { m_flapTo = degrees; }                // over a few seconds
    eGearState statoLandingGear() const;
    void AnimLandingGearDown();
    void AnimLandingGearUp();
    void setRudder(float value);
    void setMoveFuel(float value);
    void setDefuelLeft(bool value);
    void setDefuelRight(bool value);
    void setApu(bool value);
    void setEngineSwitch(int engineIndex, bool value);
    void setEngineManualStarter(int engineIndex, bool value);
    void setAutoPilot_SPD_On(bool on);
    void setAutoPilot_HDG_On(bool on);
    void setAutoPilot_ALT_On(bool on);
    void setAutoPilot_VS_On(bool on);

protected:
    void OnCreate() override { ActiveInputManager = this; }
    void OnUpdate() override;

private:
    Aircraft* Plane() const;                                             // null outside a flight
    std::optional<float> m_flapTo;
};

}  // namespace game
