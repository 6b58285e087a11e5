#pragma once
#include "backend/titledata/title_tables.h"

namespace game {

// The title data of this login: read when the player has logged in, and once more when he belongs to a group with tables of its own.
//     auto hub = Datasets::current()->GetHubData(2);
class Datasets : public Object, public TitleTables {
public:
    static const std::vector<std::string>& Keys();    // what the login asks for
    static Ref<Datasets> current();                   // none before the login

    void Init(const TitleData& rawData, bool isPatch);                   // a patch brings only some tables
    void ApplyPatches(const std::string& dataJSON);
    void InitSegmentedDatasets() { m_isInitialized = false; }            // the next Init reads everything again
    bool IsInitialized() const { return m_isInitialized; }               // every table is there

    // Features whose tables we don't keep read them here: shop, vault, upgrades, hangar road. The flag: a patch.
    static inline Event<const TitleData&, bool> TablesRead;

    int CURRENT_SEGMENT_IDX = -1;
    std::shared_ptr<SegmentConfigData> GetCurrentSegmentConfig() const;  // none before the player's group is known
    std::shared_ptr<RW_Aircraft> GetAircraftDataFromIataCode(const std::string& iataCode) const;         // "32N" finds the A320

private:
    void TitleDataError(const std::string& tableName);
    bool m_isInitialized = false;
};

}  // namespace game
