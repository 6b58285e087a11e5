#pragma once
#include "services/service.h"

namespace game {

// A second record of what players do, for those who advertise the game.
class AppAnalytics : public Service<AppAnalytics> {
public:
    using Parameters = OrderedMap<std::string, std::string>;

    // Whether the device has all it takes: "available", or what is missing. Answers on a thread of its own.
    virtual void CheckDependencies(std::function<void(const std::string& status)> done) = 0;
    virtual void LogEvent(const std::string& name, const Parameters& parameters = {}) = 0;

    static std::unique_ptr<AppAnalytics> Make();
};

}  // namespace game
