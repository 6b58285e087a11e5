#include "pages/pilot/leaderboard_content.h"

#include "career/ga_events.h"
#include "career/own_name.h"
#include "career/player_profile.h"
#include "career/player_standing.h"
#include "layouts/fill.h"
#include "pages/flight_words.h"
#include "services/r_analytics.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(LeaderboardTotalItemView)
COMPONENT(LeaderboardContent, UIContent)
COMPONENT(LeaderboardTile, BaseHomeTile)

void LeaderboardTile::Open() {
    RAnalytics::DesignEvents("MAINMENU", "Leaderboard", GAEvents::PlayerLevel());
    if (auto page = m_parentContent->uiManager()->GetOrLoadContentForCurrentPageFromTemplate("LeaderBoardContent")) page->Show();
}

void LeaderboardTotalItemView::Setup(const LeaderboardEntry& entry) {
    const bool mine = entry.PlayFabId == PlayerProfile::AccountId();
    auto player = PlayerStanding::Current();
    auto level = entry.statistics.find("Level");
    node->Get<Box>()->SetLook(mine ? "exam.now" : "exam");
    m_position->Show(entry.Position);
    m_name->SetText(ShownName(entry.DisplayName));
    m_routes->SetText(FlightWords::Money(entry.StatValue));
    m_rank->Init(
        mine && player ? player->Rank() : Datasets::current()->GetRankByLevel(level == entry.statistics.end() ? 1 : level->second));
}

void LeaderboardContent::ContentDidLoad() { m_closeButton->Init({this, [this] { Hide(); }}); }
void LeaderboardContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    Fetch();
}

// The page can be closed meanwhile.
Task<> LeaderboardContent::Fetch() {
    const Ref<LeaderboardContent> self = this;
    m_top->Clear();
    m_around->Clear();
    m_space->SetActive(false);
    m_none->SetActive(false);
    m_busy->SetActive(true);
    std::vector<LeaderboardEntry> top, around;
    try {
        top = (co_await Backend::Get().GetLeaderboard({.StatisticName = "Route", .MaxResultsCount = m_topCount})).entries;
        around = (co_await Backend::Get().GetLeaderboard(
                      {.StatisticName = "Route", .MaxResultsCount = m_aroundPlayerCount, .AroundPlayer = true}))
                     .entries;
    } catch (const BackendError& error) {
        LogWarning("the leaderboard: " + error.Report());
    }
    if (!self || !PlayerStanding::Current()) co_return;
    m_busy->SetActive(false);
    m_none->SetActive(top.empty());
    std::erase_if(around, [&](auto& entry) { return entry.Position < int(top.size()); });
    Fill<LeaderboardEntry>(*m_top, *m_row, top);
    Fill<LeaderboardEntry>(*m_around, *m_row, around);
    m_space->SetActive(!around.empty() && around.front().Position > int(top.size()));
}

}  // namespace game
