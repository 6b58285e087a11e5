#pragma once
#include "pages/clubs/clubs_ranking.h"
#include "pages/hub/home_tiles.h"

namespace game {

// The way from the home page to the clubs, with what is new there and the place of the player's own. It also tells him that a club has
// taken him.
class ClubsTile : public BaseHomeTile {
public:
    void UpdateButtonValues() override;
protected:
    void OnCreate() override { Listen(true); }
    void OnDestroy() override { Listen(false); }
    void Open() override;
private:
    void Listen(bool on);
    void OnAccepted(const AcceptedNotification&) { Welcome(); }
    void Welcome();
    template<class T> void OnNews(const T&) { Show(); }
    void Show();
    void ShowClub(const ClubPtr& club);                // null: he is in none
    Ref<ClubsRankingBar> m_rankingBar;
    Ref<Image> m_emblem;                               // in the icon's place
    FIELDS(m_rankingBar, m_emblem)
};

}  // namespace game
