#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class Severity { Info, Warning, Error };

// One line each. An error also turns the exit status of an automated run to 1, and fails a test that did not expect it.
void Log(Severity severity, std::string text);
inline void LogInfo(std::string text) { Log(Severity::Info, std::move(text)); }
inline void LogWarning(std::string text) { Log(Severity::Warning, std::move(text)); }
inline void LogError(std::string text) { Log(Severity::Error, std::move(text)); }
int LoggedErrors();                                   // since the program began

// Runs a hook, a handler, a job: an error is logged with its place, and ends only that one. Being cancelled is no error.
void LogCaught(std::string_view who, std::string_view what = {});        // inside a catch block
template<class F> void Guard(std::string_view who, std::string_view what, F&& f) { try { f(); } catch (...) { LogCaught(who, what); } }
template<class F> void Guard(std::string_view who, F&& f) { Guard(who, {}, f); }

// Where the lines go; by default to standard error, information lines only with --verbose. Called on any thread.
extern std::function<void(Severity, const std::string&)> logSink;
extern bool verboseLog;
extern std::function<void(const std::string&)> errorHeard;               // told of each error, wherever the lines go. Called on any thread

}  // namespace engine
