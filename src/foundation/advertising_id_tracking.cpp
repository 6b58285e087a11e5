#include "foundation/advertising_id_tracking.h"

namespace game {

COMPONENT(AdvertisingIdTracking)

static const std::string trackingPrefix = "[AdvertisingIdTracking] ";

void AdvertisingIdTracking::init(std::string id, std::string url) {
    m_appId = std::move(id);
    m_trackingUrl = std::move(url);
    m_initialized = true;
}
Task<> AdvertisingIdTracking::Track(std::string userId) {
    if (!m_initialized) {
        LogError(trackingPrefix + "called trackUserId before initialization");
        co_return;
    }
    AdvertisingId answer{.error = "this device has no advertising id"};
    if (AskDevice) answer = co_await AskDevice();
    if (!answer.error.empty() || !answer.trackingEnabled) {
        LogWarning(trackingPrefix + (answer.error.empty() ? "tracking disabled by user" : answer.error));
        co_return;
    }
    if (answer.id.empty()) LogWarning(trackingPrefix + "advertiser id is null");

    WebRequest request("POST", m_trackingUrl + "?app=" + UrlEncode(m_appId) + "&playerPortalId=" + UrlEncode(userId)
                                   + "&advertisingId=" + UrlEncode(answer.id));
    request.form = {{.name = "ensurePost"}};
    co_await request.Send();
    LogInfo(trackingPrefix + (request.Result() == WebResult::Success ? "OK!" : "Error: " + request.Error()));
}

}  // namespace game
