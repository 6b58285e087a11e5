#include "career/player_data.h"

// The challenge of the day, against the other pilots of his rank.
namespace game {

void PlayerData::InitTournamentSubscription(const TournamentSubscriptionRecord& record) {
    if (!userTournamentSubscriptionData) userTournamentSubscriptionData = std::make_unique<UserTournamentSubscriptionData>(record);
    else userTournamentSubscriptionData->UpdateObject(record);
    auto info = m_tables->GetChallengeInfo(ChallengeRank());
    if (lastPlayerChallengeLeaderboard && info) UpdateChallenge(*info, lastPlayerChallengeLeaderboard);
}
int PlayerData::ChallengeRank() const {
    const auto* mine = userTournamentSubscriptionData.get();
    auto info = mine && mine->isSubscribed() ? m_tables->GetChallengeInfo(mine->LeaderboardID) : nullptr;

    // Two ranks share one: he sees his own on it, and keeps the one he entered with until he has its results.
    if (info && mine->Rank) return mine->Rank;
    const bool isOfHisRank = !info || info == m_tables->GetChallengeInfo(m_rank);
    return isOfHisRank ? m_rank : info->Rank;
}
void PlayerData::UpdateChallenge(const ChallengeInfoData& challenge, std::optional<Leaderboard> leaderboard) {
    if (leaderboard) lastPlayerChallengeLeaderboard = leaderboard;
    if (!userTournamentSubscriptionData) userTournamentSubscriptionData = std::make_unique<UserTournamentSubscriptionData>(
        TournamentSubscriptionRecord{.LeaderboardID = challenge.LeaderboardKey});
    const int64_t now = Now(), reset = leaderboard && leaderboard->NextReset ? int64_t(leaderboard->NextReset->Unix()) : 0;
    if (reset - now < 1) return userTournamentSubscriptionData->SetAsWaitingLeaderboard();
    userTournamentSubscriptionData->RefreshState(challenge, m_tables->configData, now, {leaderboard->Version, reset});
}

std::shared_ptr<ChallengeData> PlayerData::GetChallengeData(int tournamentID) const {
    for (auto& row : m_tables->challengeData) if (row->TournamentID == tournamentID) return row;
    return {};
}
std::shared_ptr<ChallengeData> PlayerData::GetCurrentChallengeData() const {
    return userTournamentSubscriptionData ? GetChallengeData(userTournamentSubscriptionData->ChallengeID) : nullptr;
}
std::shared_ptr<ChallengeConfigData> PlayerData::GetCurrentChallengeConfigData() const {
    auto challenge = GetCurrentChallengeData();
    for (auto& row : m_tables->challengeConfigData) if (challenge && row->ChallengeType == challenge->ChallengeType) return row;
    return {};
}

// ---- Results travel as whole numbers, of which the highest leads ------------------------------------------------------------------------
int PlayerData::CalculateCurrentLeaderboardScore(float result) const {
    auto config = GetCurrentChallengeConfigData();
    if (!config) return -1;
    const int score = result == -1 ? config->Min : std::clamp(RoundToInt(float(config->Factor) * result), config->Min, config->Max);
    return !score && config->ChallengeType == "soft_land" ? -1 : score;
}
float PlayerData::CalculateCurrentLeaderboardResult(int score) const {
    auto config = GetCurrentChallengeConfigData();
    return config && config->Factor && config->Min < score && score < config->Max ? float(score) / float(config->Factor) : -1;
}
static const LeaderboardEntry* Mine(const std::optional<Leaderboard>& leaderboard) {
    if (leaderboard) for (auto& entry : leaderboard->entries) if (entry.PlayFabId == PlayerData::AccountId()) return &entry;
    return nullptr;
}
float PlayerData::GetCurrentLeaderboardBestResult() const {
    auto* mine = Mine(lastPlayerChallengeLeaderboard);
    return mine && userTournamentSubscriptionData && userTournamentSubscriptionData->NumberOfTries >= 2
               ? CalculateCurrentLeaderboardResult(mine->StatValue)
               : -1;
}
Task<std::optional<LeaderboardEntry>> PlayerData::GetMyEntryInLastChallengeLeaderboard(std::string leaderboardKey) const {
    const int version = userTournamentSubscriptionData ? userTournamentSubscriptionData->Version : 0;
    const std::optional leaderboard = co_await Backend::Get().GetLeaderboard(
        {.StatisticName = leaderboardKey, .MaxResultsCount = 1, .AroundPlayer = true, .Version = version});
    auto* mine = Mine(leaderboard);
    co_return mine ? std::optional(*mine) : std::nullopt;
}
std::shared_ptr<ChallengeRewardData> PlayerData::PrizeForSubscribedChallenge(const LeaderboardEntry& myEntry) const {
    auto challenge = GetCurrentChallengeData();
    if (!challenge || !lastPlayerChallengeLeaderboard) return {};
    return Rules::RewardOfPlace(*m_tables, challenge->Rank, lastPlayerChallengeLeaderboard->Version - 1, myEntry.Position);
}
std::optional<Reward> PlayerData::CalcCurrRewardForSubscribedChallenge(const LeaderboardEntry& myEntry) const {
    auto prize = PrizeForSubscribedChallenge(myEntry);
    for (int type = 0; prize && type < 4; ++type)
        if (prize->Currency == CurrencyCodes[type]) return Reward{RewardType(type), float(prize->Reward), {}};
    return {};
}

}  // namespace game
