#pragma once
#include "services/service.h"

namespace game {

// What players do, for those who balance the game.
class Analytics : public Service<Analytics> {
public:
    enum class Flow { Sink, Source };                 // spent, gained

    virtual void Initialize() = 0;
    virtual void DesignEvent(const std::string& id) = 0;                 // parts joined by ":"
    virtual void ResourceEvent(Flow flow, std::optional<std::string> currency, float amount, std::optional<std::string> itemType,
                               const std::string& itemId) = 0;
    virtual void SetDimension(int number, std::optional<std::string> value) = 0;     // 1 or 2, sent with every event; none clears it

    // The lists that the service is set up with: it takes no other names.
    std::vector<std::string> currencies{"FP", "Soft", "Hard"};
    std::vector<std::string> itemTypes{"Contract", "Route", "OtherFlight", "License", "LicenseSkipT", "LicenseSkipE", "MoneyConv",
                                       "MoneyShop", "Achievement", "NewUser", "OtherFlightSkipT", "Tournament", "Pilots"};

    static std::unique_ptr<Analytics> Make();
};

}  // namespace game
