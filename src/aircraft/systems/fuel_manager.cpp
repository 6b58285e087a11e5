#include "aircraft/systems/fuel_manager.h"
#include "aircraft/aircraft.h"
#include "aircraft/systems/damages_manager.h"
#include "app/master.h"

namespace game {

COMPONENT(FuelManager, UpdateEveryBase)
COMPONENT(DefuelEffect)

void FuelManager::OnCreate() {
    auto body = node->Get<Body>();
    leftQuantity = rightQuantity = FuelCapacity / 2;
    originalMass = body->mass;
    centerOfMass = body->centerOfMass;
    m_aircraft = node->Get<Aircraft>();
}
void FuelManager::SetInitialQuantity(float left, float right) {
    leftQuantity = left * FuelCapacity / 2;
    rightQuantity = right * FuelCapacity / 2;
}
void FuelManager::Consume(const EnginePowerResult& power) {
    const float dt = Time::dt, half = consumeFactor * dt * 0.5f, move = m_lastMove > 0 ? 0.124f : m_lastMove < 0 ? -0.124f : 0;
    auto burn = [&](float& quantity, float& psi, float share, float moved, const Damage& leak, bool dumps) {
        float target = normalPSI + moved + (dumps ? -0.213f : 0) + (m_isRefueling ? 0.113f : 0);
        quantity = glm::clamp(quantity - share * half, 0.f, FuelCapacity);
        if (leak.isCurrentyDamaged) {
            quantity = glm::clamp(quantity - LeakVelocity() * dt, 0.f, FuelCapacity);
            target -= 0.397f;
        }
        psi = Lerp(psi, target, Clamp01(dt));
    };
    burn(leftQuantity, leftPSI, power.powerLeft, -move, m_aircraft->damageManager.leftTank, m_leftDefuelValue);
    burn(rightQuantity, rightPSI, power.powerRight, move, m_aircraft->damageManager.rightTank, m_rightDefuelValue);
}
void FuelManager::FuelMove(float move) {
    m_lastMove = move;
    const float dt = Time::dt, amount = std::abs(move) * FuelCapacity / 60 * dt;
    if (amount > 0) {
        float &from = move > 0 ? leftQuantity : rightQuantity, &to = move > 0 ? rightQuantity : leftQuantity;
        const float moved = std::max(std::min({amount, from, FuelCapacity / 2 - to}), 0.f);
        from -= moved;
        to += moved;
    }
    AudioSource* pump = fuelMoveAudio.Get();
    if (!pump || (amount == 0 && !pump->Playing())) return;
    pump->volume = Lerp(pump->volume, std::abs(move), Clamp01(dt));
    pump->pan = 0.2f * move;
    pump->pitch = Lerp(pump->pitch, 0.6f + 0.4f * std::abs(move), Clamp01(dt));
    if (amount > 0 && !pump->Playing()) pump->Play();
    if (amount == 0 && pump->volume < 0.01f) pump->Stop();
}
void FuelManager::Defuel(bool left, bool right) {
    m_leftDefuelValue = left;
    m_rightDefuelValue = right;
    auto dump = [&](bool on, float& quantity, const Ref<DefuelEffect>& nozzle) {
        // The last of it stays in the pipes, so that nobody stops his own engines.
        const float rest = 0.06f * FuelCapacity / 2;
        if (on && quantity > rest && nozzle) quantity = std::max(quantity - nozzle->Defuel() * DefuelVelocity() * Time::dt, rest);
    };
    dump(left, leftQuantity, leftDefuel);
    dump(right, rightQuantity, rightDefuel);
}
void FuelManager::DefuelReplay(bool left, bool right) {
    if (leftDefuel) leftDefuel->DefuelReplay(left);
    if (rightDefuel) rightDefuel->DefuelReplay(right);
}
void FuelManager::NotifyRefuelZone(bool refuelZone) {
    auto wait = [&](RefuelStateEnum state) {
        m_refuelState = state;
        m_isRefueling = false;
        m_refuelTimeLeftForStart = REFUEL_TIME_FOR_ACTIVATION;
    };
    if (!refuelZone) return wait(RefuelStateEnum::NonInZone);
    if (getTankRatio() > 0.98f) return wait(RefuelStateEnum::InZoneRefuelComplete);
    for (auto& engine : m_aircraft->goEngineManager->engines)
        if (engine->EngineSwitch() || engine->CurrentEngineState() == Engine::EngineState::Started ||
            engine->CurrentEngineState() == Engine::EngineState::Fired)
            return wait(RefuelStateEnum::InZoneButEngineOn);
    if (m_refuelTimeLeftForStart > 0) {
        m_refuelTimeLeftForStart = std::max(m_refuelTimeLeftForStart - Time::dt, 0.f);
        m_refuelState = RefuelStateEnum::InZoneStarting;
        return;
    }
    m_isRefueling = false;
    for (float* quantity : {&leftQuantity, &rightQuantity})
        if (*quantity < FuelCapacity / 2) {
            *quantity = std::min(*quantity + DefuelVelocity() * Time::dt, FuelCapacity / 2);
            m_isRefueling = true;
        }
    m_refuelState = m_isRefueling ? RefuelStateEnum::InZoneRefueling : RefuelStateEnum::InZoneRefuelComplete;
}
void FuelManager::OnStart() { UpdateEvery(); }                           // the first step already counts with its weight
void FuelManager::UpdateEvery() {
    Body& body = *m_aircraft->RigidBody;
    body.mass = extraMass + originalMass + FuelMaxWeight * getTankRatio();
    body.centerOfMass = centerOfMass + Vec3((rightQuantity - leftQuantity) / (FuelCapacity / 2) * maxXAxisSbalance, 0, 0);
}

void DefuelEffect::OnCreate() { SetEnabled(false); }
float DefuelEffect::Defuel() {
    m_exipiryDefuelNotification = Time::now + 0.25;
    SetEnabled(true);
    return m_currentPos;
}
void DefuelEffect::OnLateUpdate() {
    if (Master::Replay) return;
    const bool open = Time::now < m_exipiryDefuelNotification;
    m_currentPos = Clamp01(m_currentPos + (open ? 0.5f : -0.5f) * Time::dt);
    m_state = m_currentPos == 0 ? DefuelEffectState::Off : open && m_currentPos == 1 ? DefuelEffectState::On : DefuelEffectState::Moving;
    Show();
    if (!open && m_currentPos == 0) SetEnabled(false);
}
void DefuelEffect::DefuelReplay(bool on) {
    m_currentPos = Clamp01(m_currentPos + (on ? 1 : -1) * Time::unscaledDt);
    Show();
}
void DefuelEffect::Show() {
    if (auto vapour = node->Get<TrailRenderer>()) {
        vapour->emitting = m_currentPos > 0;
        vapour->endWidth = TrailMaxSize * m_currentPos;
    }
    auto sound = node->Get<AudioSource>();
    if (!sound) return;
    sound->volume = m_currentPos;
    if (m_currentPos > 0 && !sound->Playing()) sound->Play();
    if (m_currentPos == 0) sound->Stop();
}

}  // namespace game
