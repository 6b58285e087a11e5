#include "features/economy/hard_currency_shop_manager.h"

#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"

namespace game {

ENGINE_AT_START(InitialData::Join("GetHardCurrencyPacks", [] { return &HardCurrencyShopManager::Instance(); }))

bool HardCurrencyShopManager::TryProcessResponse(const std::string& response) {
    UpdatePacksCollection(ParseJson<std::vector<HardCurrencyPackData>>(response));
    return true;
}
void HardCurrencyShopManager::GetHardCurrencyPacks(Callback<const OrderedMap<std::string, int>&> success, Callback<> failure) {
    using Packs = std::vector<HardCurrencyPackData>;
    auto server = ServerPlayFab::current();
    if (!server) return failure();
    ServerRequest<Packs>(*server).Request("GetHardCurrencyPacks", {}, {this, [=, this](const Packs& packs) {
        UpdatePacksCollection(packs);
        success(m_packs);
    }}, {nullptr, [=](const BackendError&) { failure(); }});
}

void HardCurrencyShopManager::UpdatePacksCollection(const std::vector<HardCurrencyPackData>& packs) {
    m_packs.clear();
    m_packsOrderedByValue.clear();
    for (auto& pack : packs) {
        if (!m_packs.contains(pack.productId)) m_packsOrderedByValue.push_back(pack.productId);
        else LogWarning("Product with the same id is already declared in collection. Please check GetHardCurrencyPacks for duplicates");
        m_packs[pack.productId] = pack.value;
    }
    std::ranges::stable_sort(m_packsOrderedByValue, {}, [this](auto& id) { return m_packs[id]; });
}

int HardCurrencyShopManager::GetRewardTier(const std::string& productId) const {
    auto place = std::ranges::find(m_packsOrderedByValue, productId);
    return place == m_packsOrderedByValue.end() ? -1 : int(place - m_packsOrderedByValue.begin());
}
HardCurrencyPackViewData HardCurrencyShopManager::GetPackViewData(const std::string& productId) const {
    static const auto views = [] {
        std::vector<HardCurrencyPackViewData> rows;
        Resources::Read("HardCurrencyPacks", rows);
        return rows;
    }();
    return views.empty() ? HardCurrencyPackViewData() : views[size_t(std::clamp(GetRewardTier(productId), 0, int(views.size()) - 1))];
}
std::string HardCurrencyShopManager::PictureOf(int amount) const {
    std::string filled;
    for (auto& id : m_packsOrderedByValue) if (m_packs.find(id)->second <= amount) filled = id;
    return GetPackViewData(filled).icon;
}

}  // namespace game
