#include "pages/clubs/clubs_tile.h"

#include "app/texts/text_localized.h"
#include "pages/clubs/club_words.h"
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
    ShowClub(known ? ClubsManager::GetClub() : nullptr);
    m_rankingBar->Setup(known && ClubsManager::GetClub() ? ClubsManager::GetRanking().rank : 0);
}
// Its badge and its name, or that there are clubs.
void ClubsTile::ShowClub(const ClubPtr& club) {
    auto name = node->Find("Label")->Get<TextLocalized>();
    if (club) name->SetText(club->name); else name->SetKey("clubs_title");
    m_emblem->node->SetActive(bool(club));
    node->Find("Icon")->Get<Icon>()->SetColor(club ? Color(1, 1, 1, 0) : Color("text"));
    if (club) m_emblem->SetSprite(ClubWords::Badge(club->logo));
}
// At once, or when he is back from the air.
void ClubsTile::Welcome() {
    const std::string club = ClubsManager::TakeNewClub();
    if (club.empty()) return;
    m_parentContent->uiManager()->LoadContentExtraFromTemplate<ClubsPopupContent>("ClubsPopupContent")->ShowJoinedPopup(club);
}
void ClubsTile::Open() { ClubsContent::Open(*m_parentContent->uiManager()); }

}  // namespace game
