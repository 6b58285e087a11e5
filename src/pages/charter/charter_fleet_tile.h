#pragma once
#include "pages/hub/home_tiles.h"
#include "ui/widgets/status_view.h"

namespace game {

class CharterFleetButtonStatusView;

class CharterFleetTile : public BaseHomeTile {         // its map; who has no airplane yet sees which there are
public:
    INNER_ENUM(State, Invisible, Locked, Available)
    static constexpr int UNLOCK_LEVEL = 3;
    static bool IsUnlocked();
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
private:
    static std::string Count();
    void ShowState(State state);
    std::optional<State> m_state;
    Ref<CharterFleetButtonStatusView> m_statusView;    // a lock as long as his level is too low
    FIELDS(m_statusView)
};
class CharterFleetButtonStatusView : public StatusViewBase<CharterFleetTile::State> {};

}  // namespace game
