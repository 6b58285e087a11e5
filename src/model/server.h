#pragma once
#include "engine/engine.h"

namespace game {

class PlayerData;
struct BackendError;
struct LoginResult;

// What the whole game may ask of the backend's server object, of which ServerPlayFab is the real one.
class IServer : public Object {
public:
    static inline Ref<IServer> current;               // none until the player has logged in
    virtual bool isInitialized() const = 0;           // the player's data are there
    virtual int64_t ServerTimeStamp() const = 0;      // seconds since 1970
    virtual void Dispose() = 0;                       // forgets the player's data
    bool isTutorial = false;                          // the player is in the first-run tutorial

    // Who plays, for floors that know nothing of careers. Empty until the player has logged in.
    struct Player { std::string accountId, playerId, name; int level = 1; };          // 16 hexadecimal digits; his number; as others see him
    virtual Player CurrentPlayer() const = 0;

    static inline Event<> InitializationSuccess;
};

// What a login leads to.
struct PlayFabLoginData {
    static inline Event<const LoginResult&> OnLoginSuccess;              // the server object begins with it
    static inline Event<const BackendError&> OnLoginFailure;             // no way in, not even as a new player
    static inline Event<const std::string&> OnLoginSuccessId;            // the player's id
    static inline Event<const std::string&> OnLoginTypeChange;           // the name of the way in: "DeviceID"
    static inline Event<> OnUpdateProfileInfo;                           // the player's name is known
    static inline Event<> OnAnotherPlayer;            // than the last one here: what the device has noted of that career is old
};
struct PlayFabPlayerData {
    static inline Event<Ref<PlayerData>> OnCreatePlayerData;             // built from a login
};

// Which server answers.
struct ServerVersionData {
    int ScriptRevision = 0;
    std::string TitleID;
    bool IsDebug = false;
    int RequiredAppVersion = 0;
    std::string RequiredBuildNumber, CacheVersion;
    FIELDS(ScriptRevision, TitleID, IsDebug, RequiredAppVersion, RequiredBuildNumber, CacheVersion)
};

}  // namespace game
