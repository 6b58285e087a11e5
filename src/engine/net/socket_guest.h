#pragma once
#include "engine/core/event.h"

#include <functional>

namespace engine {

// A service's end of a WebSocket, for a service that the game carries along: an address of its own leads to it instead of to the net, and
// nothing of it can be reached from outside. All of it is for the main thread.
//     ENGINE_AT_START(SocketGuest::Serve("wss://chat.localhost/ws", [](std::shared_ptr<SocketGuest> guest) { guest->Send("hello"); }))
class SocketGuest {
public:
    using Welcome = std::function<void(std::shared_ptr<SocketGuest>)>;
    static bool Serve(std::string url, Welcome welcome);

    std::string bearer;                               // the token that it came with
    Event<const std::string&> received;
    Event<> closed;                                   // by the other end
    std::function<void(std::string text)> Send;       // says nothing to one that is gone
    std::function<void(int code)> Close;
};

}  // namespace engine
