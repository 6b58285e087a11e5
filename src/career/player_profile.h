#pragma once
#include "career/user_airline_data.h"

namespace game {

// Who he is, and whether he knows his way around: one part of PlayerData, for those who ask for no more.
class PlayerProfile {
public:
    static PlayerProfile* Current();                  // null before the login
    static std::string AccountId();                   // 16 hexadecimal digits; empty before the login

    std::string userDisplayName, prettyDisplayName;   // the account's; as people read it
    bool IsGuest() const;                             // he has not chosen a name yet
    std::optional<UserAirlineData> userAirlineData;
    void UpdateUserName(const std::string& name);
    void UpdateUserAirline(const AirlineRecord& airline);
    void ShowAirline(const std::string& id) const;    // from now on radio and pages know the flights of that code as his

    std::optional<std::vector<TutorialStatus>> TutorialStatuses;         // none: from before there were tutorials
    bool IsTutorialCompleted() const;

protected:
    explicit PlayerProfile(const std::string& name) : userDisplayName(name), prettyDisplayName(name) {}
};

}  // namespace game
