#pragma once
#include "backend/backend.h"
#include "engine/ui/blocks.h"
#include "foundation/i_setupable.h"
#include "pages/pilot/profile_content.h"
#include "ui/ui_content.h"
#include "ui/widgets/place_chip.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// One of those who flew it, with his place, his prize and his film.
class ChallengePlace : public Component, public ISetupable<LeaderboardEntry> {
public:
    void Setup(const LeaderboardEntry& entry) override;
private:
    void OnFilm();
    LeaderboardEntry m_entry;
    Ref<PlaceChip> m_position;
    Ref<Label> m_name, m_prize, m_score;
    Ref<UIBaseButton> m_film;
    FIELDS(m_position, m_name, m_prize, m_score, m_film)
    METHODS(OnFilm)
};

// Who leads in the challenge, where the player stands, and what the next place would bring. From here he starts.
class ChallengeLeaderboardContent : public UIContent {
public:
    static constexpr int TOP_COUNT = 3, AROUNDPLAYER_COUNT = 3;
    static void Open();                                // over the page that is there; he takes part from now on
    void WatchReplay(const LeaderboardEntry& entry);   // of that player's best try
    bool IsBriefed() const { return m_isBriefed; }     // he is at the briefing, and may come back
    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override { CancelCall(&ChallengeLeaderboardContent::Leave); }
    void OnPause(bool paused) override { if (paused) Hide(); }

private:
    Task<> Fetch();
    void ShowLeaderBoardList();
    void ShowTime();
    void OnStartClick();
    Task<> ShowReplay();
    void ReplayMissing();
    void CloseReplay();
    void ReportReplay() const;
    void Leave() { ContentBackNavigation(); }
    Ref<UIContent> m_message;                          // that a replay is being fetched
    Ref<Label> m_title, m_place, m_time, m_next, m_waiting;
    Ref<RankView> m_rank;                              // each rank has a challenge of its own
    Ref<Node> m_rows, m_none;                          // m_none: the list could not be had
    Ref<ChallengePlace> m_row;                         // a template
    Ref<UIBaseButton> m_startRetryButton, m_close;
    FIELDS(m_title, m_place, m_time, m_next, m_waiting, m_rank, m_rows, m_none, m_row, m_startRetryButton, m_close)
    METHODS(Leave)
    bool m_runs = false;                               // it can still be flown
    bool m_isBriefed = false;
    double m_lastFetchTs = -1e9;                       // real time
    std::string m_watched;                             // whose replay, for reports
};

}  // namespace game
