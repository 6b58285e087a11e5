#include "world/weather/rw_sky_dome.h"

#include "app/quality.h"

namespace game {

COMPONENT(RW_SkyDome)

static int Level() { return QualityController::Current().qualitySettingsIndex; }

void RW_SkyDome::OnStart() {
    if (m_probe) m_probe->layers = 0;                  // the sky alone
    m_updateInterval *= Level() > 3 ? 2 : Level() == 2 ? 8 : 4;
    if (Level() <= 1) {
        if (m_probe) m_probe->node->SetActive(false);
        SetEnabled(false);
    }
    m_lastUpdate = Time::real;
}
void RW_SkyDome::OnUpdate() {
    if (Time::scale <= 0 || Time::real - m_lastUpdate <= m_updateInterval) return;
    if (m_probe) m_probe->Render();
    m_lastUpdate = Time::real;
}
void RW_SkyDome::refreshSkyboxCube() { if (m_probe && Level() > 1) m_probe->Render(); }

}  // namespace game
