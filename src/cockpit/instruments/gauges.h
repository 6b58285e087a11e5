#pragma once
#include "cockpit/instruments/readouts.h"
#include "aircraft/systems/engine.h"
#include "aircraft/systems/fuel_manager.h"
#include "engine/motion/curve.h"

namespace engine {
class Box;
class Drawing;
}

namespace game {

class SingleControlManager_Hider;

// ---- Engines. 0 to 1 each; the engine by its number, from 0. ----------------------------------------------------------------------------

// A ring that fills. Dark while the engine is off, grey while it starts.
class GUI_Engine_Display : public Component {
public:
    int engineIndex = 0;
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    virtual float getTargetValue() { return 0; }
    virtual void setGraphics();
    virtual bool ByItsColorAlone() const { return false; }
    Gradient gradient;                                                   // by the value
    float baseRotation = -120, totalRotation = 240, width = 18;          // degrees from the top, clockwise; units
    float limit = 1;                                                     // from here on it is red
    Ref<engine::Drawing> sprite;
    float currentAmount = -1;
    Engine::EngineDisplayState currentDisplayState{};
    FIELDS(gradient, engineIndex, baseRotation, totalRotation, width, limit)
};
class GUI_Engine_Oil_Display : public GUI_Engine_Display { float getTargetValue() override; };
class GUI_Engine_PSI_Display : public GUI_Engine_Display { float getTargetValue() override; };
class GUI_Engine_Temp_Display : public GUI_Engine_Display { float getTargetValue() override; };
// Shows how an engine starts, again and again, in a lesson about it.
class GUI_Engine_Start_Tutorial : public GUI_Engine_Display {
    void OnEnable() override;
    float getTargetValue() override;
    bool ByItsColorAlone() const override { return true; }
    float m_startTime = 2, m_Duration = 2, m_highest = 0.6f, m_Length = 6; // seconds; the value at the end; seconds from one to the next
    double m_begun = 0;                                                  // of the game's clock
    FIELDS(m_startTime, m_Duration, m_highest, m_Length)
};

// A needle.
class GUI_Needle : public Component {
public:
    float startAngle = -45, totalAngle = 90;                             // degrees
protected:
    void OnEnable() override;
    void OnUpdate() override;
    virtual float getTargetValue() { return 0; }
    virtual bool Works() { return true; }                                // else it lies at its start
    FIELDS(startAngle, totalAngle)
private:
    float Target();
    float m_angle = 0;
};
class GUI_Engine_Display_Analog : public GUI_Needle {
public:
    int engineIndex = 0;
protected:
    bool Works() override;
    FIELDS(engineIndex)
};
class GUI_Engine_Oil_Display_Analog : public GUI_Engine_Display_Analog { float getTargetValue() override; };
class GUI_Engine_PSI_Display_Analog : public GUI_Engine_Display_Analog {             // trembles
    float getTargetValue() override;
    float m_randomT = 0, m_randomPSI = 0;
};
class GUI_Engine_Temp_Display_Analog : public GUI_Engine_Display_Analog { float getTargetValue() override; };

// A number: "---" off, "XXX" broken, "NF" without fuel.
class GUI_Engine_Label : public GUI_Readout {
public:
    int engineIndex = 0, scale = 321;
protected:
    void OnEnable() override;
    void UpdateEvery() override;
    std::string Read() override;
    virtual float getTargetValue01() { return 0; }
    Gradient gradient;
    float currentAmount = -1;
    Engine::EngineDisplayState currentDisplayState{};
    FIELDS(gradient, engineIndex, scale)
};
class GUI_Engine_Oil_Label : public GUI_Engine_Label {
    void OnCreate() override;
    std::string Read() override;
    float getTargetValue01() override;
};
class GUI_Engine_PSI_Label : public GUI_Engine_Label { float getTargetValue01() override; };
class GUI_Engine_Temp_Label : public GUI_Engine_Label {
    void OnCreate() override;
    float getTargetValue01() override;
};

// ---- Tanks ------------------------------------------------------------------------------------------------------------------------------

// A tank that is as full as the airplane's.
class GUI_Fuel_Display : public Component {
public:
    FuelManager::TankPosition tankTarget{};
protected:
    void OnCreate() override;
    void OnEnable() override { OnUpdate(); }
    void OnUpdate() override;
    virtual float getTargetValue() { return m_targetValue; }
    virtual void setGraphics();
private:
    float m_low = 0.35f, m_currentAmount = -1, m_targetValue = 0;        // below that it looks so
    std::string m_look = "tank", m_lowLook = "tank.low";
    Ref<engine::Box> m_sprite;
    FIELDS(tankTarget, m_low, m_look, m_lowLook, m_targetValue)
};
class GUI_Fuel_Display_PSI : public GUI_Fuel_Display { float getTargetValue() override; };
class GUI_Fuel_Display_Qty : public GUI_Fuel_Display { float getTargetValue() override; };

class GUI_Fuel_Display_Analog : public GUI_Needle {
public:
    FuelManager::TankPosition tankTarget{};
protected:
    FIELDS(tankTarget)
};
class GUI_Fuel_Display_PSI_Analog : public GUI_Fuel_Display_Analog { float getTargetValue() override; };
class GUI_Fuel_Display_Qty_Analog : public GUI_Fuel_Display_Analog { float getTargetValue() override; };

class GUI_Fuel_Label : public GUI_Readout {
public:
    FuelManager::TankPosition targetTank{};
protected:
    std::string Read() override;
    virtual float getTargetValue01() { return 0; }
private:
    bool m_showDecimal = false;                                          // only the digit behind the point
    Gradient m_gradient;
    FIELDS(m_showDecimal, targetTank, m_gradient)
};
class GUI_Fuel_Label_PSI : public GUI_Fuel_Label { float getTargetValue01() override; };
class GUI_Fuel_Label_Qty : public GUI_Fuel_Label { float getTargetValue01() override; };

// What happens where an airplane is refuelled. It slides out when that is over.
class GUI_Refuel_Label : public GUI_UpdateEvery_Label {
    // On real time: a flight that has ended stands still, and it has to go.
    void OnEnable() override { Every(updateEvery, updateEvery, &GUI_Refuel_Label::UpdateEvery, Clock::Real); }
    void OnDisable() override { CancelCall(&GUI_Refuel_Label::UpdateEvery); }
    void UpdateEvery() override;
    std::string Status() const;
    Ref<SingleControlManager_Hider> m_hider;
    double m_timeRefuelCompleted = 0;
    FIELDS(m_hider)
};

}  // namespace game
