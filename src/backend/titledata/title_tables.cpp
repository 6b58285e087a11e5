/*
 * Turns JSON tables, looked up by key in one map, into rows held by shared pointers, and answers
 * lookups on them by id, level, rank, hub count or position. Reading fills the tables, prepares
 * rows that need it, and ends by linking licences to skills and airplanes, and airplanes to ranks;
 * questions about ranks and progress rely on those links. Small helpers carry most lookups: an
 * exact match, the last row up to a bound, or a clamped position. A new reading replaces tables as
 * a whole, so rows already handed out live on with their holders but are no longer in the table.
 */
#include "backend/titledata/title_tables.h"

#include "app/master.h"
#include "app/static_conf.h"
#include "backend/envelope.h"
#include "foundation/string_ext.h"

namespace game {

// ---- Small rows ------------------------------------------------------------------------------------------------------------------------
float EmergencyDistributionData::GetRandomEmergency(Random& randomizer) const {
    // The steps are weights and needn't add up to 1, as the running sum is divided by the whole.
    // Step 0 stands for exactly 0, the other five for a fifth of the range each. With weights 50,
    // 30, 20, 0, 0, 0 a number of 0.6 passes 0.5 and stops at 0.8, which is step 1: the result
    // lies between 0 and 0.2.
    const float steps[] = {Step0, Step1, Step2, Step3, Step4, Step5};
    const float whole = Step0 + Step1 + Step2 + Step3 + Step4 + Step5;
    const float number = randomizer.Value();
    float sum = 0;
    // A whole of 0 keeps the loop from running, so nothing is divided by it and the answer is 0.
    for (int step = 0; step < 6 && whole > 0; ++step) {
        sum += steps[step];
        if (number > sum / whole) continue;
        const float low = step ? float(step - 1) / 5 : 0, high = float(step) / 5;
        return low + (high - low) * randomizer.Value();
    }
    return 0;
}

std::string AssetBundlesData::GetURL() const { return StaticConf::ConstAssetBundle::AssetBundlesRemoteURL() + Lower(ID); }

bool ShopItemData::HasOffer(int64_t now) const {
    // Both ends are exclusive: an offer from 100 to 200 runs from 101 to 199. The optionals are
    // tested before they are read, and callers may use SpecialOffer without a test of their own
    // once this is true.
    return SpecialOffer && SpecialOffer->StartTimestamp && SpecialOffer->EndTimestamp && *SpecialOffer->StartTimestamp < now &&
           now < *SpecialOffer->EndTimestamp;
}
Reward ShopItemData::GetCurrentReward(int64_t now) const {
    // Works on a copy, so the item's regular reward stays as it was read. An offer without a
    // value, or with 0 or less, leaves the regular amount.
    Reward reward = Content;
    if (HasOffer(now) && SpecialOffer->Value.value_or(0) > 0) reward.value = float(*SpecialOffer->Value);
    return reward;
}
int ShopItemData::GetPurchasesLeft(const ShopPurchaseData* bought) const {
    // Without an earlier purchase the whole limit is left, and -1 passes through as no limit. A
    // count above the limit gives 0, as with 5 bought of 3, so that it can't be mistaken for -1.
    return !bought || PurchaseLimit == -1 ? PurchaseLimit : std::max(0, PurchaseLimit - bought->PurchaseCount);
}

void SurveyData::Init(int index) {
    Index = index;
    if (!TargetSegments.empty()) TargetSegmentList = Split(TargetSegments);
    // Each field may hold a JSON object or the same as a text; PlainText brings both to a text,
    // which is then parsed into the map by language. An empty one leaves its map untouched.
    for (auto [text, texts] : {std::pair(&LocalizedTitle, &m_title), {&LocalizedMessage, &m_message}, {&LocalizedURL, &m_url}})
        if (const std::string written = PlainText(*text); !written.empty()) FromJson(written, *texts);
}
std::string SurveyData::InLanguage(const Texts& texts) {
    auto text = texts.find(Master::CurrentLanguage);
    // The emptiness test comes before begin() is read; a survey without texts gives an empty
    // string.
    return text != texts.end() ? text->second : texts.empty() ? "" : texts.begin()->second;
}

// ---- Reading ----------------------------------------------------------------------------------------------------------------------------
std::vector<std::string> TitleTables::Read(const TitleData& titleData) {
    std::vector<std::string> missing;
    // Replaces a table just when there is something to replace it with: a key that is absent, or
    // rows that are empty where they may not be, leave the earlier table in place. An empty label
    // marks a table whose absence isn't reported here.
    auto read = [&](const char* key, auto& table, const char* label, bool mayBeEmpty = false) {
        auto rows = GetTitleData<std::remove_reference_t<decltype(table)>>(titleData, key);
        if (!rows || (rows->empty() && !mayBeEmpty)) { if (*label) missing.push_back(label); return; }
        // Null entries in the JSON list are dropped, because the loops and lookups below
        // dereference rows without a test. Rows that aren't pointers, such as the feature names,
        // have no get() and are kept.
        std::erase_if(*rows, [](auto& row) { if constexpr (requires { row.get(); }) return !row; else return false; });
        rows->shrink_to_fit();
        table = std::move(*rows);
    };
    // Checks just that the key is there; the contents are neither parsed nor kept here.
    auto expect = [&](const char* key, const char* label) { if (!titleData.contains(key)) missing.push_back(label); };

    read("Skills", skillsData, "SkillData");
    // GetSkill lowers the id it is asked for, so the stored ids must be lower case too or they
    // would not be found.
    for (auto& skill : skillsData) skill->SkillID = Lower(skill->SkillID);
    // Licences are read into a local table first, so that a set that can't be used leaves the
    // earlier licences and MaxAirRoute alone. Both kinds are needed: without a zero licence, or
    // with nothing else, the set is reported as missing. That covers an absent table as well,
    // hence the empty label.
    Table<LicenseData> licenses, zeros;
    read("Licenze", licenses, "");
    for (auto& license : licenses) if (license->IsZero()) zeros.push_back(license);
    if (zeros.empty() || licenses.size() == zeros.size()) missing.push_back("LicenseData");
    else {
        // Starts from 0 because Read may run again, and sums before the zero licences are taken
        // out, so their routes count too. The rows themselves survive the removal, since zeros
        // shares them.
        MaxAirRoute = 0;
        for (auto& license : licenses) MaxAirRoute += license->NewRoute;
        std::erase_if(licenses, [](auto& license) { return license->IsZero(); });
        licenseData = std::move(licenses);
        licenseZeroData = std::move(zeros);
    }
    read("Aerei", airplanesData, "AirplanesData");
    // A row's index is its position in the table, the same number that GetAirplaneIndex answers
    // and GetAirplaneAtIndex takes.
    for (size_t i = 0; i < airplanesData.size(); ++i) airplanesData[i]->Init(int(i));
    read("Livello", levelData, "LevelData");
    read("Features", FeaturesData, "FeaturesData", true);
    expect("AirplaneUpgrades", "AirplaneUpgrades");
    expect("PlayerProgression", "PlayerProgression");
    read("FlightPassFlightXp", FlightPassFlightXp, "FlightPassFlightXp", true);
    read("CurrencyExchangeRates", CurrencyExchangeRates, "CurrencyExchangeRates", true);
    expect("AssetBundleConfig", "AssetBundleConfig");
    read("Consumables", ConsumableConfigs, "ConsumablesConfig", true);
    read("CurrencyPilotPointsPacks", CurrencyPilotPointsPacks, "CurrencyPilotPointsPacks", true);
    read("Rank", rankData, "RankData");
    read("Hub", hubData, "HubData");
    read("Workers", workersData, "WorkersData");
    read("EmergencyDistribution", emergencyDistribution, "EmergencyDistributionData");
    read("Slots", slotData, "SlotData");
    read("ContractHub", contractHubData, "ContractHub");
    read("ContractDetails", contractDetailsData, "ContractDetails");
    read("ContractSlots", contractSlotData, "ContractSlots");
    // Must follow the reading of ContractDetails, whose rows are handed to the slots here.
    for (auto& slot : contractSlotData) slot->Init(contractDetailsData);
    read("ChallengeLimit", challengeLimitsData, "ChallengeLimit");
    for (auto& limit : challengeLimitsData) limit->Init();
    read("Achievements", achievementData, "AchievementData");
    // The table is a list, but its first row is the one that counts; without any, configData stays
    // as it is.
    std::vector<ConfigData> configs;
    read("Config", configs, "ConfigData");
    if (!configs.empty()) configData = configs[0];
    read("ActivityMultiplier", activityMultiplierData, "ActivityMultiplierData");
    read("ArcadeMalus", arcadeMalusData, "ArcadeMalusData");
    read("FlightsMultiplier", flightsMultiplierData, "FlightsMultiplierData");
    read("AssetBundles", assetBundlesData, "AssetBundlesData");
    read("Challenge", challengeData, "ChallengeData");
    read("ChallengeInfo", challengeInfoData, "ChallengeInfoData");
    read("ChallengeReward", challengeRewardData, "ChallengeRewardData");
    read("ChallengeConfig", challengeConfigData, "ChallengeConfigData");
    read("SegmentConfig", segmentConfigData, "m_segmentConfigData");
    read("ShopConfig", OrderedShopCategories, "ShopConfig");
    // Stable, so categories with the same order number keep the sequence of the title data.
    std::ranges::stable_sort(OrderedShopCategories, {}, &ShopCategoryData::CategoryOrder);
    read("Surveys", surveyData, "");
    for (size_t i = 0; i < surveyData.size(); ++i) surveyData[i]->Init(int(i));
    auto keep = [&](const char* key, auto& record) {  // once, and the usual one when there is no such key
        using Row = typename std::remove_reference_t<decltype(record)>::element_type;
        // A record that exists is left alone, even if it is the default one. For the club settings
        // this also preserves limits set through SetFallback, which aren't among the fields read
        // from JSON.
        if (record) return;
        auto rows = GetTitleData<std::vector<Row>>(titleData, key);
        record = std::make_shared<Row>(rows && !rows->empty() ? rows->front() : Row());
    };
    keep("PremiumAccount", premiumAccountData);
    keep("ClubSettings", clubSettingsData);
    // Comes last, since it searches the skills, airplanes and ranks read above.
    Link();
    return missing;
}

void TitleTables::Link() {
    for (auto* licenses : {&licenseData, &licenseZeroData}) for (auto& license : *licenses) {
        // An unknown skill is logged and the licence keeps whatever Skill it had, while an unknown
        // airplane sets Airplane to null.
        if (auto skill = GetSkill(license->SkillID)) license->Skill = skill;
        else LogError(Lower(license->SkillID) + " skill referenced by License " + license->LicenseID + " not exist");
        license->Airplane = GetAirplane(license->AirplaneID);
    }
    airplanesByRank.assign(rankData.size(), {});
    for (size_t rank = 0; rank < rankData.size(); ++rank) {
        // A rank covers the levels from its own up to, but not including, the next rank's; the
        // last is open at the top. With ranks at levels 1, 5 and 10, an airplane whose zero
        // licence has level 7 goes to index 1, rank 2, and one of level 12 to index 2. Airplanes
        // below the first rank's level are in no list, nor are licences whose airplane wasn't
        // found.
        const int from = rankData[rank]->Level, to = rank + 1 < rankData.size() ? rankData[rank + 1]->Level : INT_MAX;
        for (auto& zero : licenseZeroData)
            if (zero->Level >= from && (zero->Level < to || to == INT_MAX) && zero->Airplane)
                airplanesByRank[rank].push_back(zero->Airplane);
    }
}

// ---- Questions --------------------------------------------------------------------------------------------------------------------------
template<class T, class F, class V>
static std::shared_ptr<T> Find(const std::vector<std::shared_ptr<T>>& table, F T::*field, const V& value) {
    // The first match wins where a value occurs twice.
    for (auto& row : table) if ((*row).*field == value) return row;
    return nullptr;
}
template<class T> static std::shared_ptr<T> LastUpTo(const std::vector<std::shared_ptr<T>>& table, int T::* field, int most) {
    std::shared_ptr<T> last;
    // Goes through the whole table and keeps the last row that fits, so rows must ascend for it to
    // be the highest. With 1, 5 and 10 and a bound of 7 it is the row of 5; below 1 there is none.
    for (auto& row : table) if ((*row).*field <= most) last = row;
    return last;
}
template<class T> static std::shared_ptr<T> Row(const std::vector<std::shared_ptr<T>>& table, int number) {          // from 1
    // Goes by position, not by a number stored in the row: 0 gives the first row, 99 of 50 the
    // fiftieth. The empty test must come first, as std::clamp needs an upper bound not below the
    // lower.
    return table.empty() ? nullptr : table[size_t(std::clamp(number, 1, int(table.size())) - 1)];
}

std::shared_ptr<AirplaneData> TitleTables::GetAirplane(const std::string& id) const {
    return Find(airplanesData, &AirplaneData::AirplaneID, id);
}
std::shared_ptr<AirplaneData> TitleTables::GetAirplaneAtIndex(int index) const {
    return index >= 0 && index < int(airplanesData.size()) ? airplanesData[size_t(index)] : nullptr;
}
int TitleTables::GetAirplaneIndex(const std::string& id) const {
    for (size_t i = 0; i < airplanesData.size(); ++i) if (airplanesData[i]->AirplaneID == id) return int(i);
    return -1;
}
std::shared_ptr<LicenseData> TitleTables::GetLicenseData(const std::string& id) const {
    // Exams are searched before zero licences, so an exam wins if both have the id.
    auto license = Find(licenseData, &LicenseData::LicenseID, id);
    return license ? license : Find(licenseZeroData, &LicenseData::LicenseID, id);
}
TitleTables::Table<LicenseData> TitleTables::GetLicensesOfAirplane(const std::string& id) const {
    Table<LicenseData> licenses;
    for (auto& license : licenseData) if (license->AirplaneID == id) licenses.push_back(license);
    return licenses;
}
std::shared_ptr<LicenseData> TitleTables::GetLicenseZeroOfAirplane(const std::string& id) const {
    return Find(licenseZeroData, &LicenseData::AirplaneID, id);
}
std::shared_ptr<SkillData> TitleTables::GetSkill(const std::string& id) const { return Find(skillsData, &SkillData::SkillID, Lower(id)); }
std::vector<std::shared_ptr<SkillData>> TitleTables::GetSkillsTaughtBy(const std::string& id) const {
    std::vector<std::shared_ptr<SkillData>> taught;
    // A skill that names no other teaches itself, so it is found under its own id.
    for (auto& skill : skillsData) if (skill->Exam() == Lower(id)) taught.push_back(skill);
    return taught;
}

std::shared_ptr<LevelData> TitleTables::GetLevelDataInfo(int level) const { return Row(levelData, level); }
std::shared_ptr<RankData> TitleTables::GetRankDataInfo(int rank) const { return Row(rankData, rank); }
std::shared_ptr<EmergencyDistributionData> TitleTables::GetEmergencyDistributionAt(int level) const {
    return Row(emergencyDistribution, level);
}
int TitleTables::GetRankByLevel(int level) const {
    auto rank = LastUpTo(rankData, &RankData::Level, level);
    // A level below the first rank's, or an empty table, counts as rank 1.
    return rank ? rank->Rank : 1;
}
std::shared_ptr<WorkersData> TitleTables::GetWorkersData(int routes) const { return LastUpTo(workersData, &WorkersData::Route, routes); }
ActivityMultiplierData TitleTables::GetActivityMultiplierByLevel(int level) const {
    auto row = Find(activityMultiplierData, &ActivityMultiplierData::Level, level);
    // Answers a copy, so changing it doesn't touch the table; the level must match exactly.
    return row ? *row : ActivityMultiplierData();
}
float TitleTables::GetArcadeMalusByLevel(int level) const {
    auto row = Find(arcadeMalusData, &ArcadeMalusData::Level, level);
    return row ? row->ArcadeMalus : 0;
}

float TitleTables::GetFlightMultiplierByDifficulty(int difficulty) const {
    auto row = Find(flightsMultiplierData, &FlightsMultiplierData::Difficulty, difficulty);
    return row ? row->VCSMultiplier : 0;
}
float TitleTables::GetFlightMultiplierByDifficultyNormalized(float difficulty) const {
    // Scales to the difficulty of the last row and rounds to a whole one: 0.5 with a highest
    // difficulty of 10 asks for 5. If no row has that number the factor is 0.
    return GetFlightMultiplierByDifficulty(RoundToInt(difficulty * float(GetMaxDifficulty())));
}

std::shared_ptr<HubData> TitleTables::GetHubData(int hubCount) const { return Find(hubData, &HubData::HubCount, hubCount); }
std::shared_ptr<HubData> TitleTables::GetHubByRoutes(int routes) const {
    size_t reached = 0;                               // up to the first one that asks for more
    while (reached < hubData.size() && hubData[reached]->Route <= routes) ++reached;
    // Unlike LastUpTo, this falls back to the first hub when none is reached. With hubs at 5, 12
    // and 20 routes, 14 routes reach two and give the second, while 3 routes still give the first.
    return hubData.empty() ? nullptr : hubData[std::max<size_t>(reached, 1) - 1];
}
std::shared_ptr<HubData> TitleTables::GetCurrentHub() const {
    // Without a current career this counts as 0 routes.
    return GetHubByRoutes(CareerState::current ? CareerState::current->Routes() : 0);
}
std::shared_ptr<ContractHubData> TitleTables::GetContractHubData(int hubCount) const {
    return Find(contractHubData, &ContractHubData::HubCount, hubCount);
}
std::shared_ptr<SlotData> TitleTables::GetSlotDistributionByHubCount(int hubCount) const {
    // The count is limited by the number of hubs, not of slot rows, so the answer is null if that
    // count has no row. The inner max keeps the clamp's range valid when there are no hubs.
    return Find(slotData, &SlotData::HubCount, std::clamp(hubCount, 1, std::max(1, int(hubData.size()))));
}
std::shared_ptr<ContractSlotData> TitleTables::GetContractDetailDistributionByHubCount(int hubCount) const {
    return Find(contractSlotData, &ContractSlotData::HubCount, std::clamp(hubCount, 1, std::max(1, int(hubData.size()))));
}
std::shared_ptr<ContractDetailData> TitleTables::GetContractDetail(const std::string& id) const {
    return Find(contractDetailsData, &ContractDetailData::ContractID, id);
}

std::shared_ptr<ChallengeInfoData> TitleTables::GetChallengeInfo(int rank) const {
    return LastUpTo(challengeInfoData, &ChallengeInfoData::Rank, rank);
}
std::shared_ptr<ChallengeInfoData> TitleTables::GetChallengeInfo(const std::string& leaderboardKey) const {
    return Find(challengeInfoData, &ChallengeInfoData::LeaderboardKey, leaderboardKey);
}
std::shared_ptr<ChallengeLimitData> TitleTables::GetChallengeLimitData(RW_ChallengeType type) const {
    return Find(challengeLimitsData, &ChallengeLimitData::ChallengeEnum, type);
}
std::pair<float, float> TitleTables::GetChallengeLimits(RW_ChallengeType type, const std::string& airplaneID) const {
    auto limits = GetChallengeLimitData(type);
    return limits ? limits->GetAirplaneChallengeLimit(airplaneID) : std::pair(0.f, 0.f);
}
int TitleTables::GetFlightPassXpForFlight(RW_FlightActivityType type, int seconds) const {
    // The first row that fits decides, so longer durations must stand before shorter ones of the
    // same type. With 600 before 300, a flight of 450 seconds gets the second row; the other way
    // round, one of 700 would get the row of 300.
    for (auto& row : FlightPassFlightXp) if (row->ActivityType == type && float(seconds) >= row->FlightDuration) return row->Xp;
    return 0;
}
int TitleTables::GetFlightPassXpForFreeFlightActivity(RW_FlightActivityType type, int level) const {
    auto row = Find(FlightPassFlightXp, &FlightPassFlightXpData::ActivityType, type);
    auto info = GetLevelDataInfo(level);
    // Fractions round up, so 27.5 gives 28. The level is clamped to the table, and the answer is 0
    // if the type has no row or there are no levels.
    return row && info ? ToInt(std::ceil(row->FreeFlightXp * info->FlightXpFactor)) : 0;
}

// ---- For the player who has logged in ---------------------------------------------------------------------------------------------------
bool TitleTables::IsAirplaneBought(const std::string& id) const {
    auto zero = GetLicenseZeroOfAirplane(id);
    // Buying an airplane shows as its zero licence being completed; an unknown id counts as not
    // bought.
    return zero && zero->GetLicenseStatus() == LicenseStatus::COMPLETED;
}
bool TitleTables::HasAnyLicenceInProgress(int rank) const {
    if (rank < 1 || rank > int(airplanesByRank.size())) return false;
    return std::ranges::any_of(licenseData, [&](auto& license) {
        // Compares pointers, which works because Link takes both sides from the same airplane
        // table. A licence without an airplane can't match, as the lists hold no null.
        return std::ranges::find(airplanesByRank[size_t(rank) - 1], license->Airplane) != airplanesByRank[size_t(rank) - 1].end() &&
            license->GetLicenseStatus() == LicenseStatus::IN_PROGRESS;
    });
}

}  // namespace game
