#pragma once
#include "backend/client/game_initializer.h"
#include "backend/requests/economy.h"
#include "foundation/singleton.h"

namespace game {

struct HardCurrencyPackViewData { std::string icon; Color color; FIELDS(icon, color) };          // a sprite; behind it

// The packs that hard currency comes in, as the server lists them, and how each looks by its size.
class HardCurrencyShopManager : public Singleton<HardCurrencyShopManager>, public IInitialDataRequester {
public:
    const OrderedMap<std::string, int>& PacksCollection() const { return m_packs; }  // hard currency by product
    void GetHardCurrencyPacks(Callback<const OrderedMap<std::string, int>&> success, Callback<> failure);
    int GetRewardTier(const std::string& productId) const;               // 0 is the smallest; -1: there is no such pack
    HardCurrencyPackViewData GetPackViewData(const std::string& productId) const;
    std::string PictureOf(int amount) const;          // a sum looks like the largest pack that it would fill

    bool TryProcessResponse(const std::string& response) override;

private:
    void UpdatePacksCollection(const std::vector<HardCurrencyPackData>& packs);
    OrderedMap<std::string, int> m_packs;
    std::vector<std::string> m_packsOrderedByValue;
};

}  // namespace game
