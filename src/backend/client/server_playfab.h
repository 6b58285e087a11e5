#pragma once
#include "backend/client/player_state.h"
#include "model/server.h"

namespace game {

class APIRequest;
class FlightActivityAPI;
class LicenseAPI;
class PlayerUtilsAPI;
class TutorialAPI;
class UtilsAPI;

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
    ServerPlayFab();
    ~ServerPlayFab() override;
    static Ref<ServerPlayFab> current() { return dynamic_cast<ServerPlayFab*>(IServer::current.Get()); }      // none before the login

    static inline Event<const BackendError&> InitializationFailed;       // its counterpart InitializationSuccess is IServer's
    static inline Event<ServerPlayFab&> OnNumericIdUpdated;              // the player's number is known
    Event<const std::string&> RequestDropped;         // a call that may have run or not, and won't be sent again: its function

    Ref<Datasets> datasets() const { return m_datasets.get(); }          // none before the first login is complete
    Ref<IPlayerState> playerState() const { return m_playerState.get(); }
    template<class T = PlayerData> Ref<T> playerData() const { return dynamic_cast<T*>(m_playerState.get()); }       // include its header
    const LoginResult& loginResult() const { return m_loginResult; }
    UserLoginInfo userLoginInfo;
    bool isTutorialCompleted = false, IsTutorialRunning = false;

    bool isInitialized() const override { return m_isInitialized; }
    Player CurrentPlayer() const override;
    int64_t ServerTimeStamp() const override;         // seconds since 1970
    DateTime ServerDateTime() const { return DateTime::FromUnix(ServerTimeStamp()); }
    int64_t serverLoginTimeStamp() const { return m_serverLoginTimeStamp; }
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

    // Its functions, by subject.
    const std::unique_ptr<FlightActivityAPI> flightActivityAPI;          // flights, contracts, hired pilots, challenges
    const std::unique_ptr<LicenseAPI> licenseAPI;                        // exams, and buying airplanes
    const std::unique_ptr<PlayerUtilsAPI> playerUtilsAPI;                // the account, names, achievements
    const std::unique_ptr<TutorialAPI> tutorialAPI;
    const std::unique_ptr<UtilsAPI> utilsAPI;                            // records on demand, what the player did

    // Money was spent: live events with spending goals hear it here.
    static inline Event<> SpendingReported;
    void CheckSpending() { SpendingReported(); }

protected:
    void StartClock(const DateTime& loginTime);

    std::shared_ptr<Datasets> m_datasets;
    std::shared_ptr<IPlayerState> m_playerState;
    LoginResult m_loginResult;
    bool m_isInitialized = false;

private:
    int64_t m_serverLoginTimeStamp = 0;
    double m_realTimeOffset = 0, m_realTimeFix = 0;
};

}  // namespace game
