#include "backend/client/gift_codes.h"
#include "backend/host/local_backend.h"

namespace game {

// It knows players by their session tickets.
WebRequest::Answer LocalBackend::ClaimGift(const WebRequest& request) {
    auto header = [&](const char* name) {
        auto found = request.headers.find(name);
        return found == request.headers.end() ? "" : found->second;
    };
    if (m_player.empty() || header("x-authorization") != m_ticket) return {401, "\"who is this?\""};
    GiftCodeRequest sent;
    if (!FromJson(request.body, sent)) return {400, "\"there is no code\""};

    std::vector<GiftCodeServiceResponse> changes;
    Store::Transaction transaction(m_store);
    HostPlayer player(m_store, titles, m_player, Now());
    if (auto* gift = FindIn(titles.giftCodes, &Titles::GiftCode::code, sent.code)) {
        const std::string key = header("idempotency-key");
        auto [claimed, isNew] = player.GiftCodes->try_emplace(gift->code, key);
        const auto currency = std::ranges::find(CurrencyCodes, gift->currency) - CurrencyCodes;
        if (isNew) player.Give(CurrencyType(currency), gift->amount);
        // The same claim once more: its answer was lost.
        if (claimed->second == key) changes.push_back({player.Has(CurrencyType(currency)), gift->amount, m_player, gift->currency});
    }
    player.Save();
    transaction.Commit();
    return {200, ToJson(changes)};
}

static std::optional<Task<WebRequest::Answer>> Answer(const WebRequest& request) {
    if (request.url != GiftCodeManager::URL()) return {};
    auto* backend = dynamic_cast<LocalBackend*>(&Backend::Get());
    if (!backend) return {};                          // a host on the net has its own
    return [](LocalBackend* backend, WebRequest request) -> Task<WebRequest::Answer> { co_return backend->ClaimGift(request); }(
                                                             backend, request);
}
ENGINE_AT_START(WebRequest::Serve(Answer))

}  // namespace game
