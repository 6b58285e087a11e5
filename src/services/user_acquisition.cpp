/*
 * Starts app analytics, the social network and attribution at the first login, and carries events
 * to the first and last of them. All state sits in run: the customer, a started flag for each of
 * those two, and the events that wait. An event is checked against its target's limits, then sent
 * at once or queued until that service sets its flag and calls Flush. What attribution learns
 * about links comes back through callbacks, which parse it and fire the public events, or answer
 * whoever asked for an invitation.
 */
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
    // Holds a single callback: the answer to an invitation goes to whoever asked last.
    Callback<const std::string&> invited;
} run;
// When the world ends, everything goes back to its defaults, so the next Initialize starts the
// services again and no old event is left waiting.
ENGINE_AT_START((World::ended.Add(nullptr, [] { run = {}; }), true))

// Lines of the log call the services by what they do: others may take their places.
void Say(const std::string& line) { LogInfo<UserAcquisitionService>(line); }

// Does nothing before the first Initialize. Without consent an empty ID takes the place of the
// customer's, so withdrawing consent also clears an ID that was set earlier.
void SayWhoPlays() { if (run.hasBegun) Attribution::Get().SetCustomerId(Consent::IsGiven() ? run.customer : ""); }
ENGINE_AT_START((Consent::changed.Add(nullptr, SayWhoPlays), true))

bool IsReady(const AcquisitionEvent& event) {
    // Each target has its own flag, so events for one service can go out while those for the other
    // still wait.
    return event.target == AcquisitionEvent::ForAttribution ? run.attribution : run.appAnalytics;
}
// Doesn't look whether the service runs: TrySendEvent and Flush ask IsReady first.
void SendNow(const AcquisitionEvent& event) {
    if (event.target == AcquisitionEvent::ForAttribution) Attribution::Get().SendEvent(event.name, event.parameters);
    else AppAnalytics::Get().LogEvent(event.name, event.parameters);
    Say(event.ToString() + " sent");
}
void Flush() {
    // Moves the ready events behind the waiting ones and keeps the order within both groups. With
    // attribution just started, a queue of attribution A, analytics B, attribution C becomes B, A,
    // C: then C and A are sent, and B stays.
    auto ready = std::stable_partition(run.queue.begin(), run.queue.end(), [](auto& event) { return !IsReady(event); });
    const std::vector<AcquisitionEvent> events(ready, run.queue.end());
    // The ready events are copied out and erased before the first is sent, so an event queued
    // during a send can't disturb the loop.
    run.queue.erase(ready, run.queue.end());
    // Counts down from the end, as the newest stands last; with no events the loop isn't entered.
    for (size_t i = events.size(); i-- > 0;) SendNow(events[i]);
}

// The callback keeps the pointer and a reference to the event, so both must outlive it; callers
// pass a literal and a static event.
Callback<const std::string&> PassOn(const char* what, Event<const OrderedMap<std::string, Json>&>& event) {
    return {nullptr, [what, &event](const std::string& data) {
        Say(std::string("Received ") + what + " data");
        OrderedMap<std::string, Json> entries;
        try {
            entries = ParseJson<OrderedMap<std::string, Json>>(data);
        } catch (const std::exception& error) {        // it comes from outside
            // Data that can't be parsed ends here with a warning, and the event isn't fired.
            return LogWarning<UserAcquisitionService>(std::string("nobody understands the data of a link: ") + error.what());
        }
        for (auto& [key, value] : entries) LogVerbose<UserAcquisitionService>(Format("KEY: {0} - VALUE: {1}", key, value.Text()));
        event(entries);
    }};
}

// ---- The three services -------------------------------------------------------------------------------------------------

void StartAppAnalytics() {
    LogVerbose<UserAcquisitionService>("Initializing app analytics...");
    AppAnalytics::Get().CheckDependencies([](const std::string& status) {
        // run has no lock, so the answer is posted instead of being handled on that thread. The
        // status is captured as a copy, because the reference may be gone when the posted code
        // runs.
        World::Post([status] {                         // it answers on a thread of its own
            // With any other status the flag stays false, and events for app analytics go on
            // waiting.
            if (status != "available")
                return LogError<UserAcquisitionService>("Could not resolve all dependencies of the app analytics: " + status);
            // Must come before Flush, which asks IsReady and would otherwise leave these events in
            // the queue.
            run.appAnalytics = true;
            Flush();
            Say("Started app analytics");
        });
    });
}
void StartSocialNetwork() {
    LogVerbose<UserAcquisitionService>("Initializing the social network's service...");
    auto& network = SocialNetwork::Get();
    // Shared by both ways below: called directly if the network is already initialized, else
    // handed to Initialize. The check inside catches an initialization that ended without success.
    const Callback<> started{nullptr, [] {
        if (!SocialNetwork::Get().IsInitialized())
            return LogError<UserAcquisitionService>("Failed to Initialize the social network's service");
        SocialNetwork::Get().Activate();
        Say("Started the social network's service");
    }};
    // Needs both the consent and the tracking permission; either one missing turns it off. It is
    // settled before the network is activated.
    network.CollectAdvertiserId(Consent::IsGiven() && Tracker::Get().GetStatus() == Tracker::Status::Authorized);
    if (network.IsInitialized()) started(); else network.Initialize(started);
}
void StartAttribution() {
    LogVerbose<UserAcquisitionService>("Initializing attribution...");
    auto& service = Attribution::Get();
    // The handlers are attached before the service is initialized, so that none of its answers can
    // come too early to be heard.
    service.conversionData.Add(PassOn("conversion", UserAcquisitionService::ConversionData));
    service.appOpenAttribution.Add(PassOn("app open attribution", UserAcquisitionService::AppOpenAttribution));
    service.conversionDataFailed.Add(
        nullptr, [](const std::string& why) { LogWarning<UserAcquisitionService>("Conversion data failed with error: \"" + why + "\""); });
    service.appOpenAttributionFailed.Add(nullptr, [](const std::string& why) {
        LogWarning<UserAcquisitionService>("App open attribution failed with error: \"" + why + "\"");
    });
    service.inviteLinkGenerated.Add(nullptr, [](const std::string& link) {
        Say("Generated an invitation link: " + link);
        run.invited(link);
    });
    service.inviteLinkFailed.Add(nullptr, [](const std::string& why) {
        LogWarning<UserAcquisitionService>("An error occurred when trying to generate an invitation link: " + why);
        // An empty link tells the caller that there is none, just as GenerateLink does without a
        // template.
        run.invited("");
    });
    auto& settings = ServiceSettings::Get();
    service.Initialize(settings.attributionKey);
    // The customer is named before Start, so that the service knows him, or his missing consent,
    // from its first moment.
    SayWhoPlays();
    if (!settings.inviteLinkTemplate.empty()) service.SetLinkTemplate(settings.inviteLinkTemplate);
    // Runs with whatever status was given: attribution starts after a refusal too, and the status
    // is only reported.
    const auto start = [](Tracker::Status status) {
        AnalyticsService::Send(TrackingStatusEvent{.status = int(status)});
        Attribution::Get().Start();
        // Set once the service runs, and before Flush, which sends only what IsReady lets through.
        run.attribution = true;
        Say("Started attribution");
        Flush();
    };
    auto& tracker = Tracker::Get();
    if (!tracker.IsAuthorizationRequired()) return start(tracker.GetStatus());
    Say("Waiting for Tracking Authorization to start attribution");
    // Only listens for the answer; asking the player is left to others. Until it comes,
    // attribution events wait in the queue. Once keeps a second answer from starting the service
    // again.
    tracker.AuthorizationReceived.Once(nullptr, start);
}
}  // namespace

bool UserAcquisitionService::HasAppAnalyticsStarted() { return run.appAnalytics; }

void UserAcquisitionService::Initialize(const std::string& customerId) {
    run.customer = customerId;
    // exchange returns the old value: false at the first login, which goes on to start the
    // services, true at later ones, which only pass on the new customer. The flag must be set
    // before StartAttribution, or SayWhoPlays would do nothing there.
    if (std::exchange(run.hasBegun, true)) return SayWhoPlays();
    if (ServiceSettings::Get().startAppAnalytics) StartAppAnalytics();
    if (ServiceSettings::Get().startSocialNetwork) StartSocialNetwork();
    StartAttribution();
}
void UserAcquisitionService::GenerateLink(Callback<const std::string&> done, const Attribution::Parameters& parameters) {
    if (ServiceSettings::Get().inviteLinkTemplate.empty()) {
        LogWarning<UserAcquisitionService>("The invitation link's template ID can't be empty!");
        // The caller gets his answer at once, and no invitation is counted in the analytics.
        return done("");
    }
    AnalyticsService::Send(InvitationLinkEvent());
    // Stored before the request, because the answer arrives through the handlers that
    // StartAttribution attached.
    run.invited = std::move(done);
    Attribution::Get().GenerateInviteLink(parameters);
}

// ---- Events -------------------------------------------------------------------------------------------------------------

std::string AcquisitionEvent::ToString() const {
    return (target == ForAttribution ? "Attribution event [" : "App analytics event [") + name + "]";
}
// Returns the text for the first limit that is broken. Lengths are counted in bytes, so a letter
// outside ASCII counts more than once.
std::string AcquisitionEvent::Fault() const {
    struct Limits { size_t shortest, longest, parameters, key, value; };
    constexpr size_t any = SIZE_MAX;
    // In the order of the fields above. A value of 150 bytes passes for attribution, which allows
    // 1000, but not for app analytics, which allows 100.
    const Limits limits = target == ForAttribution ? Limits{2, 40, any, any, 1000} : Limits{0, 40, 25, 40, 100};
    // The cast matters: isalnum is undefined for a negative char, which bytes outside ASCII can
    // be.
    auto isWord = [](char c) { return std::isalnum(uint8_t(c)) || c == '_'; };
    const std::string event = ToString();
    if (name.size() > limits.longest) return event + " name exceeds length limit: " + std::to_string(limits.longest);
    if (name.size() < limits.shortest) return event + " name is below minimum length limit: " + std::to_string(limits.shortest);
    // The first character must be a letter: "af_login" passes, "1st_login" doesn't. The minimum
    // length was checked above, so name[0] exists.
    if (target == ForAttribution && (!std::isalpha(uint8_t(name[0])) || !std::ranges::all_of(name, isWord)))
        return event + " name can only contain digits, characters and underscore.";
    if (parameters.size() > limits.parameters) return event + " parameters count exceeds limit: " + std::to_string(limits.parameters);
    for (auto& [key, value] : parameters) {
        if (key.size() > limits.key) return event + " parameter name " + key + " exceeds length limit: " + std::to_string(limits.key);
        if (value.size() > limits.value)
            return event + " parameter value " + value + " exceeds length limit: " + std::to_string(limits.value);
    }
    return "";
}

void UserAcquisitionEvents::TrySendEvent(AcquisitionEvent event) {
    // Checked before queueing, so the queue holds only events within their limits; a faulty one is
    // logged and dropped.
    if (const std::string fault = event.Fault(); !fault.empty()) return LogError<UserAcquisitionService>(fault);
    if (IsReady(event)) return SendNow(event);
    // Logged before the move, which empties the event.
    Say(event.ToString() + " has been cached and will be sent later");
    run.queue.push_back(std::move(event));
}
void UserAcquisitionEvents::Report(const std::string& name, const Attribution::Parameters& parameters) {
    // Each target is judged by itself: one may send the event while the other queues or refuses
    // it.
    for (auto target : {AcquisitionEvent::ForAttribution, AcquisitionEvent::ForAppAnalytics}) TrySendEvent({target, name, parameters});
}
void UserAcquisitionEvents::ReportRegistration(const std::string& registrationMethod) {
    TrySendEvent({AcquisitionEvent::ForAttribution, "af_complete_registration", {{"af_registration_method", registrationMethod}}});
}
void UserAcquisitionEvents::ReportLogin() { TrySendEvent({AcquisitionEvent::ForAttribution, "af_login", {}}); }
void UserAcquisitionEvents::ReportOnce(const std::string& name, const Attribution::Parameters& parameters) {
    // The event's name is also its key in the preferences, so a renamed event would be reported
    // again on devices that have already sent it.
    if (Preferences::Has(name)) return;
    Preferences::SetInt(name, 1);
    Report(name, parameters);
}
void UserAcquisitionEvents::ReportRetention(int64_t created, int64_t now) {
    constexpr int64_t day = 86'400;                    // seconds
    // Whole days, rounded down: 90,000 seconds give 1, 172,800 give 2 and report nothing. The
    // seventh day runs from 604,800 to 691,199 seconds; who doesn't play within it isn't reported.
    if ((now - created) / day == 1) ReportOnce("brelm_oneDayRetention");
    if ((now - created) / day == 7) ReportOnce("brelm_sevenDaysRetention");
}
void UserAcquisitionEvents::ReportFirstHcSpent(int amount) { ReportOnce("brelm_first_HC_spent", {{"amount", std::to_string(amount)}}); }
void UserAcquisitionEvents::ReportAdRevenue(const Attribution::AdRevenue& revenue, const Attribution::Parameters& parameters) {
    // Revenue that comes before attribution has started is dropped with a warning, not queued.
    if (run.attribution) Attribution::Get().SendAdRevenue(revenue, parameters);
    else LogWarning<UserAcquisitionService>("Ad revenue can only be sent after attribution has initialized!");
}

}  // namespace game
