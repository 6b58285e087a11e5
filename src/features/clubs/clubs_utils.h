#pragma once
#include "model/clubs.h"

namespace game {

// Who is who in a club, and how clubs are put into words.
struct ClubsUtils {
    static constexpr const char *DEFAULT_FORMAT = "{0}/{1}", *BRACKETS_FORMAT = "({0}/{1})";             // so many of so many
    static constexpr const char *DEFAULT_AVATAR = "example", *WORLD_CODE = "world";                      // no badge; any country
    static const std::string& DEFAULT_COUNTRY();      // the device's, "us" when it has none

    static Member* FindMember(const ClubPtr& club, int64_t memberId);    // null: not there
    static Member* FindMemberByUserId(const ClubPtr& club, int64_t userId);
    static const RoleModel& GetRoleModel(ClubRole role);                 // a role that the service has not told may do nothing
    static const RoleModel& GetRoleModel(const Member* member);          // none: a simple member

    static std::string GetCountryText(const std::string& code);
    static std::string GetStatusText(ClubStatus status);
    static std::string GetRoleText(ClubRole role);
    static std::string GetRankingText(int rank);      // "Ranking: 3"
    static int GetScore(float points);                // hours into seconds
    static std::string GetPointsText(float points);   // "1d 1h 59min"

    // Keys of the texts; empty for a value that there is not.
    static std::string PickStatusText(ClubStatus status);
    static std::string PickRoleText(ClubRole role);
};

}  // namespace game
