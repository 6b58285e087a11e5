#include "flight/controls/gui_compass_target.h"

#include "aircraft/state_manager.h"
#include "aircraft/systems/damages_manager.h"
#include "flight/flown.h"
#include "world/navigation/rw_navigation_manager.h"

namespace game {

COMPONENT(GUI_Compass_Target)

void GUI_Compass_Target::OnFixedUpdate() {
    const auto state = StateManager::ActiveStateManager;
    const auto navigation = RW_NavigationManager::instance;
    const auto plane = FlownAircraft();
    if (!state || !navigation || !plane) return;
    if (plane->damageManager.radar.isCurrentyDamaged) node->SetActive(false);
    float angle = state->AircraftEulerAngles.y - navigation->NavigationState.Heading;
    if (angle < 0) angle += 360;
    if (angle > 360) angle -= 360;
    EffectiveAngle = angle;
    if (angle > m_compassLimitLow && angle < m_compassLimitHigh) angle = angle > 180 ? m_compassLimitHigh : m_compassLimitLow;
    node->SetLocalEuler({0, 0, angle});
}

}  // namespace game
