#pragma once
#include <functional>
#include <string>

namespace engine {

enum class Severity { Info, Warning, Error };

// One line each. An error also turns the exit status of an automated run to 1, and fails a test that did not expect it.
void Log(Severity severity, std::string text);
inline void LogInfo(std::string text) { Log(Severity::Info, std::move(text)); }
inline void LogWarning(std::string text) { Log(Severity::Warning, std::move(text)); }
inline void LogError(std::string text) { Log(Severity::Error, std::move(text)); }
int LoggedErrors();                                   // since the program began

// Where the lines go; by default to standard error, information lines only with --verbose. Called on any thread.
extern std::function<void(Severity, const std::string&)> logSink;

// Marks a place that waits for a later part of the game: says so once when it is reached, and is no error.
#define PENDING(what) do { static const bool said = (engine::LogInfo(std::string("pending: ") + what), true); (void)said; } while (0)

}  // namespace engine
