#include "engine/core/log.h"
#include "engine/core/routine.h"

#include <atomic>
#include <cstdio>

namespace engine {

std::function<void(Severity, const std::string&)> logSink;
std::function<void(const std::string&)> errorHeard;
bool verboseLog = false;
static std::atomic<int> errors;
int LoggedErrors() { return errors; }

void Log(Severity severity, std::string text) {
    if (severity == Severity::Error) {
        ++errors;
        if (errorHeard) errorHeard(text);
    }
    if (logSink) return logSink(severity, text);
    if (severity == Severity::Info && !verboseLog) return;
    static constexpr const char* signs[] = {"", "[warning] ", "[error] "};
    std::fprintf(stderr, "%s%s\n", signs[int(severity)], text.c_str());
}

void LogCaught(std::string_view who, std::string_view what) {
    std::string place(who);
    if (!what.empty()) (place += '.') += what;
    try { throw; }
    catch (const Cancelled&) {}
    catch (const std::exception& e) { LogError(place + ": " + e.what()); }
    catch (...) { LogError(place + ": unknown error"); }
}

}  // namespace engine
