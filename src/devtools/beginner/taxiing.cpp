// On its wheels: along the line to the runway or the gate, and to a stop.
#include "devtools/beginner/beginner.h"

namespace game {

void Beginner::Taxi() {
    constexpr float brakes = 1, before = 15;           // m/s2; metres from the signs, or from somebody else
    const float speed = Plane().Velocita;
    const auto signs = m_watchesSigns ? m_eyes->StopSigns() : std::nullopt;
    const auto other = speed < 15 ? m_eyes->AirplaneAhead() : std::nullopt;
    for (auto& far : {signs, other})
        if (far && *far < before + Square(speed) / (2 * brakes)) m_brakesUntil = m_now + 1;

    if (speed < m_slowsTo) m_slowsTo = kAnySpeed;
    const bool slows = m_now < m_brakesUntil || speed > m_slowsTo, pushes = Plane().Potenza() > 0.05f;
    if (m_brakes && speed < 0.3f && !pushes) m_brakes = false;           // they stand
    if (slows || m_brakes) {
        HoldBrakes();
        if (pushes && (slows || speed < 15)) Push(0);
    } else {
        if (std::exchange(m_braked, false)) m_hands.StopKeeping();
        if (m_rolls && speed < 0.5f) Push(Plane().Potenza() + 0.1f);
    }
    m_braked |= slows || m_brakes;
}
// Half as fast, he thinks, is slower.
void Beginner::SlowDown() {
    m_brakesUntil = m_now + 2;
    if (!Plane().Flies()) m_slowsTo = Plane().Velocita / 2;
}
// A little more each time, until they roll.
void Beginner::Push(float thrust) {
    constexpr float patience = 4;                      // seconds
    if (m_now < m_nextPush) return;
    m_nextPush = m_now + patience;
    Later(0, Format("thrust {0:0}%", thrust * 100), [this, thrust] { return PullThrust(thrust); });
}

}  // namespace game
