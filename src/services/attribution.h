#pragma once
#include "services/service.h"

namespace game {

// From which advertisement or link a player came, and what became of them.
class Attribution : public Service<Attribution> {
public:
    using Parameters = OrderedMap<std::string, std::string>;
    struct AdRevenue { std::string monetizationNetwork, mediationNetwork, currency; double revenue = 0; };

    virtual void Initialize(const std::string& key) = 0;
    virtual void SetCustomerId(const std::string& id) = 0;
    virtual void SetLinkTemplate(const std::string& id) = 0;
    virtual void Start() = 0;
    virtual void SendEvent(const std::string& name, const Parameters& parameters) = 0;
    virtual void SendAdRevenue(const AdRevenue& revenue, const Parameters& parameters) = 0;
    virtual void GenerateInviteLink(const Parameters& parameters) = 0;

    // JSON objects about the link that installed the game, and about one that opened it. Errors are texts.
    Event<const std::string&> conversionData, conversionDataFailed, appOpenAttribution, appOpenAttributionFailed;
    Event<const std::string&> inviteLinkGenerated, inviteLinkFailed;

    static std::unique_ptr<Attribution> Make();                          // everybody comes by themselves; events go to the log
};

}  // namespace game
