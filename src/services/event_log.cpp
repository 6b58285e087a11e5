#include "services/event_log.h"

#include <filesystem>

namespace game {

namespace {
struct LoggedEvent {
    double time = 0;                                  // Unix seconds
    std::string service, event;
    EventLog::Details details;
    FIELDS(time, service, event, details)
};

struct UnsavedEvents {
    static constexpr auto Name = "events.log";
    static constexpr size_t Most = 1 << 20;           // bytes; then it begins anew, and the last one is kept
    static constexpr double Patience = 10;            // seconds until lines reach the disk

    std::string lines;
    double since = 0;
    void Save() {
        if (lines.empty()) return;
        std::error_code none;
        if (auto size = std::filesystem::file_size(Files::Path(Name), none); !none && size > Most) Files::Rename(Name, "events.old.log");
        Files::Append(Name, std::exchange(lines, {}));
    }
};
UnsavedEvents& Unsaved() {
    static auto* events = [] {
        auto* p = new UnsavedEvents;
        World::ended.Add(nullptr, [p] { p->Save(); });
        return p;
    }();
    return *events;
}
}  // namespace

void EventLog::Write(std::string service, std::string event, Details details) {
    auto& unsaved = Unsaved();
    if (unsaved.lines.empty()) unsaved.since = Time::real;
    unsaved.lines += ToJson(LoggedEvent{DateTime::UtcNow().Unix(), std::move(service), std::move(event), std::move(details)}) + "\n";
    if (Time::real - unsaved.since > unsaved.Patience) unsaved.Save();
}

EventLog::Details EventLog::Of(const OrderedMap<std::string, std::string>& texts) {
    Details details;
    for (auto& [name, text] : texts) details[name] = Json(text);
    return details;
}

std::string EventLog::Read() {
    Unsaved().Save();
    return Files::ReadText(UnsavedEvents::Name).value_or("");
}

}  // namespace game
