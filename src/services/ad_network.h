#pragma once
#include "services/service.h"

namespace game {

// Finds ads and shows them. Each unit holds one ad: load it, show it, load the next.
class AdNetwork : public Service<AdNetwork> {
public:
    struct Config { bool success = false; std::string country; };       // "US"
    struct Ad { std::string unitId, network; double revenue = 0; };      // dollars
    struct Unit {
        Event<const Ad&> loaded, revenuePaid;
        Event<> loadFailed, displayed, displayFailed, rewarded, hidden;
    };
    Event<const Config&> initialized;
    Unit rewarded, interstitial;                                         // the first one pays the player who watches to its end

    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetConsent(bool given) = 0;                             // before Initialize
    virtual void Initialize() = 0;
    virtual void Load(Unit& unit) = 0;
    virtual void Show(Unit& unit, const std::string& placement) = 0;
    virtual void ShowDiagnostics() = 0;

    static std::unique_ptr<AdNetwork> Make();                            // always has a short film of ours
};

}  // namespace game
