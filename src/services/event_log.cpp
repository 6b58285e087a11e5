#include "services/event_log.h"

#include <filesystem>

namespace game {

namespace {
constexpr auto Name = "events.log";
constexpr size_t Most = 1 << 20;                      // bytes; then it begins anew, and the last one is kept
constexpr double Patience = 10;                       // seconds until lines reach the disk

struct Line {
    double time = 0;                                  // Unix seconds
    std::string service, event;
    EventLog::Details details;
    FIELDS(time, service, event, details)
};

struct Pending {
    std::string lines;
    double since = 0;
    void Save() {
        if (lines.empty()) return;
        std::error_code none;
        if (auto size = std::filesystem::file_size(Files::Path(Name), none); !none && size > Most) Files::Rename(Name, "events.old.log");
        Files::Append(Name, std::exchange(lines, {}));
    }
};
Pending& All() {
    static auto* pending = [] {
        auto* p = new Pending;
        World::ended.Add(nullptr, [p] { p->Save(); });
        return p;
    }();
    return *pending;
}
}  // namespace

void EventLog::Write(std::string service, std::string event, Details details) {
    Pending& pending = All();
    if (pending.lines.empty()) pending.since = Time::real;
    pending.lines += ToJson(Line{DateTime::UtcNow().Unix(), std::move(service), std::move(event), std::move(details)}) + "\n";
    if (Time::real - pending.since > Patience) pending.Save();
}

std::string EventLog::Read() {
    All().Save();
    return Files::ReadText(Name).value_or("");
}

}  // namespace game
