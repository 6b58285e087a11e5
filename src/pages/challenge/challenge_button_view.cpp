#include "pages/challenge/challenge_button_view.h"

#include "app/texts/localization.h"
#include "app/texts/localization_keys.h"
#include "backend/client/flight_activity_api.h"
#include "backend/client/server_playfab.h"
#include "career/ga_events.h"
#include "career/player_data.h"
#include "foundation/app_utils.h"
#include "foundation/feature_manager.h"
#include "pages/challenge/challenge_flight.h"
#include "pages/challenge/challenge_leaderboard_content.h"
#include "services/r_analytics.h"
#include "ui/application_context.h"
#include "ui/popups/ui_generic_popup.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(ChallengeButtonView)

// Each rank has its own. It is there before he asks for it, wherever he is promoted.
ENGINE_AT_START((PlayerData::RankUp.Add(nullptr, [](int, int) {
    if (auto server = ServerPlayFab::current(); server && !FeatureManager::HasNoChallenges) server->RefreshCurrentChallenge({});
}), true))

UserTournamentSubscriptionData* ChallengeButtonView::Mine() {
    auto player = PlayerData::Current();
    return player ? player->userTournamentSubscriptionData.get() : nullptr;
}

// As the ranking said last. 0: no try has counted yet.
static int PlaceInRanking() {
    auto player = PlayerData::Current();
    auto config = player->GetCurrentChallengeConfigData();
    auto& ranking = player->lastPlayerChallengeLeaderboard;
    if (!config || !ranking) return 0;
    auto& entries = ranking->entries;
    auto mine = std::ranges::find(entries, PlayerData::AccountId(), &LeaderboardEntry::PlayFabId);
    return mine != entries.end() && mine->StatValue > config->Min ? mine->Position + 1 : 0;
}

void ChallengeButtonView::OnCreate() {
    m_button->Init({nullptr, &ChallengeLeaderboardContent::Open});
    Every(1, 1, &ChallengeButtonView::Refresh, Clock::Real);
}
void ChallengeButtonView::OnEnable() {
    UserTournamentSubscriptionData::ChallengeStateUpdated.Add(this, &ChallengeButtonView::CheckChallengeState);
    Listen();
    CheckChallengeState();
}
void ChallengeButtonView::OnDisable() {
    UserTournamentSubscriptionData::ChallengeStateUpdated.Remove(this, &ChallengeButtonView::CheckChallengeState);
}

void ChallengeButtonView::Refresh() {
    auto* mine = Mine();
    m_shown->SetActive(mine && mine->isValid() && !FeatureManager::HasNoChallenges);
    if (!m_shown->ActiveSelf()) return;
    m_rank->Init(PlayerData::Current()->ChallengeRank());
    const bool runs = mine->state() == State::STARTABLE || mine->state() == State::STARTED;
    // to be flown: it needs no more words
    static constexpr const char* states[] = {"title", "title", "waiting", "completed", "waiting", "expired"};
    const int place = PlaceInRanking();
    const bool tried = mine->state() == State::STARTED && mine->NumberOfTries > 0;
    m_titleText->SetText(!tried ? Localization::Get(std::string("worlmap_challengebutton_") + states[int(mine->state())])
        : place                 ? Format(Localization::Get("position_in_list_format"), place)
                                : Localization::Get("worlmap_challengebutton_retry"));
    const int left = runs                         ? mine->durationTimer.currentTiming()
        : mine->state() == State::WAITING_RESULTS ? mine->waitResultsTimer.currentTiming()
                                                  : 0;
    m_timerText->node->SetActive(left > 0);
    // "11h 10min" and "39min 33s" would touch both edges, and "8 ч 22 мин", too.
    constexpr float room = 140;                        // units
    m_timerText->SetText(AppUtils::FormatPrettyTimeCeil(left));
    if (m_timerText->PreferredWidth() > room) m_timerText->SetText(AppUtils::FormatPrettyTimeSingle(left));
    m_button->SetInteractable(runs);
}

// ---- From one challenge to the next -----------------------------------------------------------------------------------------------------

void ChallengeButtonView::Listen() {
    if (auto* mine = Mine()) {
        mine->durationTimer.OnTimerEndOneShot.Remove(this, &ChallengeButtonView::ChallengeEnded);
        mine->durationTimer.OnTimerEndOneShot.Add(this, &ChallengeButtonView::ChallengeEnded);
    }
}
void ChallengeButtonView::ChallengeEnded() {
    if (auto* mine = Mine()) mine->SetAsWaitingLeaderboard();
    RefreshCurrentChallenge();
}
void ChallengeButtonView::RefreshCurrentChallenge() {
    m_lastChallengeFetchTs = Time::real;
    if (auto server = ServerPlayFab::current()) server->RefreshCurrentChallenge({this, [this] { Listen(), Refresh(); }});
}

void ChallengeButtonView::AskForNext() {
    auto* mine = Mine();
    auto server = ServerPlayFab::current();
    const bool isOver = mine && mine->state() != State::COLLECTABLE && mine->durationTimer.currentTiming() < 1 &&
        mine->waitResultsTimer.currentTiming() < 1;
    if (isOver && server && !FeatureManager::HasNoChallenges) server->RefreshCurrentChallenge({nullptr, &ChallengeButtonView::LeaveExpired});
}
// Nothing of it is left for him here: on to the next one.
void ChallengeButtonView::LeaveExpired() {
    auto* mine = Mine();
    if (!mine || mine->state() != State::EXPIRED) return;
    if (mine->started()) ServerPlayFab::current()->flightActivityAPI->CollectChallenge(0, 0, 0, true);
    else mine->SetCollected();
}

void ChallengeButtonView::CheckChallengeState() {
    constexpr int again = 60;                          // seconds
    Refresh();
    auto* mine = Mine();
    if (!mine || FeatureManager::HasNoChallenges) return;
    switch (mine->state()) {
    case State::STARTABLE:
        if (mine->durationTimer.currentTiming() < 1) ChallengeEnded();
        break;
    case State::STARTED: case State::WAITING_LEADERBOARD:
        if (Time::real - m_lastChallengeFetchTs > Datasets::current()->configData.WMLeaderboardFetchSecsInterval) RefreshCurrentChallenge();
        break;
    case State::WAITING_RESULTS:
        mine->waitResultsTimer.OnTimerEndOneShot.Remove(this, &ChallengeButtonView::RefreshCurrentChallenge);
        mine->waitResultsTimer.OnTimerEndOneShot.Add(this, &ChallengeButtonView::RefreshCurrentChallenge);
        if (mine->waitResultsTimer.currentTiming() > 0) break;
        // Over while he was elsewhere: the next one is there, or will be soon.
        if (Time::real - m_lastChallengeFetchTs > again) RefreshCurrentChallenge();
        else mine->waitResultsTimer.StartTimer(again);
        break;
    case State::COLLECTABLE:
        if (!std::exchange(m_showingResults, true)) ShowIfClassified();
        break;
    case State::EXPIRED: LeaveExpired();
    }
}

// ---- Its results ------------------------------------------------------------------------------------------------------------------------

Task<> ChallengeButtonView::ShowIfClassified() {
    const Ref<ChallengeButtonView> self = this;
    auto player = PlayerData::Current();
    std::optional<LeaderboardEntry> entry;
    try {
        entry = co_await player->GetMyEntryInLastChallengeLeaderboard(Mine()->LeaderboardID);
    } catch (const BackendError& error) {
        constexpr float again = 10;                    // seconds: his prize waits until he can read what it is for
        LogWarning("the results of the challenge: " + error.Report());
        if (!self) co_return;
        m_showingResults = false;
        After(again, &ChallengeButtonView::CheckChallengeState, Clock::Real);
        co_return;
    }
    if (!self || !player) co_return;
    m_showingResults = false;
    auto config = player->GetCurrentChallengeConfigData();
    auto& api = *ServerPlayFab::current()->flightActivityAPI;
    const std::string rank = ChallengeFlight::Rank();
    if (!entry || !config || entry->StatValue <= config->Min) {          // he never came to an end
        RAnalytics::DesignEvents("TOURNAMENT", "Redeem", rank, "NS", GAEvents::PlayerLevel());
        api.CollectChallenge(0, 0, 0, false);
        co_return;
    }
    const auto prize = player->PrizeForSubscribedChallenge(*entry);
    const auto reward = player->CalcCurrRewardForSubscribedChallenge(*entry);
    auto amount = [&](RewardType type) { return reward && reward->clientRewardType == type ? int(reward->value) : 0; };
    auto popup = std::make_shared<GenericPopupContext>();
    popup->Title.SetValue(LocalizationKeys::Leaderboards::GetChallengeTitleByRank(player->ChallengeRank()));
    popup->Header.SetValue(Format(Localization::Get("challenge_end_popup_endedpos"), entry->Position + 1));
    popup->TopText.SetValue(ChallengeFlight::Title() + ", " + ChallengeFlight::Place());
    if (reward)
        popup->BottomText.SetValue(Format(Localization::Get("challenge_end_popup_reward"),
            LocalizationKeys::ChallengeEnded::GetRewardToCollectTMString(
                amount(RewardType::SC), amount(RewardType::PP), amount(RewardType::HC))));
    auto& key = *popup->PopupButtons.emplace_back(std::make_shared<ButtonFullModel>());
    key.ButtonTitle.SetValue(Localization::Get(reward ? "challenge_end_popup_collectbutton" : "challenge_end_popup_closebutton"));
    key.ButtonStyle.SetValue(reward ? "green" : "blue");
    for (auto type : {CurrencyType::SC, CurrencyType::PP, CurrencyType::HC})
        player->HideFromCurrencyBar(this, type, amount(RewardType(int(type))));
    popup->HidePopupAction = {player.Get(), [player, self] { if (self) player->RevealAllOnCurrencyBar(self); }};
    api.CollectChallenge(amount(RewardType::SC), amount(RewardType::PP), amount(RewardType::HC), false);
    const std::string places = prize ? Format("{0}-{1}", prize->From, prize->To) : "-";
    RAnalytics::DesignEvents("TOURNAMENT", "Redeem", rank, places, GAEvents::PlayerLevel());
    using Money = RAnalytics::Currencies;
    for (auto& [type, money] : {std::pair(RewardType::SC, Money::Soft), {RewardType::PP, Money::FP}, {RewardType::HC, Money::Hard}})
        if (amount(type) > 0) RAnalytics::SourceResource(money, float(amount(type)), RAnalytics::ItemTypes::Tournament, rank);
    UI()->ShowGenericPopup(popup);
}

}  // namespace game
