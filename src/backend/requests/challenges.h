#pragma once
#include "model/player_records.h"

// Challenges: taking part, trying, collecting.
namespace game {

struct ActivateChallengeRequest { int Rank = 0, TournamentID = 0, VersionNumber = 0; FIELDS(Rank, TournamentID, VersionNumber) };
struct SubscriptionResult { TournamentSubscriptionRecord TournamentSubscription; FIELDS(TournamentSubscription) };
struct StartChallengeRequest { int TournamentID = 0, TryCost = 0; FIELDS(TournamentID, TryCost) };
struct EndChallengeRequest { int TournamentID = 0, LeaderboardVersion = 0, Score = 0; FIELDS(TournamentID, LeaderboardVersion, Score) };
struct CollectChallengeRequest {
    int TournamentID = 0, LeaderboardVersion = 0, RewardVCS = 0, RewardPP = 0, RewardVCP = 0;
    bool Expired = false;
    FIELDS(TournamentID, LeaderboardVersion, RewardVCS, RewardPP, RewardVCP, Expired)
};

}  // namespace game
