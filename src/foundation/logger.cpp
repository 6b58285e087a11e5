/*
 * Prefixes each line with the tag registered for the caller's class and passes it to the active
 * logger. Tags sit in one table keyed by runtime type; the lookup climbs from a class to its bases
 * through the C++ ABI's type information.
 */
#include "foundation/logger.h"

#include <cxxabi.h>
#include <stdexcept>
#include <typeindex>

namespace game {

// Built on first use, because LOG_SETTINGS registers from static initialisers, whose order across
// source files is not fixed.
static auto& Registered() {
    static std::unordered_map<std::type_index, LogSettingsAttribute> settings;
    return settings;
}
static const LogSettingsAttribute* Find(const std::type_info& type) {
    if (auto it = Registered().find(type); it != Registered().end()) return &it->second;
    // A class with a single, public, non-virtual base has this kind of type information; other
    // derived classes have the kind below, whose bases are searched depth first.
    if (auto* one = dynamic_cast<const abi::__si_class_type_info*>(&type)) return Find(*one->__base_type);
    if (auto* many = dynamic_cast<const abi::__vmi_class_type_info*>(&type))
        for (unsigned i = 0; i < many->__base_count; ++i)
            if (auto* settings = Find(*many->__base_info[i].__base_type)) return settings;
    return nullptr;
}
// The first registration of a type stays; a second one changes nothing and gives false.
bool LogCaller::Register(LogSettingsAttribute settings) const { return Registered().emplace(*m_type, std::move(settings)).second; }
LogSettingsAttribute LogCaller::Settings() const {
    auto* settings = Find(*m_type);
    return settings ? *settings : LogSettingsAttribute{"Generic"};
}

void RuntimeLogger::Log(Logs::Level level, const LogSettingsAttribute& settings, const std::string& message) {
    bool blank = settings.Tag.find_first_not_of(" \t\r\n") == std::string::npos;
    std::string line = blank ? message : "[" + settings.Tag + "] → " + message;
    switch (level) {
    case Logs::Level::Verbose:
    case Logs::Level::Info: return engine::LogInfo(line);
    case Logs::Level::Warning: return engine::LogWarning(line);
    case Logs::Level::Error: return engine::LogError(line);
    }
    throw std::out_of_range("level: " + std::to_string(int(level)));
}

std::shared_ptr<ILogger> Logger::ActiveLogger = std::make_shared<RuntimeLogger>();
void Logger::Log(LogCaller caller, Logs::Level level, const std::string& message) {
    // The tag is looked up only for lines that pass the level.
    if (level >= Level) ActiveLogger->Log(level, caller.Settings(), message);
}

}  // namespace game
