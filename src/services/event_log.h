#pragma once
#include "engine/engine.h"

namespace game {

// What the online services would be told, in the player's folder instead: "events.log", one JSON object a line.
class EventLog {
public:
    using Details = OrderedMap<std::string, Json>;
    static void Write(std::string service, std::string event, Details details = {});
    static Details Of(const OrderedMap<std::string, std::string>& texts);
    static std::string Read();                        // all of it, with what was written a moment ago
};

}  // namespace game
