#pragma once
#include "backend/career_state.h"
#include "backend/titledata/skill_data.h"

namespace game {

class RW_Airport;

// Who knows what a player has learned: his career, and the charter fleet.
class IUserLicensesDataProvider {
public:
    virtual ~IUserLicensesDataProvider() = default;
    virtual std::vector<std::shared_ptr<SkillData>> GetSkillsAvailable() const = 0;      // what may happen to him, each once
    virtual bool IsSkillAvailable(std::string_view skillID) const = 0;                   // has he learned to live with it?

    static inline const IUserLicensesDataProvider* charterFleet = nullptr;               // while one of its airplanes is chosen
    static const IUserLicensesDataProvider* OfPilot();                                   // the fleet, else the player; none before the login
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

inline const IUserLicensesDataProvider* IUserLicensesDataProvider::OfPilot() { return charterFleet ? charterFleet : PlayerCareer::Current(); }

}  // namespace game
