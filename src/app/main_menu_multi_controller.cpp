#include "app/main_menu_multi_controller.h"

#include "foundation/feature_manager.h"
#include "model/server.h"
#include "ui/scene_object_extension.h"

namespace game {

COMPONENT(MainMenuMultiController)

void MainMenuMultiController::OnCreate() { PilotVault::IsAvailable.OnChange.Add(this, &MainMenuMultiController::OnVaultChanged); }
void MainMenuMultiController::SetTiles() {
    bool vault = PilotVault::IsAvailable.Value(), clubs = FeatureManager::HasClubs;
    ChangeActive(m_pilotVaultTile, vault && !clubs);
    ChangeActive(m_pilotVaultTileTiny, vault && clubs);
    ChangeActive(m_clubsTileTiny, vault && clubs);
    ChangeActive(m_clubsTile, !vault && clubs);
    ChangeActive(m_upgradesTile, !vault && !clubs);
}

}  // namespace game
