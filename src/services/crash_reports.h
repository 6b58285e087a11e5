#pragma once
#include "services/service.h"

namespace game {

// What went wrong for a player, and who it was, for those who mend it.
class CrashReports : public Service<CrashReports> {
public:
    struct Scope {                                    // comes with every report
        struct User { std::string id, name; OrderedMap<std::string, std::string> data; FIELDS(id, name, data) };
        OrderedMap<std::string, std::string> tags;
        User user;
        FIELDS(tags, user)
    };

    virtual void Start() = 0;                         // from here on a crash leaves a report, too
    virtual void ConfigureScope(const std::function<void(Scope&)>& change) = 0;
    virtual void Report(const std::string& error) = 0;                   // one that was handled. Lines of the log that are errors come by themselves

    static std::unique_ptr<CrashReports> Make();      // reports lie in the player's folder, in "crashes/"
};

}  // namespace game
