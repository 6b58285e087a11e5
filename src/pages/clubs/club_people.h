#pragma once
#include "model/clubs.h"
#include "pages/pilot/profile_content.h"
#include "ui/widgets/player_face.h"

namespace game {

// A pilot's face. An officer has an amber frame, the leader one with a crown.
class PilotFace : public Component {
public:
    void Setup(int64_t userId, const std::string& avatarUrl, ClubRole role = ClubRole::MEMBER);
private:
    Ref<PlayerFace> m_face;
    Ref<Node> m_avatarOfficerObject, m_avatarLeaderObject;
    FIELDS(m_face, m_avatarOfficerObject, m_avatarLeaderObject)
};

// His level, and the shield of his rank.
class RankLevelView : public Component {
public:
    void Setup(int rank, int level);
private:
    Ref<Label> m_level;
    Ref<RankView> m_rank;
    FIELDS(m_level, m_rank)
};

// A club in short: its badge, how many it has, where it stands. The first three places are a medal on the badge.
class ClubCard : public Component {
public:
    void Setup(const Club& club, const Ranking& ranking, const char* season = "clubs_info_season");
private:
    Ref<Image> m_avatarImage;
    std::vector<Ref<Node>> m_rankObjects;              // gold, silver, bronze
    Ref<Label> m_nameText, m_membersText, m_anyRankText, m_scoreText, m_season;
    FIELDS(m_avatarImage, m_rankObjects, m_nameText, m_membersText, m_anyRankText, m_scoreText, m_season)
};

}  // namespace game
