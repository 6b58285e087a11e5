#pragma once
#include "backend/client/server_api.h"

namespace game {

// Exams: a wait that can be shortened, then the flight itself. And airplanes, which are bought like an exam that nobody takes.
// An answer of false: it can't be, and nothing was done.
class LicenseAPI : public ServerAPI {
public:
    static inline Event<> LicenseStarted;
    static inline Event<> LicenseCompleted, AircraftsUpdated;            // in the menu only; the second when there are other contracts now

    using ServerAPI::ServerAPI;
    bool StartUnlockLicense(const std::string& licenseID, Reply success = {}, Failure failure = {});
    // Ends the wait, for hard currency or when it is over. forceUnlock: hard currency also passes the exam.
    bool FinishUnlockLicense(
        const std::string& licenseID, bool usePremiumCurrency, bool forceUnlock, Reply success = {}, Failure failure = {});
    bool EnableLicense(const std::string& licenseID, bool usePremiumCurrency, Reply success = {}, Failure failure = {});       // passed
    // For an advertisement, or for consumables.
    void ReduceUnlockLicenseTime(const std::string& licenseID, Reply success = {}, Failure failure = {}) {
        Reduce(licenseID, {}, success, failure);
    }
    void ReduceUnlockLicenseTime(
        const std::string& licenseID, std::vector<UserConsumableData> consumables, Reply success = {}, Failure failure = {}) {
        Reduce(licenseID, std::move(consumables), success, failure);
    }
    bool BuyAircraft(const std::string& licenseID, Reply success, Failure failure, bool usePremiumCurrency, bool useConsumable);
    bool BuyAircraftWithConsumable(const std::string& licenseID, Reply success = {}, Failure failure = {}) {
        return BuyAircraft(licenseID, success, failure, false, true);
    }

private:
    void Reduce(const std::string& licenseID, std::optional<std::vector<UserConsumableData>> consumables, Reply success, Failure failure);
    bool PayWithRestHard(int soft);
    bool Pay(CurrencyType currency, int price);
    Answer Unlocked(Reply success) const;
};

}  // namespace game
