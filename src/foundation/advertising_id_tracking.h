#pragma once
#include "engine/engine.h"

namespace game {

// Tells a tracking service which advertising id belongs to a player. The id itself never gets into the log.
class AdvertisingIdTracking : public Component {
public:
    void init(std::string appId, std::string trackingUrl);
    void trackUserId(std::string userId) { Track(std::move(userId)); }

    // What the device answers. No error: the id, which may be empty.
    struct AdvertisingId { std::string id, error; bool trackingEnabled = true; };
    static inline std::function<Task<AdvertisingId>()> AskDevice;        // none on devices without such ids

private:
    Task<> Track(std::string userId);
    std::string m_appId, m_trackingUrl;
    bool m_initialized = false;
};

}  // namespace game
