#include "features/economy/energy_display.h"

#include "app/texts/localization.h"
#include "foundation/date_time_extensions.h"
#include "model/server.h"
#include "model/server_time.h"

namespace game {

COMPONENT(EnergyDisplay)

AirplaneEnergyState::AirplaneEnergyState(std::string airplaneID, AirplaneEnergyData energy, Ask ask)
    : m_airplaneID(std::move(airplaneID)), m_energy(energy), m_ask(std::move(ask)) {
    Restart();
}
// Its countdown goes by the server's moment, so it is right also for who comes in the middle of a step.
void AirplaneEnergyState::Restart() {
    m_lastSync = Time::real;
    m_refillDuration = m_energy.nextRefillTimestamp > 0 ? ToInt(m_energy.nextRefillTimestamp - ServerNow()) : m_energy.rechargeTime;
}
int AirplaneEnergyState::TimeLeftInSeconds() const {
    return IsEnergyFull() ? m_energy.rechargeTime + 1 : m_refillDuration - RoundToInt(Time::real - m_lastSync);
}

void AirplaneEnergyState::TryToClaimEnergy(Callback<> onStateUpdated) {
    constexpr double early = 1;                        // seconds by which a countdown may be ahead
    if (IsEnergyFull() || m_asking || Time::real - m_lastSync + early <= m_refillDuration) return;
    m_asking = true;
    m_ask(m_airplaneID, {this, [this, onStateUpdated](const AirplaneEnergyData& energy) {
        RefillEnergy(energy);
        onStateUpdated();
    }}, {this, [this] { m_asking = false; }});
}
void AirplaneEnergyState::RefillEnergy(const AirplaneEnergyData& energy) {
    UpdateEnergyData(energy);
    EnergyRefilledEvent(*this);
}
void AirplaneEnergyState::UpdateEnergyData(const AirplaneEnergyData& energy) {
    m_energy = energy;
    m_asking = false;                                  // what was asked may have gone with the last session
    Restart();
}
void AirplaneEnergyState::DepleteEnergy(const AirplaneEnergyData& energy) {
    const bool wasFull = IsEnergyFull();
    m_energy.fuelAmount = energy.fuelAmount;
    m_energy.nextRefillTimestamp = energy.nextRefillTimestamp;
    if (wasFull) Restart();
    EnergyDepletedEvent(*this);
}

// ---- The display ------------------------------------------------------------------------------------------------------------------------

void EnergyDisplay::InitDisplay(AirplaneEnergyState& energyState) {
    m_energyState = &energyState;
    for (auto* event : {&energyState.EnergyDepletedEvent, &energyState.EnergyRefilledEvent}) {
        event->Remove(this, &EnergyDisplay::OnEnergyChanged);
        event->Add(this, &EnergyDisplay::OnEnergyChanged);
    }
    if (m_timerText) {
        m_timerText->SetTimeTracker(&energyState);
        m_timerText->FinishedEvent.Remove(this, &EnergyDisplay::Claim);
        m_timerText->FinishedEvent.Add(this, &EnergyDisplay::Claim);
    }
    UpdateEnergyState();
}
void EnergyDisplay::OnEnergyChanged(AirplaneEnergyState& state) { if (m_energyState == &state) UpdateEnergyState(); }
void EnergyDisplay::Claim() { if (m_energyState) m_energyState->TryToClaimEnergy({this, &EnergyDisplay::UpdateEnergyState}); }

void EnergyDisplay::UpdateEnergyState() {
    if (!m_energyState) return;
    const bool full = m_energyState->IsEnergyFull();
    ChangeTextColor(Look::NamedColor(m_energyState->CurrentEnergy() > 0 ? "text" : "red"));          // nothing flies with an empty tank
    if (m_currentStateText)
        m_currentStateText->SetText(Format(m_energyStateFormat, m_energyState->CurrentEnergy(), m_energyState->EnergyCap()));
    if (m_deltaText) {
        m_deltaText->node->SetActive(!full);
        m_deltaText->SetText(Format(Localization::Get("charter_fleet_plus_one_in"), m_energyState->RefillAmount()));
    }
    if (!m_timerText) return;
    if (!full) return m_timerText->StartTimer();
    m_timerText->StopTimer();
    m_timerText->TargetText()->SetText("");
}
void EnergyDisplay::OnUpdate() {
    if (!m_energyState || !m_timerImage) return;
    // What is in the tank, and what of the next step has come by now.
    const float left = float(m_energyState->TimeLeftInSeconds()) / float(std::max(m_energyState->RefillInterval(), 1));
    const float step = float(m_energyState->RefillAmount()) * Clamp01(1 - left);
    m_timerImage->SetValue(Clamp01((float(m_energyState->CurrentEnergy()) + step) / float(std::max(m_energyState->EnergyCap(), 1))));
}
void EnergyDisplay::ChangeTextColor(Color color) {
    for (auto label : {m_currentStateText, m_deltaText, m_timerText ? m_timerText->TargetText() : nullptr})
        if (label) label->SetColor(color);
}

}  // namespace game
