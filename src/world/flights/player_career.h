#pragma once
#include "backend/career_state.h"
#include "backend/titledata/license_data.h"
#include "backend/titledata/shop_data.h"

namespace game {

class RW_Airport;

// Who knows what a player has learned: his career, and the charter fleet. Pages about exams ask it.
class IUserLicensesDataProvider {
public:
    virtual ~IUserLicensesDataProvider() = default;
    virtual std::vector<std::shared_ptr<SkillData>> GetSkillsAvailable() const = 0;      // what may happen to him, each once
    virtual bool IsSkillAvailable(std::string_view skillID) const = 0;                   // has he learned to live with it?

    virtual const LicenseRecord* GetUserLicenseState(const std::string& licenseID) const { return nullptr; }         // null: never begun
    // none: he is free to begin one
    virtual std::shared_ptr<LicenseData> GetInProgressLicense(const std::string& airplaneID) const { return {}; }
    // or that the airplane is his
    virtual std::shared_ptr<LicenseData> GetLastLicenseCompleted(const std::string& airplaneID) const { return {}; }
    // among its exams; -1: none
    virtual int GetLastLicenseCompletedIndex(const std::string& airplaneID) const { return -1; }
    virtual std::shared_ptr<LicenseData> GetFirstLicenseCompleted(const SkillData& skill) const { return {}; }       // that taught it
    virtual int GetRemainingTime(const LicenseData& license) const { return 0; }         // seconds to wait for the exam
    // hard currency to end that wait
    virtual int GetFinishLicenseInstantCost(const LicenseData& license) const { return 0; }
    virtual bool IsAirplaneLocked(int airplaneIndex) const { return true; }
    virtual bool IsEndOfGame() const { return false; }

    static inline const IUserLicensesDataProvider* charterFleet = nullptr;               // while one of its airplanes is chosen
    // the fleet, else the player; none before the login
    static const IUserLicensesDataProvider* OfPilot();
};

// The player's career, as flights and contracts ask for it. PlayerData is one.
class PlayerCareer : public CareerState, public IUserLicensesDataProvider {
public:
    static const PlayerCareer* Current() { return dynamic_cast<const PlayerCareer*>(current); }      // none before the login

    virtual std::vector<std::shared_ptr<RW_Airport>> AirportsPlayable() const = 0;
    virtual int GetMaxDifficulty(const std::string& airplaneID, RW_FlightActivityType type) const = 0;       // 0 to 9
    virtual std::string AirlineID() const = 0;                           // of his own airline
    virtual std::string TemplateOfContract(const std::string& contractID) const = 0;     // of one that he has accepted, else empty
};

PremiumAccountData FullPremiumAccount();              // what a premium account brings, whether the player has one or not

inline const IUserLicensesDataProvider* IUserLicensesDataProvider::OfPilot() {
    return charterFleet ? charterFleet : PlayerCareer::Current();
}

}  // namespace game
