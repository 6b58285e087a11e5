#include "engine/core/log.h"

#include <atomic>
#include <cstdio>

namespace engine {

std::function<void(Severity, const std::string&)> logSink;
static std::atomic<int> errors;
int LoggedErrors() { return errors; }

void Log(Severity severity, std::string text) {
    if (severity == Severity::Error) ++errors;
    if (logSink) return logSink(severity, text);
    if (severity == Severity::Info) return;
    std::fprintf(stderr, "[%s] %s\n", severity == Severity::Error ? "error" : "warning", text.c_str());
}

}  // namespace engine
