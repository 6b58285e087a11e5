#include "pages/clubs/club_people.h"

#include "app/texts/localization.h"
#include "features/clubs/clubs_manager.h"
#include "pages/clubs/club_words.h"

namespace game {

COMPONENT(PilotFace)
COMPONENT(RankLevelView)
COMPONENT(ClubCard)

void PilotFace::Setup(int64_t userId, const std::string& avatarUrl, ClubRole role) {
    m_face->Show(userId == ClubsManager::GetUser().id ? "" : std::to_string(userId), avatarUrl);
    m_avatarOfficerObject->SetActive(role == ClubRole::OFFICER);
    m_avatarLeaderObject->SetActive(role == ClubRole::LEADER);
}

void RankLevelView::Setup(int rank, int level) {
    m_level->SetText(std::to_string(level));
    m_rank->Init(rank);
}

void ClubCard::Setup(const Club& club, const Ranking& ranking, const char* season) {
    m_season->SetText(Localization::Get(season));
    m_avatarImage->SetSprite(ClubWords::Badge(club.logo));
    m_nameText->SetText(club.name);
    m_membersText->SetText(ClubWords::Members(club));
    m_scoreText->SetText(ClubWords::Hours(club.points));
    m_anyRankText->SetText(ranking.rank > 0 ? std::to_string(ranking.rank) : "–");
    for (size_t i = 0; i < m_rankObjects.size(); ++i) m_rankObjects[i]->SetActive(ranking.rank == int(i) + 1);
}

}  // namespace game
