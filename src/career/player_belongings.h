#pragma once
#include "model/player_records.h"

namespace game {

// What he keeps: tickets, boxes, purchases, boosters, and what each feature gave him: one part of PlayerData, for those who need no more.
class PlayerBelongings {
public:
    static PlayerBelongings* Current();               // null before the login
    // a key of the server's, and JSON: it came with an answer
    static inline Event<const std::string&, const std::string&> RecordUpdated;

    std::vector<UserConsumableData> Consumables;
    int ConsumableCount(const std::string& code) const;
    std::vector<LootboxStateData> Lootboxes;
    std::vector<ShopPurchaseData> PurchasedItems;
    std::vector<BoosterData> Boosters;                // of live events
    OrderedMap<std::string, TrackedItem> TrackedItems;

    // What a feature alone knows to read, by the server's key.
    template<class T> T Record(const std::string& key) const {
        auto record = m_records.find(key);
        return record == m_records.end() || record->second.empty() ? T{} : ParseJson<T>(record->second);
    }
    // Keys of the records that change when something is bought or claimed: such calls ask for them.
    static const std::vector<std::string> RefreshablePlayerDataKeys;

protected:
    explicit PlayerBelongings(const OrderedMap<std::string, std::string>& records) : m_records(records) {}
    OrderedMap<std::string, std::string> m_records;   // JSON
};

}  // namespace game
