#pragma once
#include "backend/client/game_initializer.h"
#include "features/inbox/notification.h"
#include "foundation/manager_base.h"
#include "model/quests.h"

namespace game {

struct MissionModel : MissionProgressData {
    explicit MissionModel(const MissionData& data);
    MissionType Type = MissionType::LANDING;
    std::string Title, Description;                   // text keys; the second takes what is to be reached
    std::vector<Reward> Rewards;
    bool IsCompletedNotRewarded() const { return completed && !rewarded; }
    int GetCurrentValue() const { return GetValue(currentValue); }       // as the player reads it: minutes in the air
    int GetTargetValue() const { return GetValue(targetValue); }
private:
    int GetValue(int source) const { return Type == MissionType::AIR_TIME ? source / 60 : source; }
};

// A quest was paid. What it brought is held back from the purse until its toast has gone.
class MissionNotificationModel : public BaseNotificationModel {
public:
    explicit MissionNotificationModel(MissionModel quest) : mission(std::move(quest)) {}
    NotificationType GetNotificationType() const override { return NotificationType::Mission; }
    const MissionModel mission;
};

// The player's quests. The server counts and pays them: here they are asked for after whatever may have brought one on.
class MissionManager : public NotificationsHolderSingleton<MissionManager>, public IInitialDataRequester {
public:
    Event<> OnMissionsRefresh;                        // there are others
    Event<const std::vector<int>&> OnMissionsProgress;                   // ids of those that were told anew
    Event<> OnMissionRewardsClaimed;                  // and their toasts wait

    MissionManager();
    bool IsActive() const { return m_isActive; }
    void SetUpMissions(Callback<> onSuccess = {});    // the player has just finished the tutorial
    void GetAllMissions(Callback<> onEnd = {});       // nothing while it isn't active
    void UpdateMissionsProgress();
    bool IsMissionRefreshRequired() const;            // the time of some is over

    const MissionModel* GetMissionById(int id) const; // null: there is none
    std::vector<int> GetMissionsByDuration(MissionDurationType set) const;
    std::optional<int64_t> GetMissionEndTime(MissionDurationType set) const;         // Unix seconds
    int GetActiveMissionsCount(MissionDurationType set) const;           // still to do
    int GetAllActiveMissionsCount() const;
    int GetNewMissionsCount(MissionDurationType set) const;              // of those, as long as he has not looked at them
    int GetAllNewMissionsCount() const;
    void MarkAsSeen(MissionDurationType set);         // until there are others
    bool HasAllMissionsCompleted(MissionDurationType set) const { return !GetActiveMissionsCount(set); }
    static const char* GetMissionIcon(MissionType type);

    std::shared_ptr<BaseNotificationModel> GetNextNotification();
    bool TryProcessResponse(const std::string& response) override;

private:
    struct MissionSetModel { int64_t EndDateTimeStamp = 0; std::vector<int> Missions; };
    void Apply(const MissionAssignmentSetsData& sets);
    void Follow(PlayerData& player);
    void FetchProgress();
    void ClaimCompleted();
    void QueueNotification(int id);
    void KeepUntold() const;
    void RecallUntold();
    std::map<MissionDurationType, MissionSetModel> m_missionSets;
    std::map<int, MissionModel> m_allMissions;
    bool m_isActive = false, m_isFetching = false;
};

}  // namespace game
