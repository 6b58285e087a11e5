#pragma once
#include "engine/engine.h"
#include "foundation/i_setupable.h"

namespace engine {
class Label;
class ProgressBar;
}

namespace game {

// How a cargo flight stands.
class CargoViewModel {
public:
    float Damage = 0;                                                    // 0 to 1
    int DroppedCargo = 0, MaxCargo = 0, TimeLeft = 0;                    // the last in seconds
};

class CargoHUDView : public Component, public ISetupable<CargoViewModel> {
public:
    void Setup(const CargoViewModel& model) override;
private:
    Ref<Label> m_damageLabel, m_deliverCounter, m_deliverTimerLabel, m_deliverTimer;
    Ref<ProgressBar> m_damageSlider;
    FIELDS(m_damageLabel, m_damageSlider, m_deliverCounter, m_deliverTimerLabel, m_deliverTimer)
};

// What a challenge shows beside the flight: time, best and present value.
class GUI_Challenger : public Component {
public:
    Ref<Label> timeLabel, bestLabel, bestValue, currentLabel, currentValue;
    FIELDS(timeLabel, bestLabel, bestValue, currentLabel, currentValue)
};

}  // namespace game
