#include "aircraft/visuals/light_intermittence.h"

namespace game {

COMPONENT(LightIntermittence)

void LightIntermittence::OnStart() {
    if (!m_lamp && !node->Children().empty()) m_lamp = node->Children().front();
    m_nextTime = Time::now + Random::Shared().Range(m_every, 2 * m_every);
}
void LightIntermittence::OnUpdate() {
    if (Time::now <= m_nextTime || !m_lamp) return;
    m_lamp->SetActive(!m_lamp->ActiveSelf());
    m_nextTime = Time::now + (m_lit > 0 && m_lamp->ActiveSelf() ? m_lit : Random::Shared().Range(m_every, 1.1f * m_every));
}

}  // namespace game
