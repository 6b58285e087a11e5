#include "backend/client/gift_codes.h"

#include "app/texts/localization_keys.h"
#include "backend/client/server_playfab.h"
#include "foundation/feature_manager.h"
#include "foundation/jobs/routine_manager.h"
#include "foundation/playfab_server_config.h"

#include <random>

namespace game {

static std::string NewKey() {                         // "5b0c9f5e-8a3d-4c1e-9f00-d1b2c3a4e5f6"
    std::random_device random;
    std::string key = "xxxxxxxx-xxxx-4xxx-axxx-xxxxxxxxxxxx";
    for (char& c : key) if (c == 'x') c = "0123456789abcdef"[random() & 15];
    return key;
}

static Routine Exchange(WebRequest request, ConnectionManager::Text success, ConnectionManager::Text failure) {
    for (int tries = 1;; ++tries) {
        LogInfo("Sending POST Request. url: " + request.url);            // neither the ticket nor the code
        co_await request.Send();
        if (request.Result() == WebResult::Success) {
            LogInfo("Web Request successful. Response: " + request.Text());
            success(request.Text());
            co_return;
        }
        LogWarning("Web Request Failed, Error: " + request.Error() + ", Retrying... " + std::to_string(tries - 1));
        co_await RealSeconds(1);
        if (tries < ConnectionManager::RETRY_COUNT) continue;
        failure(request.Error());
        co_return;
    }
}
void ConnectionManager::SendRequest(
    const std::string& url, const Headers& headers, const std::string& content, Text success, Text failure) {
    auto request = WebRequest::Post(url, content);
    request.headers.insert(headers.begin(), headers.end());
    request.headers["idempotency-key"] = NewKey();    // the same for each try: one whose answer was lost is not done twice
    RoutineManager::StartRoutine(Exchange(request, std::move(success), std::move(failure)));
}

std::string GiftCodeManager::URL() { return PlayFabServerConfig::GetGiftCodeHost() + "/api/client/giftcodes/claim"; }

void GiftCodeManager::OnGiftCode(const std::string& code) {
    CodeFromDeeplink = code;
    IsGiftCodeClaimedFromDeeplink = true;
    OnDeeplinkGiftCodeProvided();
}

void GiftCodeManager::ClaimGiftCode(const std::string& code, ConnectionManager::Text success, ConnectionManager::Text failure) {
    auto server = ServerPlayFab::current();
    if (!server || !FeatureManager::IsGiftCodesEnabled || code.empty()) return failure(std::string(LocalizationKeys::GiftCode::BadCode));
    ConnectionManager::SendRequest(
        URL(), {{"x-authorization", server->GetSessionTicket()}}, ToJson(GiftCodeRequest{code}), success, failure);
}

}  // namespace game
