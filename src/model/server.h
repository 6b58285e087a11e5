#pragma once
#include "engine/engine.h"

namespace game {

class PlayerData;

// What the whole game may ask of the backend's server object, of which ServerPlayFab is the real one.
class IServer : public Object {
public:
    virtual bool isInitialized() const = 0;           // the player's data are there
    virtual int ServerTimeStamp() const = 0;          // seconds since 1970
    virtual void Dispose() = 0;                       // forgets the player's data
    bool isTutorial = false;                          // the player is in the first-run tutorial

    static inline Event<> InitializationSuccess;
};

// Tells of the player's data, once they have been built from a login.
struct PlayFabPlayerData {
    static inline Event<Ref<PlayerData>> OnCreatePlayerData;
};

}  // namespace game
