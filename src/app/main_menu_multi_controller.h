#pragma once
#include "engine/engine.h"

namespace game {

// Shares one place of the home page between the pilot vault, the clubs and, when there is neither, the upgrades.
class MainMenuMultiController : public Component {
protected:
    void OnCreate() override;
    void OnStart() override { SetTiles(); }
private:
    void OnVaultChanged(bool) { SetTiles(); }
    void SetTiles();
    Ref<Node> _pilotVaultTile, _pilotVaultTileTiny, _upgradesTile, _clubsTile, _clubsTileTiny;
    FIELDS(_pilotVaultTile, _pilotVaultTileTiny, _upgradesTile, _clubsTile, _clubsTileTiny)
};

}  // namespace game
