/*
 * Holds the model of the running season and keeps it in step with the server and the player. A
 * season comes in through TryProcessResponse or SetUpFlightPass; both hand it to
 * OnGetFlightPassDataSuccess, which replaces the model, sets the timer for the season's end and
 * raises OnCreateFlightPassModel. Between two answers, changes of experience or premium alter the
 * model in place and raise OnRefreshFlightPassModel. Collecting asks the server first and marks
 * the levels once it has answered. Rewards of an ended season wait in a list of their own.
 */
#include "features/flight_pass/flight_pass_manager.h"

#include "app/texts/localization.h"
#include "assets/app_asset_bundles_manager.h"
#include "backend/client/server_request.h"
#include "backend/client/server_wait.h"
#include "backend/rules.h"
#include "career/player_data.h"
#include "features/economy/resource_popup_manager.h"
#include "features/economy/resource_views.h"
#include "features/skins/skins_manager.h"
#include "foundation/feature_manager.h"
#include "foundation/logger.h"
#include "model/server_time.h"
#include "services/r_analytics.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

ENGINE_AT_START(InitialData::Join("FlightPassGetData", [] { return &FlightPassManager::Instance(); }))

// Its paints are here before somebody looks at them; nobody has to wait for that.
static Task<> DownloadFlightPassSkins() {
    auto* season = FlightPassManager::Instance().FlightPassModel();
    if (season) co_await SkinsManager::Instance().FetchSkinsOf(season->TotalRewards);
}
// push_back returns nothing, so the comma gives the macro a value.
ENGINE_AT_START((AppAssetBundlesManger::Wanted.push_back(DownloadFlightPassSkins), true))

// ---- Who flies it -----------------------------------------------------------------------------------------------------------------------

FlightPassManager::FlightPassManager() {
    if (auto player = PlayerData::Current()) Follow(*player);
    PlayFabPlayerData::OnCreatePlayerData.Add(this, [this](const Ref<PlayerData>& player) { Follow(*player); });
    PlayerData::PremiumAccountUpdated.Add(this, &FlightPassManager::UpdateFlightPassPremium);
    // Until the tutorial is completed IsActive is false and SetUpFlightPass asks nothing, so the
    // season is asked for at its end.
    ApplicationContext::OnTutorialFinish.Add(
        this, [this] { SetUpFlightPass({nullptr, [] { LogWarning("[Tutorial] FlightPass set up"); }}); });
}
void FlightPassManager::Follow(PlayerData& player) {
    auto& progress = player.commonPlayerModel.FlightPassProgress;
    progress.FlightPassXpChanged.Add(this, &FlightPassManager::UpdateFlightPassProgress);
    progress.FlightPassSeasonChanged.Add(this, [this](int season) { if (m_model && m_model->SeasonNumber != season) SetUpFlightPass(); });
}
bool FlightPassManager::IsActive() {
    auto player = PlayerData::Current();
    return FeatureManager::IsFlightPassEnabled && player && player->IsTutorialCompleted();
}
bool FlightPassManager::IsActiveFlightPass() const { return IsActive() && m_model && m_model->IsPremiumPass; }
// False without a model, but true for a season with no levels, since all_of holds for an empty
// list.
bool FlightPassManager::IsComplete() const {
    return m_model && std::ranges::all_of(m_model->Levels, &game::FlightPassModel::Level::isCompleted);
}

// ---- The season -------------------------------------------------------------------------------------------------------------------------

bool FlightPassManager::TryProcessResponse(const std::string& response) {
    LogVerbose(this, "FlightPassManager TryProcessResponse response: " + response);      // a whole season: for who looks for it
    FlightPassSeasonData season;
    if (!FromJson(response, season)) return false;
    // An answer that parses counts as processed even when the pass is not active for this player;
    // its season is then dropped.
    if (IsActive()) OnGetFlightPassDataSuccess(season);
    return true;
}
// onSuccess runs at once when nothing can be asked, so it is no sign that a model exists. An error
// is reported and leaves the present model as it was.
void FlightPassManager::SetUpFlightPass(Callback<> onSuccess) {
    auto server = ServerPlayFab::current();
    if (!IsActive() || !server) return onSuccess();
    // A season that has ended brings tickets and boxes, too.
    ServerRequestReadOnlyData<FlightPassSeasonData>(*server).Request("FlightPassGetData", {}, PlayerData::RefreshablePlayerDataKeys,
        {this, [this](const BaseResponse<FlightPassSeasonData>& answer) { OnGetFlightPassDataSuccess(answer.Result); }},
        {this, [](const BackendError& error) { RAnalytics::DesignEvents("Debug", "Missions", error.CodeName()); }}, onSuccess);
}
void FlightPassManager::OnGetFlightPassDataSuccess(const FlightPassSeasonData& season) {
    // They are told once, so they wait until somebody shows them.
    if (season.LapsedRewards) for (auto& reward : *season.LapsedRewards) Merge(m_lapsedRewards, reward);
    // The old model is destroyed here, so a pointer from FlightPassModel() has to be fetched again
    // when OnCreateFlightPassModel is raised.
    m_model = season.FlightPassData ? std::make_unique<game::FlightPassModel>(*season.FlightPassData) : nullptr;
    AskAgainWhenItEnds();
    OnCreateFlightPassModel();
}
// Whichever page is open then: the shop and the map tell of the season, too.
void FlightPassManager::AskAgainWhenItEnds() {
    m_untilNext.ClearEvents();
    // With an end at 5000 and a server time of 4400, left is 600 and the timer gets 600 plus
    // ClockTolerance. A season already over starts no timer, so its answer can't set off request
    // after request.
    const int64_t left = m_model ? m_model->SeasonEndTime - ServerNow() : 0;
    if (left <= 0) return;
    m_untilNext.OnTimerEndOneShot.Add(this, [this] { SetUpFlightPass(); });
    m_untilNext.StartTimer(int(left) + Rules::ClockTolerance);           // by then the next one has begun for the server, too
}

void FlightPassManager::UpdateFlightPassProgress(int seasonXp) {
    if (!m_model) return;
    m_model->UpdateFlightPassProgress(seasonXp);
    OnRefreshFlightPassModel();
}
void FlightPassManager::UpdateFlightPassPremium() {   // the pass comes with the premium account
    if (!m_model) return;
    m_model->IsPremiumPass = PlayerData::Current()->HasPacc();
    // The experience is the same, but the pass decides which reached levels can be claimed, so the
    // sums are made anew.
    UpdateFlightPassProgress(m_model->SeasonExp);
}

std::vector<Reward> FlightPassManager::GetTotalRewardsOrdered() const {
    auto priority = [](const Reward& reward) {
        switch (reward.clientRewardType) {
        case RewardType::GetAirplaneCharterFleet: return 100;
        case RewardType::AirplaneSkin: return 99;
        case RewardType::HC: case RewardType::SC: case RewardType::Consumable: return 0;
        default: return -1;
        }
    };
    auto place = [](const Reward& reward) {            // as in every list of rewards
        const auto view = ResourceViewManager::GetRewardViewData(reward);
        return view ? view->SortOrder : INT_MAX;
    };
    std::vector<Reward> rewards;
    // Levels not reached yet count, and so do premium ones without the pass: this is what the
    // season could still give, not what waits now.
    if (m_model) for (auto& level : m_model->Levels) if (!level.isClaimed) for (auto& reward : level.rewards) Merge(rewards, reward);
    // The sort is ascending, so the priority is negated: a skin gets -99, money 0 and a type not
    // named above 1. SortOrder decides among equals, and a reward without a view goes to the end
    // of its group.
    std::ranges::stable_sort(rewards, {}, [&](auto& reward) { return std::pair(-priority(reward), place(reward)); });
    return rewards;
}

// ---- What it brings ---------------------------------------------------------------------------------------------------------------------

void FlightPassManager::CollectReward(Callback<> onSuccess, Callback<> onFail) {
    auto server = ServerPlayFab::current();
    if (!IsActive() || !m_model || !server) return onFail();
    const ServerWait wait(onFail);
    const Callback<const BaseResponse<CollectRewardResponse>&> collected{
        this, [=, this](const BaseResponse<CollectRewardResponse>& answer) {
            // The season may have gone while the server was answering, so m_model is checked
            // again. ClaimRewards must run even if rewardTotals replaces its result, because it
            // also marks the levels as claimed.
            auto rewards = m_model ? m_model->ClaimRewards(answer.Result.rewardedLevelIds) : std::vector<Reward>();
            if (!answer.Result.rewardTotals.empty()) rewards = answer.Result.rewardTotals;
            onSuccess();
            if (rewards.empty()) {  // it was collected elsewhere, or the season has ended meanwhile
                ApplicationContext::current()->ui()->ShowToastMessage("check-circle", Localization::Get("collected_before"));
                return SetUpFlightPass();
            }
            // Recounts what is unclaimed, now without the levels just marked, and tells the
            // listeners.
            UpdateFlightPassProgress(m_model ? m_model->SeasonExp : 0);
            PlayerData::Current()->RefreshCurrencies(true);
            // Also money alone: he has pressed a key for it.
            ResourcePopupManager::Instance().ScheduleResourcePopup({.ResourceList = rewards, .forceShow = true});
        }};
    // No level was marked before the answer, so a refusal has nothing to undo.
    const Callback<const BackendError&> refused{this, [=](const BackendError& error) {
        RAnalytics::DesignEvents("Debug", "Missions", error.CodeName());
        onFail();
    }};
    ServerRequestReadOnlyData<CollectRewardResponse>(*server).Request(
        "FlightPassClaimRewards", {}, PlayerData::RefreshablePlayerDataKeys, wait.Then(collected), wait.Then(refused));
}

void FlightPassManager::TryCollectLapsedRewards() {
    // The list is emptied before anything is shown, so a second call doesn't tell the same rewards
    // again.
    auto rewards = std::exchange(m_lapsedRewards, {});
    if (rewards.empty()) return;
    PlayerData::Current()->RefreshCurrencies(true);   // the server has paid them already
    ResourcePopupManager::Instance().ScheduleResourcePopup(
        {.ResourceList = std::move(rewards), .SubTitle = Localization::Get("flightpass_lapsed"), .forceShow = true});
}

}  // namespace game
