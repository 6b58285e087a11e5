#pragma once
#include "career/player_data.h"
#include "engine/ui/blocks.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// Who leads in the challenge, where the player stands, and what the next place would bring. From here he starts.
class ChallengeLeaderboardContent : public UIContent {
public:
    static constexpr int TOP_COUNT = 3, AROUNDPLAYER_COUNT = 3;
    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

protected:
    void ContentWillAppear() override;

private:
    Task<> Fetch();
    void ShowLeaderBoardList();
    void FillRow(const LeaderboardEntry& entry);
    void ShowTime();
    void OnStartClick();
    void WatchReplay(const LeaderboardEntry& entry);   // of that player's best try
    Task<> ShowReplay();
    void ReplayMissing();
    void CloseReplay();
    void ReportReplay() const;
    void Leave() { ContentBackNavigation(); }
    Ref<UIContent> m_message;                          // that a replay is being fetched
    Ref<Label> m_title, m_place, m_time, m_next, m_waiting;
    Ref<Node> m_rows, m_row;                           // m_row: a template
    Ref<UIBaseButton> m_startRetryButton, m_close;
    FIELDS(m_title, m_place, m_time, m_next, m_waiting, m_rows, m_row, m_startRetryButton, m_close)
    METHODS(Leave)
    double m_lastFetchTs = -1e9;                       // real time
    int m_watched = 0;                                 // position, from 0
};

}  // namespace game
