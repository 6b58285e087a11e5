#pragma once
#include "foundation/net/scene_web_socket.h"

namespace game {

// The line on which the clubs' service tells what happens. What comes over it is described in backend/requests/clubs.h.
class ClubsWebSocket : public SceneWebSocket {
public:
    static std::string Url();                         // "wss://clubs.example/ws"
    void Open() { SceneWebSocket::Open(Url()); }
};

}  // namespace game
