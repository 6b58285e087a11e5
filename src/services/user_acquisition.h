#pragma once
#include "services/attribution.h"

namespace game {

// Starts the services that tell where players come from and what becomes of them, once somebody has logged in.
struct UserAcquisitionService {
    static void Initialize(const std::string& customerId);               // with each login; the services start with the first
    // an invitation; empty: there is none
    static void GenerateLink(Callback<const std::string&> done, const Attribution::Parameters& parameters);
    static bool HasAppAnalyticsStarted();

    // About the link that installed the game, and about one that opened it.
    static inline Event<const OrderedMap<std::string, Json>&> ConversionData, AppOpenAttribution;
};

// An event for one of these services. Each has limits, beyond which it would drop it unsaid.
struct AcquisitionEvent {
    enum Target { ForAttribution, ForAppAnalytics } target;
    std::string name;
    Attribution::Parameters parameters;
    std::string ToString() const;                     // for the log
    std::string Fault() const;                        // empty: it can be sent
};

// What is reported before its service has started is sent then, the newest first.
struct UserAcquisitionEvents {
    static void TrySendEvent(AcquisitionEvent event);
    static void Report(const std::string& name, const Attribution::Parameters& parameters = {});                 // to both
    static void ReportRegistration(const std::string& registrationMethod);
    static void ReportLogin();
    // Each once on a device.
    static void ReportRetention(int64_t created, int64_t now);           // who plays a day or a week after he began: Unix seconds
    static void ReportFirstHcSpent(int amount);
    static void ReportAdRevenue(const Attribution::AdRevenue& revenue, const Attribution::Parameters& parameters);   // never waits
private:
    static void ReportOnce(const std::string& name, const Attribution::Parameters& parameters = {});
};

}  // namespace game
