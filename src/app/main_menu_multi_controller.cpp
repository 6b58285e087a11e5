#include "app/main_menu_multi_controller.h"

#include "app/feature_manager.h"
#include "model/server.h"
#include "ui/scene_object_extension.h"

namespace game {

COMPONENT(MainMenuMultiController)

void MainMenuMultiController::OnCreate() { PilotVault::IsAvailable.OnChange.Add(this, &MainMenuMultiController::OnVaultChanged); }
void MainMenuMultiController::SetTiles() {
    bool vault = PilotVault::IsAvailable.Value(), clubs = FeatureManager::HasClubs;
    ChangeActive(_pilotVaultTile, vault && !clubs);
    ChangeActive(_pilotVaultTileTiny, vault && clubs);
    ChangeActive(_clubsTileTiny, vault && clubs);
    ChangeActive(_clubsTile, !vault && clubs);
    ChangeActive(_upgradesTile, !vault && !clubs);
}

}  // namespace game
