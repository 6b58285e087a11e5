#include "backend/host/titles.h"
#include "backend/rules.h"
#include "backend/titledata/datasets.h"
#include "../engine/world_test.h"

#include <cstdio>

using namespace game;

struct TitleTablesTest : WorldTest {
    Titles titles;
};

static std::string Said(const char* script) {
    std::string said;
    FILE* check = popen(Format("python3 -B content/backend/{0} 2>&1", script).c_str(), "r");
    for (char line[500]; fgets(line, sizeof line, check);) said += line;
    EXPECT_EQ(pclose(check), 0);
    return said;
}
// What career.py makes and what people wrote, all of it: a broken link between two tables is named.
TEST(Career, TablesFitTogether) { EXPECT_EQ(Said("problems.py"), "All fits together.\n"); }
// With all that quests, boxes, the season and the vault pay.
TEST(Career, AirplanesComeWhenTheyAreMeantTo) { EXPECT_EQ(Said("simulate.py --plan"), ""); }

// "Land 25 times": whichever way he came to land, and at whatever airport.
TEST_F(TitleTablesTest, AchievementsCountAllThatTheirWordsSay) {
    auto counted = [&](const char* id, RW_FlightActivityType type) {
        const FlownFlight flight{.AirplaneID = "A320", .AirportID = "SBGL", .Type = type, .Seconds = 4000};
        StatisticRecord total, airplane{.StatisticID = "A320"}, airport{.StatisticID = "SBGL"};
        for (auto* record : {&total, &airplane, &airport}) Rules::Count(*record, flight);
        auto row = std::ranges::find(titles.achievementData, std::string("achiev_") + id, &AchievementData::AchievementID);
        return Rules::ProgressOf(titles, **row, {.total = total, .airplanes = {airplane}, .airports = {airport}});
    };
    using enum RW_FlightActivityType;
    for (auto type : {TAKEOFF, TAKEOFF_COMPLETE, FLIGHT_COMPLETE, LANDING, LANDING_COMPLETE}) {
        const bool whole = type == FLIGHT_COMPLETE, lands = type >= LANDING;
        EXPECT_EQ(counted("landings", type), whole || lands) << Name(type);
        EXPECT_EQ(counted("takeoffs", type), whole || !lands) << Name(type);
        EXPECT_EQ(counted("arrivals", type), whole || type == LANDING_COMPLETE) << Name(type);
        EXPECT_EQ(counted("departures", type), whole || type == TAKEOFF_COMPLETE) << Name(type);
        EXPECT_EQ(counted("narrow_fleet", type), 4000) << Name(type);
        EXPECT_EQ(counted("all_rounder", type), 1) << Name(type);
        EXPECT_EQ(counted("explorer", type), 1) << Name(type);
    }
}

// A licence says how much more its airplane earns then: that holds for each flight that it makes, to the coin.
TEST_F(TitleTablesTest, EachFlightPaysAsMuchMoreAsALicencePromises) {
    std::map<std::string, std::shared_ptr<LicenseData>> before;
    for (auto& now : titles.licenseData) {
        const auto last = std::exchange(before[now->AirplaneID], now);
        if (!last || !last->MaxReward()) continue;     // a freighter earns nothing here
        const float promised = float(now->MediumReward()) / float(last->MediumReward());
        for (auto pay : {&LicenseData::Reward_TO, &LicenseData::Reward_LD, &LicenseData::Reward_TOC, &LicenseData::Reward_LDC,
                         &LicenseData::Reward_FC, &LicenseData::Reward_CLN})
            EXPECT_NEAR(float((*now).*pay), promised * float((*last).*pay), 2) << now->LicenseID;
    }
}

TEST_F(TitleTablesTest, NoContractBringsTheDiamondsForWhichItIsFinishedAtOnce) {
    for (auto& hub : titles.hubData)
        for (int reward : {1, 3, 9}) {
            const int withAFilm = reward + Rules::AdBonusOfContract(titles.configData, reward);
            EXPECT_GE(Rules::PriceOfSkippingContract(titles.configData, *hub, 0, reward), withAFilm) << hub->Hub;
        }
}

// Who has landed, if only at the far end of a long runway, reads his result: it must have a place, too.
TEST_F(TitleTablesTest, EveryChallengeThatIsWonHasAPlace) {
    constexpr float runway = 5500, flight = 180;       // metres, seconds: no longer ones exist
    for (auto& row : titles.challengeConfigData) {
        const bool measuresWay = row->ChallengeType == "hit_point" || row->ChallengeType == "short_landing";
        EXPECT_GT((measuresWay ? runway : flight) * float(row->Factor), float(row->Min)) << row->ChallengeType;
    }
}

// A member that no row has is a typo: it is reported with its file and line.
template<class T> static void Check(const char* key) {
    TitleTables::Table<T> rows;
    EXPECT_TRUE(Resources::Read(std::string("backend/title/") + key, rows)) << key;
}
TEST_F(TitleTablesTest, RowsHaveNoMembersThatNobodyReads) {
    Check<AchievementData>("Achievements"); Check<ActivityMultiplierData>("ActivityMultiplier"); Check<AirplaneData>("Aerei");
    Check<ArcadeMalusData>("ArcadeMalus"); Check<AssetBundlesData>("AssetBundles"); Check<ChallengeData>("Challenge");
    Check<ChallengeConfigData>("ChallengeConfig"); Check<ChallengeInfoData>("ChallengeInfo"); Check<ChallengeLimitData>("ChallengeLimit");
    Check<ChallengeRewardData>("ChallengeReward"); Check<ConfigData>("Config"); Check<ContractDetailData>("ContractDetails");
    Check<ContractHubData>("ContractHub");
    Check<ContractSlotData>("ContractSlots");
    Check<EmergencyDistributionData>("EmergencyDistribution");
    Check<FlightsMultiplierData>("FlightsMultiplier"); Check<HubData>("Hub"); Check<LicenseData>("Licenze"); Check<LevelData>("Livello");
    Check<RankData>("Rank"); Check<SegmentConfigData>("SegmentConfig"); Check<SkillData>("Skills"); Check<SlotData>("Slots");
    Check<WorkersData>("Workers");
    Check<FlightPassFlightXpData>("FlightPassFlightXp");
    Check<CurrencyExchangeRateData>("CurrencyExchangeRates");
    Check<CurrencyPilotPointsPackData>("CurrencyPilotPointsPacks"); Check<ConsumableModelData>("Consumables");
    Check<PremiumAccountData>("PremiumAccount"); Check<ClubSettingsData>("ClubSettings");
}
