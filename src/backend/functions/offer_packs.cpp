#include "backend/host/function.h"
#include "backend/requests/offer_packs.h"

// Offers: which of them a player is shown, and how often he has seen them. None can be bought yet.
namespace game {

static auto& Seen(HostPlayer& player) { return player.Record<OrderedMap<std::string, int>>("OffersSeen", DocumentBase::Own); }

// All whose time runs, with what is left of them for this player.
static std::vector<OfferPackData> Running(HostPlayer& player) {
    std::vector<OfferPackData> packs;
    for (auto pack : player.titles.Table<std::vector<OfferPackData>>("OfferPacks")) {
        if (pack.EndTimestamp <= player.now) continue;
        pack.DisplayLimitLeft = std::max(0, pack.DisplayLimit - (*Seen(player))[pack.OfferId]);
        packs.push_back(std::move(pack));
    }
    return packs;
}
static std::vector<OfferPackData> At(HostPlayer& player, int placement) {
    auto packs = Running(player);
    std::erase_if(packs,
        [=](auto& pack) { return pack.DisplayLimitLeft < 1 || std::ranges::find(pack.Placements, placement) == pack.Placements.end(); });
    return packs;
}
static std::vector<std::string> IdsOf(const std::vector<OfferPackData>& packs) {
    std::vector<std::string> ids;
    for (auto& pack : packs) ids.push_back(pack.OfferId);
    return ids;
}
static bool Contains(const std::vector<std::string>& ids, const std::string& id) { return std::ranges::find(ids, id) != ids.end(); }

SERVE("OfferPacks.GetDataForPlacement")(HostPlayer& player, const OfferPacksForPlacementRequest& in) {
    OfferPacksForPlacementData answer{.offers = At(player, in.PlacementType)};
    answer.offerIds = IdsOf(answer.offers);
    std::erase_if(answer.offers, [&](auto& pack) { return Contains(in.KnownOfferIds, pack.OfferId); });
    return answer;
};
SERVE("OfferPacksGetIdsForPlacement")(HostPlayer& player, const OfferPacksRequest& in) { return IdsOf(At(player, in.PlacementType)); };
SERVE("OfferPacksGetData")(HostPlayer& player, const OfferPacksRequest& in) {
    auto packs = Running(player);
    std::erase_if(packs, [&](auto& pack) { return !Contains(in.OfferIds, pack.OfferId); });
    return packs;
};
SERVE("OfferPacksMarkAsSeen")(HostPlayer& player, const OfferPacksRequest& in) {
    for (auto& pack : Running(player)) if (Contains(in.OfferIds, pack.OfferId)) ++(*Seen(player))[pack.OfferId];
    return Success();
};

// Every answer tells which there are.
ENGINE_AT_START((HostHooks::answers.Add(nullptr, [](HostPlayer& player, CommonPlayerData& state) {
    state.OfferPacks.emplace();
    for (auto& pack : Running(player))
        state.OfferPacks->push_back({pack.OfferId, pack.DisplayLimitLeft, pack.EndTimestamp, pack.Placements});
}), true))

}  // namespace game
