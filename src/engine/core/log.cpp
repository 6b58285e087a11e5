#include "engine/core/log.h"

#include <cstdio>

namespace engine {

std::function<void(Severity, const std::string&)> logSink;

void Log(Severity severity, std::string text) {
    if (logSink) return logSink(severity, text);
    if (severity == Severity::Info) return;
    std::fprintf(stderr, "[%s] %s\n", severity == Severity::Error ? "error" : "warning", text.c_str());
}

}  // namespace engine
