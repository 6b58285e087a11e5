#pragma once
#include "model/reward.h"

// Quests as they travel between server and game. There they are called missions.
namespace game {

ENUM(MissionDurationType, Daily, Weekly, Monthly)
ENUM(MissionType, LANDING, TAKING_OFF, TAXIING, AIR_TIME, COMPLETED_CONTRACTS, PERFECT_ACTIONS, BUY_LICENSE, BOOST_CONTRACT)

struct MissionProgressData {
    int playerMissionId = 0;                          // of no other quest that this player has or had
    int missionId = 0;
    int currentValue = 0, targetValue = 0;            // AIR_TIME: seconds
    bool completed = false, rewarded = false;
    FIELDS(playerMissionId, missionId, currentValue, targetValue, completed, rewarded)
};
struct MissionData : MissionProgressData {
    std::string type, title, description;             // a MissionType; text keys, {0} is what is to be reached
    std::vector<Reward> rewards;
    FIELDS(BASE(MissionProgressData), type, title, description, rewards)
};
struct MissionSetData {
    std::string startDateTime, endDateTime;
    int64_t startTsSec = 0, endTsSec = 0;             // Unix seconds
    std::vector<MissionData> missions;
    FIELDS(startDateTime, endDateTime, startTsSec, endTsSec, missions)
};
struct MissionAssignmentSetsData {                    // the answer to "MissionsGetInitializedAssignments"
    MissionSetData dailyMissions, weeklyMissions, monthlyMissions;
    FIELDS(dailyMissions, weeklyMissions, monthlyMissions)
};
struct MissionsClaimRequest { std::string PlayerMissionIds; FIELDS(PlayerMissionIds) };                  // JSON: a list of numbers
struct MissionsClaimRewardsData { std::optional<std::vector<int>> rewardedMissionIds; FIELDS(rewardedMissionIds) };

// A premium account brings more money and experience, by this factor.
inline float QuestFactor(const Reward& reward, float accountFactor) {
    const bool more = reward.clientRewardType == RewardType::SC || reward.clientRewardType == RewardType::Xp;
    return more ? accountFactor : 1;
}

// What a quest pays of a reward.
inline int QuestPays(const Reward& reward, float accountFactor) { return RoundToInt(reward.value * QuestFactor(reward, accountFactor)); }

}  // namespace game
