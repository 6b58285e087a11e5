#pragma once
#include "backend/backend.h"
#include "foundation/i_setupable.h"
#include "pages/hub/home_tiles.h"
#include "pages/pilot/profile_content.h"
#include "ui/widgets/place_chip.h"

namespace game {

// An airline among the best.
class LeaderboardTotalItemView : public Component, public ISetupable<LeaderboardEntry> {
public:
    void Setup(const LeaderboardEntry& entry) override;
private:
    Ref<PlaceChip> m_position;
    Ref<Label> m_name, m_routes;
    Ref<RankView> m_rank;
    FIELDS(m_position, m_name, m_routes, m_rank)
};

// Who flies the most routes, and where the player stands among them.
class LeaderboardContent : public UIContent {
public:
    void ContentDidLoad() override;
    bool ContentBackNavigation() override { return Hide(), true; }

protected:
    void ContentWillAppear() override;
    void OnPause(bool paused) override { if (paused) Hide(); }

private:
    Task<> Fetch();
    int m_topCount = 5, m_aroundPlayerCount = 3;
    Ref<Node> m_top, m_space, m_around, m_busy, m_none;                // m_none: it could not be had
    Ref<LeaderboardTotalItemView> m_row;               // a template
    Ref<UIBaseButton> m_closeButton;
    FIELDS(m_topCount, m_aroundPlayerCount, m_top, m_space, m_around, m_busy, m_none, m_row, m_closeButton)
};

class LeaderboardTile : public BaseHomeTile {
protected:
    void Open() override;
};

}  // namespace game
