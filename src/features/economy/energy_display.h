#pragma once
#include "engine/ui_kit.h"
#include "model/charter_fleet.h"
#include "ui/widgets/timers.h"

namespace game {

// The tank of one charter airplane. The server alone knows what is in it; this knows when it is worth asking again.
class AirplaneEnergyState : public Object, public ITimeTracker {
public:
    // How the server is asked for the tank of an airplane. Once that is over, also without an answer, it may be asked again.
    using Ask = std::function<void(const std::string& airplaneID, Callback<const AirplaneEnergyData&> answer, Callback<> over)>;
    AirplaneEnergyState(std::string airplaneID, AirplaneEnergyData energy, Ask ask);

    Event<AirplaneEnergyState&> EnergyDepletedEvent, EnergyRefilledEvent;
    int CurrentEnergy() const { return m_energy.fuelAmount; }
    int EnergyCap() const { return m_energy.fuelCap; }
    const std::string& AirplaneId() const { return m_airplaneID; }
    int RefillInterval() const { return m_energy.rechargeTime; }         // seconds
    int RefillAmount() const { return m_energy.rechargeAmount; }
    int RefillPriceHc() const { return m_energy.fuelBarrelHC * (m_energy.fuelCap - m_energy.fuelAmount); }           // of a full tank
    bool IsEnergyFull() const { return m_energy.fuelAmount >= m_energy.fuelCap; }
    int TimeLeftInSeconds() const override;            // to the next step; above the interval when it is full

    void TryToClaimEnergy(Callback<> onStateUpdated);  // when a step is due
    void RefillEnergy(const AirplaneEnergyData& energy);
    void UpdateEnergyData(const AirplaneEnergyData& energy);             // silently
    void DepleteEnergy(const AirplaneEnergyData& energy);                // a flight has used some

private:
    void Restart();
    std::string m_airplaneID;
    AirplaneEnergyData m_energy;
    Ask m_ask;
    double m_lastSync = 0;                             // real time, seconds
    int m_refillDuration = 0;                          // from then to the next step
    bool m_asking = false;
};

// How full a tank is, in words and as a bar, and when there will be more. Each part may be left out.
class EnergyDisplay : public Component {
public:
    void InitDisplay(AirplaneEnergyState& energyState);
    void ChangeTextColor(Color color);

protected:
    void OnUpdate() override;
    void OnFocus(bool focused) override { if (focused) UpdateEnergyState(); }

private:
    void UpdateEnergyState();
    void OnEnergyChanged(AirplaneEnergyState& state);
    void Claim();                                      // a step is due
    Ref<AirplaneEnergyState> m_energyState;
    std::string m_energyStateFormat = "{0} / {1}";
    Ref<Label> m_currentStateText, m_deltaText;        // the second: how much comes next
    Ref<ProgressBar> m_timerImage;                     // full when the next step comes
    Ref<TimerWithText> m_timerText;
    FIELDS(m_energyStateFormat, m_currentStateText, m_deltaText, m_timerImage, m_timerText)
};

}  // namespace game
