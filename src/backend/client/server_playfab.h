#pragma once
#include "backend/backend.h"
#include "backend/titledata/datasets.h"
#include "model/server.h"

namespace game {

class APIRequest;

// This login, in short.
struct UserLoginInfo {
    std::string PlayFabId, SessionTicket, AvatarURL;
    bool IsNewlyCreated = false;
    DateTime CreationDate;
    std::optional<DateTime> LastLogin;
    std::string PlayerId;                             // the account's number, as players tell it to the support desk
    std::string Username, SocialAccountId;

    UserLoginInfo() = default;
    explicit UserLoginInfo(const LoginResult& login);
};

// The player's one session with the backend: title data, the player's state, the server's clock, and all calls of server functions.
class ServerPlayFab : public IServer {
public:
    static Ref<ServerPlayFab> current() { return dynamic_cast<ServerPlayFab*>(IServer::current.Get()); }      // none before the login

    static inline Event<const BackendError&> InitializationFailed;       // its counterpart InitializationSuccess is IServer's
    Event<const std::string&> RequestDropped;         // a call that may have run or not, and won't be sent again: its function

    Ref<Datasets> datasets() const { return m_datasets.get(); }          // none before the first login is complete
    Ref<PlayerData> playerData() const { return m_playerData; }
    const LoginResult& loginResult() const { return m_loginResult; }
    UserLoginInfo userLoginInfo;
    bool isTutorialCompleted = false, IsTutorialRunning = false;

    bool isInitialized() const override { return m_isInitialized; }
    int ServerTimeStamp() const override;             // seconds since 1970
    DateTime ServerDateTime() const { return DateTime::FromUnix(ServerTimeStamp()); }
    int serverLoginTimeStamp() const { return m_serverLoginTimeStamp; }
    double RealTimeSinceStartup() const { return Time::real + m_realTimeOffset + m_realTimeFix; }        // since the login
    void AddFixRealTimeSinceStartupOffset(double seconds) { m_realTimeFix += seconds; }                  // the clock stood still in a pause

    // From a login to the menu: ends in InitializationSuccess or InitializationFailed.
    virtual void RefreshLoginData(LoginResult login) = 0;
    virtual void Initialize() = 0;
    virtual void RefreshCurrentChallenge(Callback<> onRefreshCompleted) = 0;

    // Ways to send a request: in turn, one at a time; at once beside the others, one for each function; at once, whatever waits.
    virtual void AddWork(std::shared_ptr<APIRequest> request) = 0;
    virtual void ReadWorker(std::shared_ptr<APIRequest> request) = 0;
    virtual Task<> ReadWorkerAsync(std::shared_ptr<APIRequest> request) = 0;
    virtual void ExecuteImmediately(std::shared_ptr<APIRequest> request, bool shouldDispose) = 0;
    virtual bool HasPendingRequests() const = 0;

    std::string GetUserPlayFabId() const { return userLoginInfo.PlayFabId; }
    std::string GetSessionTicket() const { return userLoginInfo.SessionTicket; }
    std::string getUserSocialAccountId() const { return userLoginInfo.SocialAccountId; }

    // Money was spent: live events with spending goals hear it here.
    static inline Event<> SpendingReported;
    void CheckSpending() { SpendingReported(); }

protected:
    void StartClock(const DateTime& loginTime);

    std::shared_ptr<Datasets> m_datasets;
    Ref<PlayerData> m_playerData;
    LoginResult m_loginResult;
    bool m_isInitialized = false;

private:
    int m_serverLoginTimeStamp = 0;
    double m_realTimeOffset = 0, m_realTimeFix = 0;
};

}  // namespace game
