#pragma once
#include <string>

namespace game {

// Tries a realtime server: whether the line to it holds, and what comes back. The game itself has none yet.
struct RealtimeCheats {
    static constexpr const char* GROUP_ID = "Realtime";

    static inline std::string Server = "localhost:443", Words = "hello";
    static inline bool Encrypted = true;
    static void Connect();                                               // also to another one
    static void Send();                                                  // a request: the server has to answer it
    static std::string Line();                                           // "CONNECTED", and the last answer
};

}  // namespace game
