#include "services/analytics.h"
#include "services/event_log.h"

namespace game {

namespace {
class LoggedAnalytics : public Analytics {
    void Initialize() override { EventLog::Write("analytics", "initialize"); }
    void DesignEvent(const std::string& id) override { Write("design", {{"id", Json(id)}}); }
    void ResourceEvent(Flow flow, std::optional<std::string> currency, float amount, std::optional<std::string> itemType,
                       const std::string& itemId) override {
        Write(flow == Flow::Sink ? "sink" : "source",
              {{"currency", Json(currency)}, {"amount", Json(amount)}, {"itemType", Json(itemType)}, {"itemId", Json(itemId)}});
    }
    void SetDimension(int number, std::optional<std::string> value) override {
        std::string name = "dimension" + std::to_string(number);
        if (value) m_dimensions[name] = Json(*value); else m_dimensions.erase(name);
    }
    void Write(const char* event, EventLog::Details details) {
        for (auto& [name, value] : m_dimensions) details[name] = value;
        EventLog::Write("analytics", event, std::move(details));
    }
    EventLog::Details m_dimensions;
};
}  // namespace

std::unique_ptr<Analytics> Analytics::Make() { return std::make_unique<LoggedAnalytics>(); }

}  // namespace game
