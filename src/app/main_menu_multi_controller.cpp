#include "app/main_menu_multi_controller.h"

#include "foundation/feature_manager.h"
#include "model/server.h"
#include "ui/scene_object_extension.h"

namespace game {

COMPONENT(MainMenuMultiController)

void MainMenuMultiController::OnCreate() { PilotVault::IsAvailable.OnChange.Add(this, &MainMenuMultiController::OnVaultChanged); }
void MainMenuMultiController::SetTiles() {
    const bool vault = PilotVault::IsAvailable.Value(), clubs = FeatureManager::HasClubs;
    const std::pair<Ref<Node>, bool> tiles[] = {{m_pilotVaultTile, vault && !clubs}, {m_pilotVaultTileTiny, vault && clubs},
        {m_clubsTileTiny, vault && clubs}, {m_clubsTile, !vault && clubs}, {m_upgradesTile, !vault && !clubs}};

    // One tile may serve as the large and as the small one.
    for (auto& [tile, _] : tiles) ChangeActive(tile, std::ranges::any_of(tiles, [&](auto& t) { return t.first == tile && t.second; }));
}

}  // namespace game
