#include "backend/client/server_playfab.h"

#include "backend/client/flight_activity_api.h"
#include "backend/client/license_api.h"
#include "backend/client/player_utils_api.h"
#include "backend/client/tutorial_api.h"
#include "backend/client/utils_api.h"

namespace game {

UserLoginInfo::UserLoginInfo(const LoginResult& login) :
    PlayFabId(login.PlayFabId),
    SessionTicket(login.SessionTicket),
    AvatarURL(login.account.AvatarUrl),
    IsNewlyCreated(login.NewlyCreated),
    CreationDate(login.account.Created),
    LastLogin(login.LastLoginTime) {}

ServerPlayFab::ServerPlayFab()
    : flightActivityAPI(std::make_unique<FlightActivityAPI>(*this)), licenseAPI(std::make_unique<LicenseAPI>(*this)),
      playerUtilsAPI(std::make_unique<PlayerUtilsAPI>(*this)), tutorialAPI(std::make_unique<TutorialAPI>(*this)),
      utilsAPI(std::make_unique<UtilsAPI>(*this)) {}
ServerPlayFab::~ServerPlayFab() = default;

IServer::Player ServerPlayFab::CurrentPlayer() const {
    Player player{.accountId = userLoginInfo.PlayFabId, .playerId = userLoginInfo.PlayerId};
    if (m_playerState) {
        player.name = m_playerState->DisplayName();
        player.level = m_playerState->Career().Level();
    }
    return player;
}

void ServerPlayFab::StartClock(const DateTime& loginTime) {
    m_serverLoginTimeStamp = int64_t(loginTime.Unix());
    m_realTimeOffset = -Time::real;
    m_realTimeFix = 0;                                // what was slept away before this login is in its time already
}
int64_t ServerPlayFab::ServerTimeStamp() const { return m_serverLoginTimeStamp + ToInt(std::ceil(RealTimeSinceStartup())); }

}  // namespace game
