#pragma once
#include "backend/requests/messages.h"

namespace game {

// What a message says at each of its places, in the player's language. One about the flight pass also tells the season and how long it
// still runs, so its texts have to be read again each second.
std::map<MessageStringPlacement, std::string> TextsOf(const MessageData& message);
inline bool CountsDown(const MessageData& message) { return message.Type == MessageType::FlightPass; }

}  // namespace game
