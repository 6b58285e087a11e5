#pragma once
#include "model/player_records.h"

namespace game {

// A player, as the rules of the career see him. PlayerData is one, and the embedded host has its own: so both come to the same prices,
// waits and rights (rules.h).
class CareerState {
public:
    virtual ~CareerState() = default;
    virtual int Level() const = 0;
    virtual int Routes() const = 0;                   // air routes opened, repeats included
    virtual int64_t Now() const = 0;                  // the server's time
    virtual const LicenseRecord* FindLicense(const std::string& licenseID) const = 0;                // null: never begun
    virtual float GetBonusForSkill(SkillType skill, BonusType bonus) const = 0;        // without: 0 fixed, 1 scaled
    // By how much more airplanes with a VIP cabin earn, and contracts and hired pilots while a premium account runs.
    virtual float PremiumFactor(const std::string& airplaneID) const { return 1; }
    virtual float ContractFactor() const { return 1; }
    virtual float WorkerFactor() const { return 1; }
    virtual int PilotsBack() const { return 1; }      // how many hired pilots have come home and were paid off

    static inline const CareerState* current = nullptr;                  // of who plays; null before the login
};

}  // namespace game
