#pragma once
#include "foundation/notifiable.h"

namespace game {

// Can the player use the pilot vault now? Its manager keeps this up to date.
struct PilotVault {
    static inline NotifiableValue<bool> IsAvailable;
};

// Shares one place of the home page between the pilot vault, the clubs and, when there is neither, the upgrades.
class MainMenuMultiController : public Component {
protected:
    void OnCreate() override;
    void OnStart() override { SetTiles(); }
private:
    void OnVaultChanged(bool) { SetTiles(); }
    void SetTiles();
    Ref<Node> m_pilotVaultTile, m_pilotVaultTileTiny, m_upgradesTile, m_clubsTile, m_clubsTileTiny;
    FIELDS(m_pilotVaultTile, m_pilotVaultTileTiny, m_upgradesTile, m_clubsTile, m_clubsTileTiny)
};

}  // namespace game
