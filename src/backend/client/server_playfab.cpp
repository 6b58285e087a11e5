#include "backend/client/server_playfab.h"

namespace game {

UserLoginInfo::UserLoginInfo(const LoginResult& login)
    : PlayFabId(login.PlayFabId), SessionTicket(login.SessionTicket), AvatarURL(login.account.AvatarUrl), IsNewlyCreated(login.NewlyCreated),
      CreationDate(login.account.Created), LastLogin(login.LastLoginTime) {}

void ServerPlayFab::StartClock(const DateTime& loginTime) {
    m_serverLoginTimeStamp = int(loginTime.Unix());
    m_realTimeOffset = -Time::real;
}
int ServerPlayFab::ServerTimeStamp() const { return m_serverLoginTimeStamp + ToInt(std::ceil(RealTimeSinceStartup())); }

}  // namespace game
