#pragma once
#include "engine/engine.h"

#include <functional>

namespace game {

// Rows for the tables of the publisher's own analytics, one request each. An event's columns say who plays just before they are sent;
// without the player's consent that is nobody.
//     AnalyticsService::Send(TrackingStatusEvent{.status = 1});
struct GrowthToolsContract {
    static std::string App() { return "growth_tools"; }
    std::string game_id;
    int64_t player_id = 0, ts = int64_t(DateTime::UtcNow().Unix());
    FIELDS(game_id, player_id, ts)
    void PreSend();
    std::string Fault() const;                        // why it can't be sent; empty: it can
};
struct TrackingStatusEvent : GrowthToolsContract {    // whether advertisers may follow him: Tracker::Status
    static constexpr const char* Table = "tracking_status_event";
    int status = 0;
    FIELDS(BASE(GrowthToolsContract), status)
    std::string Fault() const { return status < 0 ? "Status can't be negative" : GrowthToolsContract::Fault(); }
};
struct InvitationLinkEvent : GrowthToolsContract {    // he wants to invite somebody
    static constexpr const char* Table = "virality_invitation_link_generated_event";
    FIELDS(BASE(GrowthToolsContract))
};
struct EngineStatsEvent {                             // what Reporting tells
    static std::string App();
    static constexpr const char* Table = "event";
    std::string app, player_id, app_version, device_model, event_name, parameters;           // the last: JSON
    int64_t ts = int64_t(DateTime::UtcNow().Unix());
    FIELDS(app, player_id, app_version, device_model, event_name, parameters, ts)
    void PreSend();
    std::string Fault() const;
};

class AnalyticsService {
public:
    // Waits for the login. An event that makes no sense is dropped, and so is one that gets lost on its way.
    template<class Columns> static void Send(Columns columns) {
        Queue({Columns::Table, [columns](std::string& body) mutable {
            columns.PreSend();
            body = ToJson(Request<Columns>{.params = {Columns::App(), Columns::Table, columns}});
            return columns.Fault();
        }});
    }
    static void Initialize(const std::string& playerId);                 // with each login
    static inline bool ForceOffline = false;          // drops what would be sent

private:
    template<class Columns> struct Request {
        std::string jsonrpc = "2.0", method = "trackPublicEvent";
        struct Params { std::string app, table; Columns columns; FIELDS(app, table, columns) } params;
        FIELDS(jsonrpc, method, params)
    };
    struct Pending { std::string table; std::function<std::string(std::string& body)> write; };      // answers why it can't be sent
    static void Queue(Pending event);
    static Task<> Post(Pending event);
};

}  // namespace game
