#pragma once
#include "engine/core/ordered_map.h"
#include "engine/engine.h"

namespace game {

// Named events with a few values for the analytics. May be called from any thread; they are sent on the main one.
//     Reporting::LogEvent("httpError", {{"host", Json(host)}, {"time", Json(milliseconds)}});
struct Reporting {
    using Parameters = OrderedMap<std::string, Json>;
    static void SendSafely(std::string eventName, Parameters parameters);
    static void LogEvent(std::string name, Parameters parameters = {}) { SendSafely(std::move(name), std::move(parameters)); }
    template<class T> static void LogEvent(std::string name, const std::string& parameterName, const T& value) {
        SendSafely(std::move(name), {{parameterName, Json(value)}});
    }

    static inline Event<const std::string&, const Parameters&> Sent;     // the analytics listen here
};

}  // namespace game
