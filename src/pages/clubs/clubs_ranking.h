#pragma once
#include "pages/clubs/clubs_search.h"
#include "ui/widgets/timers.h"

namespace game {

class ClubsRankingRow : public ClubsRow {              // also one of the first three, on its step
public:
    void Setup(const RankingClub& ranked) override;
protected:
    bool IsOfLastSeason() const override;
private:
    Ref<Label> m_positionText;
    FIELDS(m_positionText)
};

// The season of all clubs: the best three on their steps, the others in the list, the player's own below it. And the season before.
class ClubsRanking : public ClubsView {
public:
    bool ShowsCurrent() const { return m_showsCurrent; }

protected:
    void OnSetup() override;

private:
    void SetupSeasons();
    void SetupTimer();
    void SetupButtons(bool current);
    void OnClickSeason(bool current);
    void OnRanking(int seasonNumber, const RankingResponse& answer);
    void SetupRankings(const RankingResponse& answer);
    void SetupClub(const Ranking& ranking);
    void OnSeasonEnd();
    void AskAnew();

    Ref<UIBaseButton> m_rulesButton, m_currentSeasonButton, m_previousSeasonButton;
    Ref<TimerView> m_timer;
    std::vector<Ref<ClubsRankingRow>> m_steps;         // by place
    Ref<ClubsRankingRow> m_rankingRowTemplate, m_clubRow;                // the second one: the player's own
    Ref<DynamicLayout> m_rankingContent;
    FIELDS(
        m_rulesButton, m_currentSeasonButton, m_previousSeasonButton, m_timer, m_steps, m_rankingRowTemplate, m_clubRow, m_rankingContent)
    std::map<int, RankingResponse> m_rankings;         // by the season's number: asked for once
    std::optional<Season> m_previous, m_current, m_upcoming;
    bool m_showsCurrent = true;
};

// The place of the player's club, on the home page: a medal for the first three.
class ClubsRankingBar : public Component {
public:
    void Setup(int rank);
private:
    std::vector<Ref<Node>> m_rankObjects;              // gold, silver, bronze
    Ref<Label> m_anyRankText;
    FIELDS(m_rankObjects, m_anyRankText)
};

}  // namespace game
