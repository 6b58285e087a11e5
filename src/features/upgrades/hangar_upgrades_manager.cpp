#include "features/upgrades/hangar_upgrades_manager.h"

#include "app/texts/localization.h"
#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "career/player_belongings.h"
#include "career/player_profile.h"
#include "career/player_wallet.h"
#include "features/economy/resource_popup_manager.h"
#include "foundation/feature_manager.h"

namespace game {

static constexpr const char* progression = "Progression";

ENGINE_AT_START(
    (Datasets::TablesRead.Add(nullptr, [](const TitleData& tables, bool) { HangarUpgradesManager::Instance().ReadTables(tables); }), true))

HangarUpgradesManager::HangarUpgradesManager() {
    PlayFabPlayerData::OnCreatePlayerData.Add(this, [this](auto...) {
        m_claiming = false;                           // that call has gone with the last session
        ReadRecord();
    });
    PlayerBelongings::RecordUpdated.Add(this, [this](const std::string& key, const std::string&) { if (key == progression) ReadRecord(); });
}
bool HangarUpgradesManager::IsActive() {
    auto player = PlayerProfile::Current();
    return FeatureManager::IsHangarUpgradesEnabled && player && player->IsTutorialCompleted();
}
void HangarUpgradesManager::LevelUp() {
    m_isNewLevel = true;
    OnLevelUp();
    TryClaimReward();
}
void HangarUpgradesManager::ReadTables(const TitleData& tables) {
    auto text = tables.find("PlayerProgression");
    if (text != tables.end()) m_levels = ParseJson<std::vector<Level>>(text->second);
}
void HangarUpgradesManager::ReadRecord() {
    m_progress = PlayerBelongings::Current()->Record<OrderedMap<std::string, HangarUpgradesDto>>(progression)["1"];
    OnRefreshLevelRoadModel();
}

int HangarUpgradesManager::CurrentLevel() const {
    int reached = 0;
    for (auto& level : m_levels) if (level.Threshold <= m_progress.Points) reached = level.Level;
    return reached;
}
const PlayerProgressionLevelDto* HangarUpgradesManager::NextLevel() const {
    auto next = std::ranges::find_if(m_levels, [this](auto& level) { return level.Threshold > m_progress.Points; });
    return next == m_levels.end() ? nullptr : &*next;
}
static int PointsBefore(const std::vector<PlayerProgressionLevelDto>& levels, int reached) {         // at which the current level began
    auto level = std::ranges::find(levels, reached, &PlayerProgressionLevelDto::Level);
    return level == levels.end() ? 0 : level->Threshold;
}
int HangarUpgradesManager::XpInLevel() const { return m_progress.Points - PointsBefore(m_levels, CurrentLevel()); }
int HangarUpgradesManager::XpToNextLevel() const {
    auto* next = NextLevel();
    return next ? next->Threshold - PointsBefore(m_levels, CurrentLevel()) : 0;
}

void HangarUpgradesManager::TryClaimReward() {
    auto server = ServerPlayFab::current();
    const bool waits = std::ranges::any_of(m_levels, [this](auto& level) {
        return level.Threshold <= m_progress.Points &&
            std::ranges::find(m_progress.ClaimedLevels, level.Level) == m_progress.ClaimedLevels.end();
    });
    if (!waits || !server || !IsActive() || std::exchange(m_claiming, true)) return;
    auto keys = PlayerBelongings::RefreshablePlayerDataKeys;
    keys.push_back(progression);
    ServerRequestReadOnlyData<ClaimRewardsDto>(*server).Request("PlayerProgression.ClaimRewards", Json(ClaimProgressionRequest()), keys,
        {this, [this](const BaseResponse<ClaimRewardsDto>& answer) {
            PlayerWallet::Current()->RefreshCurrencies(true);
            // Also for money alone: a level of the hangar is worth a moment.
            ResourcePopupManager::Instance().ScheduleResourcePopup({.ResourceList = answer.Result.RewardTotals,
                .Title = Format(Localization::Get("hangar_road_reached"), CurrentLevel()), .forceShow = true});
        }}, {}, {this, [this] { m_claiming = false; }});
}

}  // namespace game
