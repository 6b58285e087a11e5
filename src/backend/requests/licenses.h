#pragma once
#include "model/player_records.h"

// Licences, and the airplanes that come with them.
namespace game {

struct LicenseRequest { std::string LicenseID; FIELDS(LicenseID) };
struct FinishLicenseRequest {
    std::string LicenseID;
    bool UsePremiumCurrency = false, ForceUnlock = false;                // force: with the exam
    FIELDS(LicenseID, UsePremiumCurrency, ForceUnlock)
};
struct EnableLicenseRequest {
    std::string LicenseID;
    LicenseExamStatus ExamResult = LicenseExamStatus::Completed;
    bool UsePremiumCurrency = false;
    FIELDS(LicenseID, ExamResult, UsePremiumCurrency)
};
struct ReduceLicenseRequest {
    std::string LicenseID;
    std::optional<std::vector<UserConsumableData>> Consumables;          // none: an advertisement was watched
    FIELDS(LicenseID, Consumables)
};
struct BuyAircraftRequest {
    std::string LicenseID;
    bool UsePremiumCurrency = false, UseConsumable = false;
    FIELDS(LicenseID, UsePremiumCurrency, UseConsumable)
};

}  // namespace game
