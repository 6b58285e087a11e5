#include "services/analytics_service.h"

#include "foundation/core_service.h"
#include "foundation/logger.h"
#include "foundation/reporting.h"
#include "services/consent_form.h"
#include "services/event_log.h"
#include "services/service_settings.h"

namespace game {

LOG_SETTINGS(AnalyticsService, "Analytics", "#f7ff87")

static std::vector<std::function<void()>> waiting;     // for the login
static bool isInitialized = false;
ENGINE_AT_START((World::ended.Add(nullptr, [] {
    waiting.clear();
    isInitialized = false;
    CoreService::Config.reset();
}), true))

ENGINE_AT_START((Reporting::Sent.Add(nullptr, [](const std::string& name, const Reporting::Parameters& parameters) {
    EngineStatsEvent event;
    event.event_name = name;
    event.parameters = ToJson(parameters);
    AnalyticsService::Send(event);
}), true))

static std::string playerId;
static void TellCoreWhoPlays() {
    CoreService::Config = CoreConfig{
        ServiceSettings::Get().game, Consent::IsGiven() ? std::atoll(playerId.c_str()) : 0, !App::Development()};
}
ENGINE_AT_START((Consent::changed.Add(nullptr, TellCoreWhoPlays), true))

void AnalyticsService::Initialize(const std::string& id) {
    playerId = id;
    TellCoreWhoPlays();
    isInitialized = true;
    for (auto& send : std::exchange(waiting, {})) send();
}

void AnalyticsService::Queue(Pending event) {
    if (isInitialized) { Post(std::move(event)); return; }
    LogInfo<AnalyticsService>("Event [" + event.table + "] waiting for Analytics service to initialize...");
    waiting.push_back([event] { Post(event); });
}
Task<> AnalyticsService::Post(Pending event) {
    std::string body;
    if (const std::string fault = event.write(body); !fault.empty()) {
        LogError<AnalyticsService>("Data for \"" + event.table + "\" event failed to validate! This event will be dropped: " + fault);
        co_return;
    }
    if (ForceOffline) {
        LogWarning<AnalyticsService>("\"ForceOffline\" is true, not sending event " + body);
        co_return;
    }
    LogInfo<AnalyticsService>("Sending event " + body);
    auto& settings = ServiceSettings::Get();
    WebRequest request = WebRequest::Post(CoreService::Endpoint(settings.reports, settings.reportsDebug), body);
    co_await request.Send();
    if (request.Result() == WebResult::Success) LogInfo<AnalyticsService>("Event [" + event.table + "] successfully sent");
    else
        LogWarning<AnalyticsService>("Event [" + event.table + "] failed: \"" + request.Error() + "\" " + request.Text());
}

// Where no service is on the net, its rows go to the player's folder.
static std::optional<Task<WebRequest::Answer>> Answer(const WebRequest& request) {
    if (!request.url.starts_with("https://reports.localhost/")) return {};
    EventLog::Write("publisher", "row", {{"request", Json::Of(request.body)}});
    return []() -> Task<WebRequest::Answer> { co_return WebRequest::Answer(); }();
}
ENGINE_AT_START(WebRequest::Serve(Answer))

// ---- Columns ------------------------------------------------------------------------------------------------------------

void GrowthToolsContract::PreSend() {
    game_id = CoreService::Config->AppId;
    player_id = CoreService::Config->PlayerId;
}
std::string GrowthToolsContract::Fault() const {
    if (game_id.find_first_not_of(" \t\n") == game_id.npos) return "Game ID can't be null or empty";
    return player_id < 0 ? "Player ID can't be negative" : "";
}

std::string EngineStatsEvent::App() { return ServiceSettings::Get().engineStatistics; }
void EngineStatsEvent::PreSend() {
    app = CoreService::Config->AppId;
    player_id = std::to_string(CoreService::Config->PlayerId);
    app_version = engine::App::Version();
    device_model = engine::App::DeviceModel();
}
std::string EngineStatsEvent::Fault() const {
    auto isBlank = [](const std::string& text) { return text.find_first_not_of(" \t\n") == text.npos; };
    return isBlank(app) ? "App can't be null or empty" : isBlank(event_name) ? "Event name can't be null or empty" : "";
}

}  // namespace game
