#pragma once
#include "backend/titledata/challenge_data.h"
#include "backend/titledata/config_data.h"
#include "backend/titledata/contract_data.h"
#include "backend/titledata/level_data.h"
#include "backend/titledata/license_data.h"
#include "backend/titledata/shop_data.h"

namespace game {

using TitleData = OrderedMap<std::string, std::string>;                  // JSON texts by key, as the backend sends them

// One table by itself, for those whose rows belong to a feature. None when there is no such table.
template<class T> std::optional<T> GetTitleData(const TitleData& titleData, std::string_view key) {
    auto table = titleData.find(key);
    if (table == titleData.end()) return {};
    T rows{};
    if (!FromJson(table->second, rows)) LogError("title data \"" + std::string(key) + "\" can't be read");
    return rows;
}

// Who can tell about airplanes and their licences: the career, and the charter fleet.
class ILicensesDataProvider {
public:
    virtual ~ILicensesDataProvider() = default;
    virtual std::shared_ptr<LicenseData> GetLicenseZeroOfAirplane(const std::string& airplaneID) const = 0;
    virtual int GetMaxLicensesNumber() const = 0;     // of one airplane
    virtual std::shared_ptr<LicenseData> GetLicenseData(const std::string& licenseID) const = 0;
    virtual std::vector<std::shared_ptr<LicenseData>> GetLicensesOfAirplane(const std::string& airplaneID) const = 0;
    virtual LicenseStatus GetLicenseStatus(const LicenseData& license) const = 0;
    virtual std::shared_ptr<AirplaneData> GetAirplaneAtIndex(int airplaneIndex) const = 0;
    virtual int GetAirplaneIndex(const std::string& airplaneID) const = 0;           // or -1
    virtual bool IsAirplaneBought(const std::string& airplaneID) const = 0;
    virtual std::vector<std::shared_ptr<AirplaneData>> GetAllAirplanes() const = 0;
    virtual std::shared_ptr<AirplaneData> GetAirplane(const std::string& airplaneID) const = 0;
};

// The tables that tune the game, and the questions asked of them. Rows stay alive for whoever holds one.
class TitleTables : public ILicensesDataProvider {
public:
    template<class T> using Table = std::vector<std::shared_ptr<T>>;
    Table<SkillData> skillsData;
    Table<LicenseData> licenseData, licenseZeroData;  // exams; airplanes themselves
    Table<AirplaneData> airplanesData;
    std::vector<Table<AirplaneData>> airplanesByRank; // [0]: those of rank 1
    Table<LevelData> levelData;
    Table<RankData> rankData;
    Table<HubData> hubData;
    Table<WorkersData> workersData;
    Table<SlotData> slotData;
    Table<ContractHubData> contractHubData;
    Table<ContractDetailData> contractDetailsData;
    Table<ContractSlotData> contractSlotData;
    Table<EmergencyDistributionData> emergencyDistribution;
    Table<ActivityMultiplierData> activityMultiplierData;
    Table<FlightsMultiplierData> flightsMultiplierData;
    Table<ArcadeMalusData> arcadeMalusData;
    Table<AchievementData> achievementData;
    Table<ChallengeData> challengeData;
    Table<ChallengeInfoData> challengeInfoData;
    Table<ChallengeRewardData> challengeRewardData;
    Table<ChallengeConfigData> challengeConfigData;
    Table<ChallengeLimitData> challengeLimitsData;
    Table<SegmentConfigData> segmentConfigData;
    Table<SurveyData> surveyData;
    Table<AssetBundlesData> assetBundlesData;
    Table<FlightPassFlightXpData> FlightPassFlightXp;
    Table<CurrencyExchangeRateData> CurrencyExchangeRates;
    Table<CurrencyPilotPointsPackData> CurrencyPilotPointsPacks;
    Table<ConsumableModelData> ConsumableConfigs;
    Table<ShopCategoryData> OrderedShopCategories;
    std::vector<std::string> FeaturesData;            // names of those that are on
    bool HasFeature(std::string_view name) const { return std::ranges::find(FeaturesData, name) != FeaturesData.end(); }
    ConfigData configData;
    std::shared_ptr<PremiumAccountData> premiumAccountData;              // these two are kept once they have been read
    std::shared_ptr<ClubSettingsData> clubSettingsData;
    int MaxAirRoute = 0;                              // that all licences together allow

    // Takes over the tables that are there. Answers those that the game can't do without and that are missing or empty.
    std::vector<std::string> Read(const TitleData& titleData);

    // None, unless said otherwise, for what is not in the table.
    std::shared_ptr<AirplaneData> GetAirplane(const std::string& airplaneID) const override;
    std::shared_ptr<AirplaneData> GetAirplaneAtIndex(int airplaneIndex) const override;
    int GetAirplaneIndex(const std::string& airplaneID) const override;
    std::vector<std::shared_ptr<AirplaneData>> GetAllAirplanes() const override { return airplanesData; }
    std::shared_ptr<LicenseData> GetLicenseData(const std::string& licenseID) const override;
    Table<LicenseData> GetLicensesOfAirplane(const std::string& airplaneID) const override;              // its exams
    std::shared_ptr<LicenseData> GetLicenseZeroOfAirplane(const std::string& airplaneID) const override;
    int GetMaxLicensesNumber() const override { return 10; }
    std::shared_ptr<SkillData> GetSkill(const std::string& skillID) const;
    std::vector<std::shared_ptr<SkillData>> GetSkillsTaughtBy(const std::string& skillID) const;         // that one, and others with it
    std::shared_ptr<SkillData> GetSkill(const LicenseData& license) const { return GetSkill(license.SkillID); }

    // For the player who has logged in.
    LicenseStatus GetLicenseStatus(const LicenseData& license) const override { return license.GetLicenseStatus(); }
    bool IsAirplaneBought(const std::string& airplaneID) const override;
    bool HasAnyLicenceInProgress(int rank) const;     // on an airplane of that rank
    std::shared_ptr<HubData> GetCurrentHub() const;

    // Levels and ranks count from 1; beyond the last one that one answers.
    std::shared_ptr<LevelData> GetLevelDataInfo(int level) const;
    std::shared_ptr<RankData> GetRankDataInfo(int rank) const;
    std::shared_ptr<EmergencyDistributionData> GetEmergencyDistributionAt(int level) const;
    int GetMaxLevel() const { return int(levelData.size()); }
    int GetMaxRank() const { return int(rankData.size()); }
    int GetLastLevel() const { return levelData.empty() ? 1 : levelData.back()->Level; }
    int GetLastRank() const { return rankData.empty() ? 1 : rankData.back()->Rank; }
    int GetRankByLevel(int level) const;
    std::shared_ptr<WorkersData> GetWorkersData(int routes) const;
    ActivityMultiplierData GetActivityMultiplierByLevel(int level) const;                // without a row nothing counts
    float GetArcadeMalusByLevel(int level) const;

    float GetFlightMultiplierByDifficulty(int difficulty) const;
    float GetFlightMultiplierByDifficultyNormalized(float difficulty) const;             // 0 to 1
    int GetMaxDifficulty() const { return flightsMultiplierData.empty() ? 0 : flightsMultiplierData.back()->Difficulty; }

    std::shared_ptr<HubData> GetHubData(int hubCount) const;
    std::shared_ptr<HubData> GetHubByRoutes(int routes) const;           // the one that a player with so many air routes has reached
    std::shared_ptr<ContractHubData> GetContractHubData(int hubCount) const;
    std::shared_ptr<SlotData> GetSlotDistributionByHubCount(int hubCount) const;         // these two: the nearest there is
    std::shared_ptr<ContractSlotData> GetContractDetailDistributionByHubCount(int hubCount) const;
    int GetContractDetailCount(int hubCount) const { auto hub = GetHubData(hubCount); return hub ? hub->Contracts : 0; }
    int GetTargetRouteCount(int hubCount) const { auto hub = GetHubData(hubCount); return hub ? hub->Route : 0; }
    std::shared_ptr<ContractDetailData> GetContractDetail(const std::string& contractTemplateID) const;

    std::shared_ptr<ChallengeInfoData> GetChallengeInfo(int rank) const; // the last row not above that rank
    std::shared_ptr<ChallengeInfoData> GetChallengeInfo(const std::string& leaderboardKey) const;
    std::shared_ptr<ChallengeLimitData> GetChallengeLimitData(RW_ChallengeType challengeType) const;
    std::pair<float, float> GetChallengeLimits(RW_ChallengeType challengeType, const std::string& airplaneID) const;     // 0, 0: none
    int GetFlightPassXpForFlight(RW_FlightActivityType type, int seconds) const;     // one that has not crashed
    int GetFlightPassXpForFreeFlightActivity(RW_FlightActivityType type, int level) const;

private:
    void Link();                                      // licences to their skills and airplanes, airplanes to ranks
};

}  // namespace game
