#pragma once
#include "backend/client/server_request.h"
#include "foundation/singleton.h"
#include "model/server.h"

namespace game {

// Real times since the start of the game at which it came so far: seconds.
struct TrackApplicationLoadingData {
    float SplashLoaded = 0;
    bool IsNewPlayer = false;
    float SplashUnloaded = 0, PrivacyLoaded = 0;
    std::optional<float> RemoteConfigUpdated, PrivacyAccepted;
    float PrivacyUnloaded = 0, LoadingLoaded = 0, LoadingUnloaded = 0, PlayFabLoginCompleted = 0, TitleDataRetrieved = 0,
        TitleDataPatchApplied = 0, PlayerInitialized = 0, MenuLoaded = 0;
    std::string Language, Culture;
    FIELDS(SplashLoaded, IsNewPlayer, SplashUnloaded, PrivacyLoaded, RemoteConfigUpdated, PrivacyAccepted, PrivacyUnloaded, LoadingLoaded,
        LoadingUnloaded, PlayFabLoginCompleted, TitleDataRetrieved, TitleDataPatchApplied, PlayerInitialized, MenuLoaded, Language, Culture)
};

// The player's records on demand, and what the server is told of his ways through the game. Nobody waits for the latter.
class UtilsAPI : public BasePlayFabAPI {
public:
    using Records = OrderedMap<std::string, Json>;
    using Failure = Callback<const BackendError&>;
    using BasePlayFabAPI::BasePlayFabAPI;
    void GetReadonlyData(const std::vector<std::string>& keys, Callback<const Records&> success, Failure failure = {});
    void GetServerVersion(Callback<const ServerVersionData&> success, Failure failure = {});
    void TrackItemClicked(const std::string& itemId, const std::string& scenario, const std::optional<std::string>& referenceCode = {});
    void TrackNavigation(const std::string& fromScene, const std::string& toScene);
    void TrackItemOccurrence(const std::string& code, std::optional<int64_t> end = {});  // counts it among the player's tracked items
    void SendTrackApplicationLoadingEvent(const TrackApplicationLoadingData& times);
};

// Where pages report what the player does, whichever server object there is. Without one nothing happens.
class PlayerTracker : public Singleton<PlayerTracker> {
public:
    void TrackItemClicked(const std::string& itemId, const std::string& scenario);
    void TrackNavigation(const std::string& currentScene);
    void TrackNavigation();                           // he is on the page on top; nobody is told
    void TrackItemOccurrence(const std::string& code, std::optional<int64_t> end = {});

private:
    std::string m_lastTrackedScene = "None";
};

}  // namespace game
