#pragma once
#include "features/vault/pilot_vault_content.h"
#include "pages/hub/home_tiles.h"
#include "ui/widgets/graphic_transition_behaviour.h"

namespace game {

// Small keys at the right edge of the home page, for what comes and goes: each is there only while there is something to get.

class PilotVaultTile : public BaseHomeTile {           // fills while he flies
public:
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
private:
    void Show();
    void TellWhenLost();
    Ref<PilotVaultIconView> m_icon;
    Ref<PilotVaultProgressBarView> m_progressBar;
    Ref<GraphicTransitionBehaviour> m_opens;           // shows what is in it while somebody points to it
    FIELDS(m_icon, m_progressBar, m_opens)
};

class BoxTile : public BaseHomeTile {                  // today's free box, or one that nobody has opened yet
public:
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
};

}  // namespace game
