#include "ui/screen/menu_camera_utils.h"

#include "foundation/app_utils.h"
#include "ui/screen/persistent_canvas_registry.h"

namespace game {

COMPONENT(CanvasRescaleWithInches)
COMPONENT(MenuCameraUtils)
COMPONENT(PersistentCanvasRegistrar)

Vec3 MenuCameraUtils::GetUIViewPortPosition(Vec3 point) const {
    Vec3 at = m_uiCamera->WorldToViewport(point);
    return {at.x, at.y, at.z / m_uiCamera->farClip};
}

void CanvasRescaleWithInches::OnCreate() {
    CheckResChanged();
    if (auto* area = node->Rectangle()) area->sizeChanged.Add(this, &CanvasRescaleWithInches::CheckResChanged);
}
void CanvasRescaleWithInches::CheckResChanged() {
    Vec2 now(Screen::width, Screen::height);
    if (now == m_resolution) return;
    m_resolution = now;
    InitForCurrentDevice();
}
void CanvasRescaleWithInches::InitForCurrentDevice() {
    const float diagonal = AppUtils::GetDiagonalInches(), ratio = AppUtils::GetScreenRatio();
    for (auto& t : m_thresholds)
        if (diagonal > t.m_displayDiagInchTresh && ratio > t.m_minRatio + 0.01f) node->Get<Canvas>()->reference = t.m_referenceResolution;
}
int CanvasRescaleWithInches::GetMinHeightResolution() const {
    float least = std::numeric_limits<float>::infinity();
    for (auto& t : m_thresholds) least = std::min(least, t.m_referenceResolution.y);
    return RoundToInt(least);
}
int CanvasRescaleWithInches::GetMaxHeightResolution() const {
    float most = 0;
    for (auto& t : m_thresholds) most = std::max(most, t.m_referenceResolution.y);
    return RoundToInt(most);
}
int CanvasRescaleWithInches::GetCurrentHeightResolution() const { return RoundToInt(node->Get<Canvas>()->reference.y); }

}  // namespace game
