#pragma once
#include "backend/client/game_initializer.h"
#include "backend/requests/lootboxes.h"
#include "foundation/singleton.h"

namespace game {

// How a kind of box looks: a row of content/Lootboxes.json.
struct LootboxConfig {
    std::string id, key, box, picture;                // its texts begin with the key; "box" with Main, Door, Mask when it opens
    std::string Name() const;
    std::string Subheading() const;
    std::string Description() const;
    static const LootboxConfig& Of(const std::string& icon);             // or of a whole id, "silver_lootbox"; the first for unknown ones
    FIELDS(id, key, box, picture)
};

// The player's boxes: what may be in them, and how they are opened, one after the other.
//     LootboxesManager::Instance().CheckUnopenedLootboxes();            after something that may have brought one
class LootboxesManager : public Singleton<LootboxesManager>, public IInitialDataRequester {
public:
    Event<> OnLastLootboxCollected;                   // all are open, or the server would not open one

    // What may be in it. Null until the server has told.
    const LootboxPreviewData* GetLootboxDetails(const std::string& id) const;
    void FetchLootboxDetails(const std::string& id, Callback<const LootboxPreviewData&> success);        // at once when it is known

    static std::optional<Reward> NextBox();           // that nobody has opened yet
    static bool HasUnopenedLootboxes() { return bool(NextBox()); }
    void CheckUnopenedLootboxes(Callback<> nothingToClaim = {});
    bool IsCollecting() const { return !m_collecting.empty(); }
    void OnCollectionContentClosed();                 // its page tells

    Json Parameters() const override { return Json(AllLootboxesRequest()); }
    bool TryProcessResponse(const std::string& response) override;

private:
    void OpenNext();
    void Opened(const std::string& id, const LootboxRewardsData& rewards);
    void Failed();
    void Explain(const OrderedMap<std::string, Json>& records);         // what he has by now
    std::map<std::string, LootboxPreviewData> m_details;
    std::string m_collecting;                         // the box that is open, or about to be; empty: none
};

}  // namespace game
