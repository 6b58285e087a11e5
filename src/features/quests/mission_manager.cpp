#include "features/quests/mission_manager.h"

#include "backend/client/server_api.h"
#include "backend/client/server_request.h"
#include "career/player_data.h"
#include "career/premium_account_manager.h"
#include "foundation/date_time_extensions.h"
#include "services/r_analytics.h"
#include "ui/application_context.h"

namespace game {

ENGINE_AT_START(InitialData::Join("MissionsGetInitializedAssignments", [] { return &MissionManager::Instance(); }))

MissionModel::MissionModel(const MissionData& data) :
    MissionProgressData(data),
    Type(Parse<MissionType>(data.type, true).value_or(MissionType::LANDING)),
    Title(data.title),
    Description(data.description),
    Rewards(data.rewards) {}

MissionManager::MissionManager() {
    CareerEvents::ProgressMade.Add(this, &MissionManager::UpdateMissionsProgress);
    ApplicationContext::OnTutorialFinish.Add(
        this, [this] { SetUpMissions({nullptr, [] { LogWarning("[Tutorial] Mission set up"); }}); });
    if (auto player = PlayerData::Current()) Follow(*player);
    PlayFabPlayerData::OnCreatePlayerData.Add(this, [this](const Ref<PlayerData>& player) { Follow(*player); });
}
// Any answer may tell of a quest that is done by now, and that the player has not heard of.
void MissionManager::Follow(PlayerData& player) {
    auto& progress = player.commonPlayerModel.MissionsProgress;
    progress.CompletedMissionsChanged.Add(this, [this, &progress] {
        const bool isNews = std::ranges::any_of(progress.CompletedMissionsIds(), [this](int id) {
            auto* mission = GetMissionById(id);
            return mission && !mission->completed;
        });
        if (m_isActive && !m_isFetching && isNews) FetchProgress();
    });
}

// ---- What there is to do ----------------------------------------------------------------------------------------------------------------

static bool IsOpen() {
    auto player = PlayerData::Current();
    return FeatureManager::IsMissionsEnabled && player && player->IsTutorialCompleted();
}
bool MissionManager::TryProcessResponse(const std::string& response) {
    MissionAssignmentSetsData sets;
    if (!FromJson(response, sets)) return false;
    m_isActive = IsOpen();
    if (m_isActive) RecallUntold(), Apply(sets), ClaimCompleted();
    return true;
}
void MissionManager::SetUpMissions(Callback<> onSuccess) {
    m_isActive = IsOpen();
    if (!m_isActive) return onSuccess();
    GetAllMissions({this, [=, this] { ClaimCompleted(), onSuccess(); }});
}

void MissionManager::GetAllMissions(Callback<> onEnd) {
    auto server = ServerPlayFab::current();
    if (!m_isActive || !server) return;
    ServerRequest<MissionAssignmentSetsData>(*server).Request("MissionsGetInitializedAssignments", {}, {this, &MissionManager::Apply},
        {this, [](const BackendError& error) { RAnalytics::DesignEvents("Debug", "Missions", error.CodeName()); }}, onEnd);
}
void MissionManager::Apply(const MissionAssignmentSetsData& sets) {
    m_missionSets.clear();
    m_allMissions.clear();
    auto add = [&](MissionDurationType duration, const MissionSetData& set) {
        auto& model = m_missionSets[duration] = {.EndDateTimeStamp = set.endTsSec};
        for (auto& mission : set.missions) {
            model.Missions.push_back(mission.playerMissionId);
            m_allMissions.emplace(mission.playerMissionId, mission);
        }
    };
    add(MissionDurationType::Daily, sets.dailyMissions);
    add(MissionDurationType::Weekly, sets.weeklyMissions);
    add(MissionDurationType::Monthly, sets.monthlyMissions);
    OnMissionsRefresh();
}

void MissionManager::UpdateMissionsProgress() {
    if (!m_isActive) return;
    if (IsMissionRefreshRequired()) GetAllMissions({this, &MissionManager::FetchProgress});
    else FetchProgress();
}
void MissionManager::FetchProgress() {
    auto server = ServerPlayFab::current();
    if (!server) return;
    m_isFetching = true;
    ServerRequest<std::vector<MissionProgressData>>(*server).Request(
        "MissionsGetProgress", {}, {this, [this](const std::vector<MissionProgressData>& all) {
                                        std::vector<int> told;
                                        for (auto& progress : all) {
                                            auto known = m_allMissions.find(progress.playerMissionId);
                                            if (known == m_allMissions.end()) continue;
                                            const int target = known->second.targetValue;
                                            static_cast<MissionProgressData&>(known->second) = progress;
                                            known->second.targetValue = target;
                                            told.push_back(progress.playerMissionId);
                                        }
                                        OnMissionsProgress(told);
                                        ClaimCompleted();
                                    }}, {}, {this, [this] { m_isFetching = false; }});
}

// ---- Rewards ----------------------------------------------------------------------------------------------------------------------------

// What is lost on the way is claimed again after the next flight, and paid once.
void MissionManager::ClaimCompleted() {
    std::vector<int> done;
    for (auto& [id, mission] : m_allMissions) if (mission.IsCompletedNotRewarded()) done.push_back(id);
    auto server = ServerPlayFab::current();
    if (done.empty() || !server) return;
    ServerRequestReadOnlyData<MissionsClaimRewardsData>(*server).Request("MissionsClaimRewards", Json(MissionsClaimRequest{ToJson(done)}),
        PlayerData::RefreshablePlayerDataKeys, {this, [this](const BaseResponse<MissionsClaimRewardsData>& answer) {
            if (!answer.Result.rewardedMissionIds) return;
            for (int id : *answer.Result.rewardedMissionIds) QueueNotification(id);
            OnMissionRewardsClaimed();
        }});
}
void MissionManager::QueueNotification(int id) {
    auto* mission = GetMissionById(id);
    if (!mission) return;
    auto notification = std::make_shared<MissionNotificationModel>(*mission);
    NotificationQueue.push_back(notification);
    KeepUntold();
    auto player = PlayerData::Current();
    for (auto& reward : mission->Rewards)
        if (player && reward.clientRewardType >= RewardType::SC && reward.clientRewardType <= RewardType::PP)
            player->HideFromCurrencyBar(notification.get(), CurrencyType(int(reward.clientRewardType)),
                QuestPays(reward, PremiumAccountManager::MissionMultiplier()));
}

// They are paid on the debrief, and told in the menu. Who ends the game in between reads of them the next time.
static constexpr const char* Untold = "quests_untold";
ENGINE_AT_START((PlayFabLoginData::OnAnotherPlayer.Add(nullptr, [] { Preferences::Delete(Untold); }), true))

// A toast adds what a premium account brings: the one of now, which he may not have had when he was paid, or not any more.
static MissionData AsPaid(const MissionModel& quest) {
    MissionData paid{quest};
    paid.type = Name(quest.Type);
    paid.title = quest.Title;
    paid.description = quest.Description;
    paid.rewards = quest.Rewards;
    for (auto& reward : paid.rewards) reward.value = float(QuestPays(reward, PremiumAccountManager::MissionMultiplier()));
    return paid;
}
static MissionModel ForToast(MissionData paid) {
    for (auto& reward : paid.rewards) reward.value /= QuestFactor(reward, PremiumAccountManager::MissionMultiplier());
    return MissionModel(paid);
}
void MissionManager::KeepUntold() const {
    std::vector<MissionData> untold;
    for (auto& toast : NotificationQueue) untold.push_back(AsPaid(static_cast<const MissionNotificationModel&>(*toast).mission));
    Preferences::SetString(Untold, ToJson(untold));
}
void MissionManager::RecallUntold() {
    if (HasNotificationsToShow()) return;              // the game has gone on since
    for (auto& quest : ParseJson<std::vector<MissionData>>(Preferences::GetString(Untold, "[]")))
        NotificationQueue.push_back(std::make_shared<MissionNotificationModel>(ForToast(quest)));
}
std::shared_ptr<BaseNotificationModel> MissionManager::GetNextNotification() {
    auto next = NotificationsHolderSingleton::GetNextNotification();
    if (next) KeepUntold();
    return next;
}

// ---- What views ask ---------------------------------------------------------------------------------------------------------------------

bool MissionManager::IsMissionRefreshRequired() const {
    auto player = PlayerData::Current();
    return player && std::ranges::any_of(m_missionSets, [now = player->Now()](auto& set) { return set.second.EndDateTimeStamp < now; });
}
const MissionModel* MissionManager::GetMissionById(int id) const {
    auto known = m_allMissions.find(id);
    return known == m_allMissions.end() ? nullptr : &known->second;
}
std::vector<int> MissionManager::GetMissionsByDuration(MissionDurationType set) const {
    auto known = m_missionSets.find(set);
    return m_isActive && known != m_missionSets.end() ? known->second.Missions : std::vector<int>();
}
std::optional<int64_t> MissionManager::GetMissionEndTime(MissionDurationType set) const {
    auto known = m_missionSets.find(set);
    return m_isActive && known != m_missionSets.end() ? std::optional(known->second.EndDateTimeStamp) : std::nullopt;
}
int MissionManager::GetActiveMissionsCount(MissionDurationType set) const {
    const auto ids = GetMissionsByDuration(set);
    return int(std::ranges::count_if(ids, [this](int id) { auto* mission = GetMissionById(id); return mission && !mission->completed; }));
}
int MissionManager::GetAllActiveMissionsCount() const {
    return GetActiveMissionsCount(MissionDurationType::Daily) + GetActiveMissionsCount(MissionDurationType::Weekly) +
           GetActiveMissionsCount(MissionDurationType::Monthly);
}
static std::string SeenUntil(MissionDurationType set) { return "quests_seen_" + std::to_string(int(set)); }
int MissionManager::GetNewMissionsCount(MissionDurationType set) const {
    const int64_t end = GetMissionEndTime(set).value_or(0);
    return StoredTimeStamp(SeenUntil(set)) == end ? 0 : GetActiveMissionsCount(set);
}
int MissionManager::GetAllNewMissionsCount() const {
    int count = 0;
    for (auto& [set, _] : m_missionSets) count += GetNewMissionsCount(set);
    return count;
}
void MissionManager::MarkAsSeen(MissionDurationType set) {
    if (!GetNewMissionsCount(set)) return;
    StoreTimeStamp(SeenUntil(set), *GetMissionEndTime(set));
    OnMissionsRefresh();
}

const char* MissionManager::GetMissionIcon(MissionType type) {
    switch (type) {
    case MissionType::LANDING: return "airplane-landing";
    case MissionType::TAKING_OFF: return "airplane-takeoff";
    case MissionType::TAXIING: return "road-variant";
    case MissionType::AIR_TIME: return "clock";
    case MissionType::COMPLETED_CONTRACTS: return "file-check";
    case MissionType::PERFECT_ACTIONS: return "star-circle";
    case MissionType::BUY_LICENSE: return "school";
    case MissionType::BOOST_CONTRACT: return "filmstrip";
    }
    return "flag-variant";
}

}  // namespace game
