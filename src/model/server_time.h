#pragma once
#include "model/server.h"

namespace game {

// Seconds since 1970 by the server's clock, by which all waits are counted; by the device's before the login.
inline int64_t ServerNow() { return IServer::current ? IServer::current->ServerTimeStamp() : int64_t(DateTime::UtcNow().Unix()); }

}  // namespace game
