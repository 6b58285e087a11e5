#include "pages/clubs/clubs_tile.h"

#include "pages/clubs/clubs_content.h"
#include "pages/clubs/clubs_popup.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(ClubsTile, BaseHomeTile)

void ClubsTile::Listen(bool on) {
    HearOfClubs<ClubPtr>(on, this, &ClubsTile::OnNews<ClubPtr>);
    HearOfClubs<Ranking>(on, this, &ClubsTile::OnNews<Ranking>);
    HearOfClubs<ClubApplication>(on, this, &ClubsTile::OnNews<ClubApplication>);
    HearOfClubs<std::vector<ClubApplication>>(on, this, &ClubsTile::OnNews<std::vector<ClubApplication>>);
    HearOfClubs<Message>(on, this, &ClubsTile::OnNews<Message>);
    HearOfClubs<std::vector<Message>>(on, this, &ClubsTile::OnNews<std::vector<Message>>);
    HearOfClubs<SeenNotification>(on, this, &ClubsTile::OnNews<SeenNotification>);
    HearOfClubs<AcceptedNotification>(on, this, &ClubsTile::OnAccepted);
}
void ClubsTile::UpdateButtonValues() {
    node->SetActive(ClubsManager::FeatureAvailable());
    ClubsManager::EnsureInitialized();
    Show();
    Welcome();
}
void ClubsTile::Show() {
    const bool known = ClubsManager::Enabled();
    SetBadge(known ? ClubsManager::CountUnseenMessages() + ClubsManager::CountUnseenRequests() : 0);
    m_rankingBar->Setup(known && ClubsManager::GetClub() ? ClubsManager::GetRanking().rank : 0);
}
// At once, or when he is back from the air.
void ClubsTile::Welcome() {
    const std::string club = ClubsManager::TakeNewClub();
    if (club.empty()) return;
    m_parentContent->uiManager()->LoadContentExtraFromTemplate<ClubsPopupContent>("ClubsPopupContent")->ShowJoinedPopup(club);
}
void ClubsTile::Open() { ClubsContent::Open(*m_parentContent->uiManager()); }

}  // namespace game
