#pragma once
#include "engine/engine.h"

namespace game {

namespace Logs { ENUM(Level, Verbose, Info, Warning, Error) }            // a plain Level is a flight

// The label before a class's lines, and a colour ("#1F8DF1") for those who show them.
struct LogSettingsAttribute {
    std::string Tag, Color = {};
};
// In the .cpp of a class or an interface; those that derive from it share the tag: LOG_SETTINGS(SkillTreeManager, "SkillTree")
#define LOG_SETTINGS(Class, ...) \
    [[maybe_unused]] static const bool ENGINE_JOIN(logSettings, __COUNTER__) = game::LogCaller(typeid(Class)).Register({__VA_ARGS__});

// On whose behalf a line is written: an object, or a type from static code.
class LogCaller {
public:
    LogCaller(const std::type_info& type) : m_type(&type) {}
    template<class T> LogCaller(const T* object) : m_type(&typeid(*object)) {}
    bool Register(LogSettingsAttribute settings) const;
    LogSettingsAttribute Settings() const;                               // of the class, else its bases and interfaces in their order
private:
    const std::type_info* m_type;
};

class ILogger {
public:
    virtual ~ILogger() = default;
    virtual void Log(Logs::Level level, const LogSettingsAttribute& settings, const std::string& message) = 0;
};

// Writes "[SkillTree] → message" to the engine's log.
class RuntimeLogger : public ILogger {
public:
    void Log(Logs::Level level, const LogSettingsAttribute& settings, const std::string& message) override;
};

// Where those lines go.
class Logger {
public:
    static std::shared_ptr<ILogger> ActiveLogger;
    static inline Logs::Level Level = Logs::Level::Verbose;              // what is below is dropped
    static void Log(LogCaller caller, Logs::Level level, const std::string& message);
};

// One way to log for all: LogWarning("no such skill"). Who has a tag says who speaks: LogWarning(this, "no such skill"), and outside of
// its methods LogWarning<SkillTreeManager>("no such skill").
// An error is a fault of the game, and goes to the crash reports. What the net or a service refuses is a warning.
using engine::LogInfo, engine::LogWarning, engine::LogError;
inline void LogVerbose(LogCaller caller, const std::string& message) { Logger::Log(caller, Logs::Level::Verbose, message); }
inline void LogInfo(LogCaller caller, const std::string& message) { Logger::Log(caller, Logs::Level::Info, message); }
inline void LogWarning(LogCaller caller, const std::string& message) { Logger::Log(caller, Logs::Level::Warning, message); }
inline void LogError(LogCaller caller, const std::string& message) { Logger::Log(caller, Logs::Level::Error, message); }
template<class Caller> void LogVerbose(const std::string& message) { LogVerbose(typeid(Caller), message); }
template<class Caller> void LogInfo(const std::string& message) { LogInfo(typeid(Caller), message); }
template<class Caller> void LogWarning(const std::string& message) { LogWarning(typeid(Caller), message); }
template<class Caller> void LogError(const std::string& message) { LogError(typeid(Caller), message); }

}  // namespace game
