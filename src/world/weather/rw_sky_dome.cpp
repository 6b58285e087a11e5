#include "world/weather/rw_sky_dome.h"

#include "app/quality.h"

namespace game {

COMPONENT(RW_SkyDome)

static int Level() { return QualityController::Current().qualitySettingsIndex; }

void RW_SkyDome::OnStart() {
    if (probe) probe->layers = 0;                      // the sky alone
    updateInterval *= Level() > 3 ? 2 : Level() == 2 ? 8 : 4;
    if (Level() <= 1) {
        if (probe) probe->node->SetActive(false);
        SetEnabled(false);
    }
    lastUpdate = Time::real;
}
void RW_SkyDome::OnUpdate() {
    if (Time::scale <= 0 || Time::real - lastUpdate <= updateInterval) return;
    if (probe) probe->Render();
    lastUpdate = Time::real;
}
void RW_SkyDome::refreshSkyboxCube() { if (probe && Level() > 1) probe->Render(); }

}  // namespace game
