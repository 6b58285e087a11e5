#pragma once
#include "backend/client/player_state.h"
#include "career/achievements.h"
#include "career/player_belongings.h"
#include "career/player_licenses.h"
#include "career/player_profile.h"
#include "career/player_statistics.h"
#include "career/player_wallet.h"
#include "career/player_work.h"
#include "career/user_tournament_subscription_data.h"
#include "model/server.h"

namespace game {

struct AirportForAircraftData;

// Who plays, and all that he has: made anew at each login, changed by calls at once, and set right by every answer of the server.
//     auto player = PlayerData::Current();                   // none before the login
//     if (player->CanOpenAirRoute()) ...
// What is public is for reading; it changes by the functions below, and each change has its event.
// Who asks for one part of him only, includes only that: PlayerWallet::Current()->HasPacc().
class PlayerData : public IPlayerState,
                   public PlayerLicenses,
                   public PlayerProfile,
                   public PlayerWallet,
                   public PlayerWork,
                   public PlayerStatistics,
                   public PlayerBelongings {
public:
    explicit PlayerData(const Source& source);
    ~PlayerData() override;
    static Ref<PlayerData> Current();

    // ---- What is about several parts ----------------------------------------------------------------------------------------------------
    void UpdateUserWorkers();                         // as many as the air routes bring
    bool WillUnlockWorker(int routes) const;
    bool CanOpenAirRoute() const { return userContracts.empty() && HasAnyRouteToOpen(); }
    bool NeedsLicense() const { return userContracts.empty() && !HasAnyRouteToOpen(); }                  // all contracts wait for it
    bool CanOpenAirRouteWithAirplane(const std::string& airplaneID) const;
    std::vector<License> GetAirplanesAvailableWithConsumable() const;    // the cheapest ones, one for each coupon
    int WorthOfNextCoupon() const;                    // the airplane that one more would bring, in hard currency; 0: none that he may have
    bool CanObtainAirplaneWithConsumable(const std::string& airplaneID) const;
    std::optional<FlightPlanRecord> userFlightPlanData;
    AirportForAircraftData GetAirportForAircraftData(const std::string& aircraftID, const std::string& airportIdent) const;
    // what flight lists are to show only: 1 what pays soft currency, 2 the others; hints tell
    static inline std::function<int()> GrindNeeded;

    // ---- An income of players from before there were hired pilots (player_work.cpp) -----------------------------------------------------
    int64_t LastDailyCollect() const { return m_lastDailyCollect; }
    int DailyReward() const { return genericStatistic.RewardDaily - GetAirplaneCost(); }
    int GetAirplaneCost() const;
    int GetMaxDailyRewardCollectable() const;
    int GetDailyRewardCollectable() const;            // by now, as the server pays it
    bool IsDailyRewardCollectable() const;
    bool IsDailyRewardFull() const { return GetDailyRewardTimeToFullSecs() <= 0; }
    int GetDailyRewardTimeToFullSecs() const;

    // ---- Challenges (player_challenge.cpp) ----------------------------------------------------------------------------------------------
    std::unique_ptr<UserTournamentSubscriptionData> userTournamentSubscriptionData;
    std::optional<Leaderboard> lastPlayerChallengeLeaderboard, topPlayerChallengeLeaderboard;            // around him; its first places
    std::shared_ptr<ChallengeData> GetCurrentChallengeData() const;
    std::shared_ptr<ChallengeData> GetChallengeData(int tournamentID) const;
    std::shared_ptr<ChallengeConfigData> GetCurrentChallengeConfigData() const;
    int CalculateCurrentLeaderboardScore(float result) const;            // -1: no result
    float CalculateCurrentLeaderboardResult(int score) const;
    float GetCurrentLeaderboardBestResult() const;
    // none: he has no place
    Task<std::optional<LeaderboardEntry>> GetMyEntryInLastChallengeLeaderboard(std::string leaderboardKey) const;
    std::shared_ptr<ChallengeRewardData> PrizeForSubscribedChallenge(const LeaderboardEntry& myEntry) const;         // null: none
    std::optional<Reward> CalcCurrRewardForSubscribedChallenge(const LeaderboardEntry& myEntry) const;

    // ---- Achievements (achievements.cpp) ------------------------------------------------------------------------------------------------
    std::vector<AchievementInfo> userAchievements;
    AchievementInfo* GetAchievementInfo(const std::string& id);          // null: there is no such thing
    int GetCollectableAchievementsCount() const;      // with something to collect,
    int GetTotCollectableAchievementsCount() const;   // and how many levels that are
    void CheckAchievements();                         // something has been achieved, perhaps

    // ---- What the session with the server tells and asks --------------------------------------------------------------------------------
    void UpdateReadOnlyData(const OrderedMap<std::string, Json>& records, bool logMissing);
    std::string DisplayName() const override { return userDisplayName; }
    bool CanChangeDisplayName() const override { return !m_displayNameChanged; }     // once for each account
    void OnCreated() override { PlayFabPlayerData::OnCreatePlayerData(this); }
    void TryRefreshCurrencies() override { FollowServer(); }
    void UpdateCommonPlayerData(const CommonPlayerData& data) override;
    void ReinitializeTitleData(const Source& source) override;
    int ChallengeRank() const override;
    void UpdateChallenge(const ChallengeInfoData& challenge, std::optional<Leaderboard> leaderboard) override;
    void Dispose() override;
    const CareerState& Career() const override { return *this; }
    int64_t Now() const override;
    int Balance(CurrencyType currency) const override { return userCurrency->Get(currency); }
    void AddCurrency(CurrencyType currency, int amount) override { userCurrency->AddCurrency(currency, amount); }
    void UpdateStatistics(const FlownFlight& flight) override;
    void OpenAirRoute(const AirRouteRecord& route) override;
    int GetContractAvailableCount() const override;
    void LocalStartUserLicense(const LicenseData& license) override;
    void LocalFinishUserLicense(const std::string& licenseID) override;
    void LocalEnableUserLicense(const std::string& licenseID, LicenseExamStatus how) override;
    void LocalReduceUserLicenseTime(const std::string& licenseID, int seconds) override;
    std::vector<SlotRecord*> Slots() override;
    void CompleteSlot(int slotID) override;
    void SetSlotsUpdateNeeded(bool needed) override;
    void ReplaceSlot(int slotID, const SlotRecord& slot) override;
    ContractRecord* FindContract(const std::string& contractID) override;
    const WorkerRecord* WorkerOn(const std::string& airplaneID) const override;
    const WorkerRecord* FindWorker(int workerID) const override;
    void UpdateWorker(const WorkerRecord& worker) override;
    std::vector<SlotRecord*> LocalActivateContract(const std::shared_ptr<RW_FlightlistData>& offer, int64_t now) override;
    const WorkerRecord* LocalActivateWorker(const std::shared_ptr<RW_FlightlistData>& offer, int64_t now) override;
    void RemoveContract(std::string contractID) override;
    void RemoveAvailableContract(const std::string& airplaneID) override;
    void UpdateCareer(const CareerResult& changed) override;
    int HubCount() const override { return int(userAirports.size()); }
    bool IsAtEndOfGame() const override { return m_isEndOfGame; }
    TournamentSubscriptionRecord* Subscription() override { return userTournamentSubscriptionData.get(); }
    void InitTournamentSubscription(const TournamentSubscriptionRecord& subscription) override;
    void SetChallengeCollected() override { if (userTournamentSubscriptionData) userTournamentSubscriptionData->SetCollected(); }
    void UpdateLastDailyCollect(int64_t now) override { m_lastDailyCollect = now; }
    void UpdateTutorialStatuses(const std::vector<TutorialStatus>& statuses) override { TutorialStatuses = statuses; }
    void UpdateTracker(const OrderedMap<std::string, TrackedItem>& items) override { TrackedItems = items; }
    void DisplayNameChanged(const std::string& name) override;

    float PremiumFactor(const std::string& airplaneID) const override;
    float ContractFactor() const override { return HasPacc() ? FullPremiumAccount().ContractMultiplier : 1; }
    int PilotsBack() const override { return genericStatistic.WorkersActivityComplete; }
    float WorkerFactor() const override { return HasPacc() ? FullPremiumAccount().WorkerMultiplier : 1; }
    std::string AirlineID() const override { return userAirlineData ? userAirlineData->ID() : "X"; }
    std::string TemplateOfContract(const std::string& contractID) const override;

private:
    void UpdateLevel();                               // after one more route
    void InitWorkers(const std::vector<WorkerRecord>& workers);
    void InitSlotsAndContracts(const std::vector<SlotRecord>& slots, const std::vector<ContractRecord>& contracts);
    void UpdateSlots(const std::vector<SlotRecord>& slots);
    void UpdatePremiumAccount(std::optional<PremiumAccount> account);
    Task<> TellWhenPremiumEnds();
    void InitAchievements(const OrderedMap<std::string, int>& levels);
    void PatchAchievements(const TitleData& titleData, bool isPatch);
    LicenseRecord* Find(const std::string& licenseID) { return const_cast<LicenseRecord*>(FindLicense(licenseID)); }

    int64_t m_lastDailyCollect = 0;
    bool m_displayNameChanged = false;
};

}  // namespace game
