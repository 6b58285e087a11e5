#include "services/attribution.h"
#include "services/event_log.h"

namespace game {

namespace {
class LoggedAttribution : public Attribution {
    void Initialize(const std::string&) override {}
    void SetCustomerId(const std::string& id) override { m_customer = id; }
    void SetLinkTemplate(const std::string&) override {}
    void Start() override {
        static constexpr auto Known = "attribution.known";
        bool first = !Preferences::Has(Known);
        Preferences::SetInt(Known, 1);
        World::Post([first] { Get().conversionData(first ? R"({"is_first_launch": true})" : R"({"is_first_launch": false})"); });
    }
    void SendEvent(const std::string& name, const Parameters& parameters) override { Write(name, EventLog::Of(parameters)); }
    void SendAdRevenue(const AdRevenue& ad, const Parameters& parameters) override {
        auto details = EventLog::Of(parameters);
        details["network"] = Json(ad.monetizationNetwork);
        details["mediation"] = Json(ad.mediationNetwork);
        details["currency"] = Json(ad.currency);
        details["revenue"] = Json(ad.revenue);
        Write("ad_revenue", std::move(details));
    }
    void GenerateInviteLink(const Parameters&) override {
        World::Post([] { Get().inviteLinkFailed("invitations need the online service"); });
    }

    void Write(const std::string& name, EventLog::Details details) {
        details["customer"] = Json(m_customer);
        EventLog::Write("attribution", name, std::move(details));
    }
    std::string m_customer;
};
}  // namespace

std::unique_ptr<Attribution> Attribution::Make() { return std::make_unique<LoggedAttribution>(); }

}  // namespace game
