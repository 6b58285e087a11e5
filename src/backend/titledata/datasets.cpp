/*
 * Loads the title data tables of a login and answers lookups in them. Init does a full read once
 * and then ignores further ones until InitSegmentedDatasets clears the flag, while patches pass at
 * any time. A table missing from a full read is logged and clears the flag again, so IsInitialized
 * tells whether the read was complete. Listeners of TablesRead get the same raw data afterwards.
 */
#include "backend/titledata/datasets.h"

#include "backend/client/server_playfab.h"
#include "backend/world_lookup.h"
#include "foundation/feature_manager.h"

namespace game {

const std::vector<std::string>& Datasets::Keys() {
    static const std::vector<std::string> keys{
        "Achievements", "ActivityMultiplier", "Aerei", "ArcadeMalus", "AssetBundles", "Challenge", "ChallengeConfig", "ChallengeInfo",
        "ChallengeLimit", "ChallengeReward", "Config", "ContractDetails", "ContractHub", "ContractSlots", "EmergencyDistribution",
        "FlightsMultiplier", "Hub", "Licenze", "Livello", "Rank", "SegmentConfig", "Skills", "Slots", "Workers", "Surveys", "LastVersion",
        "Features", "FlightPassFlightXp", "CurrencyExchangeRates", "CurrencyPilotPointsPacks", "AssetBundleConfig", "Consumables",
        "AirplaneUpgrades", "PlayerProgression", "ShopConfig", "PremiumAccount", "VaultConfig", "ClubSettings"};
    return keys;
}
Ref<Datasets> Datasets::current() { return ServerPlayFab::current() ? ServerPlayFab::current()->datasets() : nullptr; }

void Datasets::TitleDataError(const std::string& tableName) {
    const bool tutorial = IServer::current && IServer::current->isTutorial;
    LogError(
        std::string("TitleData for ") + (tutorial ? "Tutorial" : "Game") + ": problem with " + tableName + " (not found or parsing error)");
    m_isInitialized = false;
}
void Datasets::Init(const TitleData& rawData, bool isPatch) {
    if (m_isInitialized && !isPatch) return;          // InitSegmentedDatasets comes first
    // Set before the missing tables are reported, because TitleDataError takes it back; set after
    // them, an incomplete read would pass for a complete one.
    m_isInitialized = true;
    const auto missing = Read(rawData);
    if (!isPatch) for (auto& table : missing) TitleDataError(table);
    if (!isPatch && !rawData.contains("Surveys")) LogWarning("SurveyData getObjectFromTitleData : JSON Not Found for Key Surveys");
    // A patch without this table leaves the feature settings as they are.
    if (rawData.contains("Features")) FeatureManager::UpdateFeatureConfig(FeaturesData);
    // Relies on the order of the rows: the last hub must be the airport where the client ends the
    // career. A mismatch is only logged.
    if (!hubData.empty() && hubData.back()->Hub != WorldLookup::EndOfGameAirport)
        LogError("inconsistency between last titleData hub and client end of game hub");
    // Comes last, so listeners find the tables here already filled. It is raised even when some
    // were missing.
    TablesRead(rawData, isPatch);
}
void Datasets::ApplyPatches(const std::string& dataJSON) {
    Guard("Datasets.ApplyPatches", [&] { Init(ParseJson<TitleData>(dataJSON), true); });
}

// The index starts at -1, and one outside the table also gives null, so callers must check the
// result.
std::shared_ptr<SegmentConfigData> Datasets::GetCurrentSegmentConfig() const {
    return CURRENT_SEGMENT_IDX >= 0 && CURRENT_SEGMENT_IDX < int(segmentConfigData.size()) ? segmentConfigData[size_t(CURRENT_SEGMENT_IDX)]
                                                                                           : nullptr;
}
// The full code is tried on all airplanes before its first two characters, so an exact match
// further down wins over a family match higher up. "32N" is looked for first, then "32".
std::shared_ptr<RW_Aircraft> Datasets::GetAircraftDataFromIataCode(const std::string& code) const {
    for (const std::string& wanted : {code, code.substr(0, 2)})          // "32N" is one of the "32"
        for (auto& airplane : airplanesData)
            if (std::ranges::find(airplane->AirplaneFamilyIds, wanted) != airplane->AirplaneFamilyIds.end()) return airplane->AircraftData;
    LogError("Aircraft iata code not found " + code);
    return nullptr;
}

}  // namespace game
