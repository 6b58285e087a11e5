#include "services/user_acquisition.h"

#include "foundation/logger.h"
#include "services/analytics_service.h"
#include "services/app_analytics.h"
#include "services/consent_form.h"
#include "services/service_settings.h"
#include "services/social_network.h"
#include "services/tracker.h"

namespace game {

LOG_SETTINGS(UserAcquisitionService, "User Acquisition", "#ffc640")

namespace {
struct Run {                                           // of the program
    std::string customer;
    bool hasBegun = false, attribution = false, appAnalytics = false;
    std::vector<AcquisitionEvent> queue;
    Callback<const std::string&> invited;
} run;
ENGINE_AT_START((World::ended.Add(nullptr, [] { run = {}; }), true))

void SayWhoPlays() { if (run.hasBegun) Attribution::Get().SetCustomerId(Consent::IsGiven() ? run.customer : ""); }
ENGINE_AT_START((Consent::changed.Add(nullptr, SayWhoPlays), true))

bool IsReady(const AcquisitionEvent& event) {
    return event.target == AcquisitionEvent::ForAttribution ? run.attribution : run.appAnalytics;
}
void SendNow(const AcquisitionEvent& event) {
    if (event.target == AcquisitionEvent::ForAttribution) Attribution::Get().SendEvent(event.name, event.parameters);
    else AppAnalytics::Get().LogEvent(event.name, event.parameters);
}
void Flush() {
    auto ready = std::stable_partition(run.queue.begin(), run.queue.end(), [](auto& event) { return !IsReady(event); });
    const std::vector<AcquisitionEvent> events(ready, run.queue.end());
    run.queue.erase(ready, run.queue.end());
    for (size_t i = events.size(); i-- > 0;) SendNow(events[i]);
}

Callback<const std::string&> PassOn(Event<const OrderedMap<std::string, Json>&>& event) {
    return {nullptr, [&event](const std::string& data) {
        OrderedMap<std::string, Json> entries;
        try {
            entries = ParseJson<OrderedMap<std::string, Json>>(data);
        } catch (const std::exception& error) {        // it comes from outside
            return LogWarning<UserAcquisitionService>(std::string("nobody understands the data of a link: ") + error.what());
        }
        event(entries);
    }};
}

// ---- The three services -------------------------------------------------------------------------------------------------

void StartAppAnalytics() {
    AppAnalytics::Get().CheckDependencies([](const std::string& status) {
        World::Post([status] {                         // it answers on a thread of its own
            if (status != "available")
                return LogError<UserAcquisitionService>("Could not resolve all dependencies of the app analytics: " + status);
            run.appAnalytics = true;
            Flush();
        });
    });
}
void StartSocialNetwork() {
    auto& network = SocialNetwork::Get();
    const Callback<> started{nullptr, [] {
        if (SocialNetwork::Get().IsInitialized()) SocialNetwork::Get().Activate();
        else LogError<UserAcquisitionService>("The social network's service doesn't start");
    }};
    if (network.IsInitialized()) return started();
    network.CollectAdvertiserId(Consent::IsGiven() && Tracker::Get().GetStatus() == Tracker::Status::Authorized);
    network.Initialize(started);
}
void StartAttribution() {
    auto& service = Attribution::Get();
    service.conversionData.Add(PassOn(UserAcquisitionService::ConversionData));
    service.appOpenAttribution.Add(PassOn(UserAcquisitionService::AppOpenAttribution));
    service.conversionDataFailed.Add(
        nullptr, [](const std::string& why) { LogWarning<UserAcquisitionService>("No conversion data: " + why); });
    service.appOpenAttributionFailed.Add(
        nullptr, [](const std::string& why) { LogWarning<UserAcquisitionService>("No data about the link: " + why); });
    service.inviteLinkGenerated.Add(nullptr, [](const std::string& link) { run.invited(link); });
    service.inviteLinkFailed.Add(nullptr, [](const std::string& why) {
        LogWarning<UserAcquisitionService>("No invitation: " + why);
        run.invited("");
    });
    auto& settings = ServiceSettings::Get();
    service.Initialize(settings.attributionKey);
    SayWhoPlays();
    if (!settings.inviteLinkTemplate.empty()) service.SetLinkTemplate(settings.inviteLinkTemplate);
    const auto start = [](Tracker::Status status) {
        AnalyticsService::Send(TrackingStatusEvent{.status = int(status)});
        Attribution::Get().Start();
        run.attribution = true;
        Flush();
    };
    auto& tracker = Tracker::Get();
    if (tracker.IsAuthorizationRequired()) tracker.AuthorizationReceived.Once(nullptr, start);
    else start(tracker.GetStatus());
}
}  // namespace

bool UserAcquisitionService::HasAppAnalyticsStarted() { return run.appAnalytics; }

void UserAcquisitionService::Initialize(const std::string& customerId) {
    run.customer = customerId;
    if (std::exchange(run.hasBegun, true)) return SayWhoPlays();
    if (ServiceSettings::Get().startAppAnalytics) StartAppAnalytics();
    if (ServiceSettings::Get().startSocialNetwork) StartSocialNetwork();
    StartAttribution();
}
void UserAcquisitionService::GenerateLink(Callback<const std::string&> done, const Attribution::Parameters& parameters) {
    if (ServiceSettings::Get().inviteLinkTemplate.empty()) {
        LogWarning<UserAcquisitionService>("There is no template for invitations");
        return done("");
    }
    AnalyticsService::Send(InvitationLinkEvent());
    run.invited = std::move(done);
    Attribution::Get().GenerateInviteLink(parameters);
}

// ---- Events -------------------------------------------------------------------------------------------------------------

std::string AcquisitionEvent::Fault() const {
    struct Limits { size_t shortest, longest, parameters, key, value; };
    constexpr size_t any = SIZE_MAX;
    const Limits limits = target == ForAttribution ? Limits{2, 40, any, any, 1000} : Limits{0, 40, 25, 40, 100};
    auto isWord = [](char c) { return std::isalnum(uint8_t(c)) || c == '_'; };
    if (name.size() > limits.longest) return name + " name exceeds length limit: " + std::to_string(limits.longest);
    if (name.size() < limits.shortest) return name + " name is below minimum length limit: " + std::to_string(limits.shortest);
    if (target == ForAttribution && (!std::isalpha(uint8_t(name[0])) || !std::ranges::all_of(name, isWord)))
        return name + " name can only contain digits, characters and underscore.";
    if (parameters.size() > limits.parameters) return name + " parameters count exceeds limit: " + std::to_string(limits.parameters);
    for (auto& [key, value] : parameters) {
        if (key.size() > limits.key) return name + " parameter name " + key + " exceeds length limit: " + std::to_string(limits.key);
        if (value.size() > limits.value)
            return name + " parameter value " + value + " exceeds length limit: " + std::to_string(limits.value);
    }
    return "";
}

void UserAcquisitionEvents::TrySendEvent(AcquisitionEvent event) {
    if (const std::string fault = event.Fault(); !fault.empty()) return LogError<UserAcquisitionService>(fault);
    if (IsReady(event)) return SendNow(event);
    LogInfo<UserAcquisitionService>(event.name + " has been cached and will be sent later");
    run.queue.push_back(std::move(event));
}
void UserAcquisitionEvents::Report(const std::string& name, const Attribution::Parameters& parameters) {
    for (auto target : {AcquisitionEvent::ForAttribution, AcquisitionEvent::ForAppAnalytics}) TrySendEvent({target, name, parameters});
}
void UserAcquisitionEvents::ReportRegistration(const std::string& registrationMethod) {
    TrySendEvent({AcquisitionEvent::ForAttribution, "af_complete_registration", {{"af_registration_method", registrationMethod}}});
}
void UserAcquisitionEvents::ReportLogin() { TrySendEvent({AcquisitionEvent::ForAttribution, "af_login", {}}); }
void UserAcquisitionEvents::ReportOnce(const std::string& name, const Attribution::Parameters& parameters) {
    if (Preferences::Has(name)) return;
    Preferences::SetInt(name, 1);
    Report(name, parameters);
}
void UserAcquisitionEvents::ReportRetention(int64_t created, int64_t now) {
    constexpr int64_t day = 86'400;                    // seconds
    if ((now - created) / day == 1) ReportOnce("brelm_oneDayRetention");
    if ((now - created) / day == 7) ReportOnce("brelm_sevenDaysRetention");
}
void UserAcquisitionEvents::ReportFirstHcSpent(int amount) { ReportOnce("brelm_first_HC_spent", {{"amount", std::to_string(amount)}}); }
void UserAcquisitionEvents::ReportAdRevenue(const Attribution::AdRevenue& revenue, const Attribution::Parameters& parameters) {
    if (run.attribution) Attribution::Get().SendAdRevenue(revenue, parameters);
    else LogWarning<UserAcquisitionService>("Ad revenue can only be sent once the attribution service has started");
}

}  // namespace game
