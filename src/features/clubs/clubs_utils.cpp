#include "features/clubs/clubs_utils.h"

#include "app/texts/localization.h"
#include "features/clubs/clubs_manager.h"

namespace game {

const std::string& ClubsUtils::DEFAULT_COUNTRY() {
    static const std::string country = App::Region();
    return country;
}

static Member* Find(const ClubPtr& club, int64_t Member::* field, int64_t id) {
    if (!club) return nullptr;
    auto found = std::ranges::find(club->members, id, field);
    return found == club->members.end() ? nullptr : &*found;
}
Member* ClubsUtils::FindMember(const ClubPtr& club, int64_t memberId) { return Find(club, &Member::id, memberId); }
Member* ClubsUtils::FindMemberByUserId(const ClubPtr& club, int64_t userId) { return Find(club, &Member::userId, userId); }

const RoleModel& ClubsUtils::GetRoleModel(ClubRole role) {
    static const RoleModel none{.canWriteMessages = false};
    auto& roles = ClubsManager::RoleModels();
    auto found = std::ranges::find(roles, int(role), &RoleModel::rank);
    return found == roles.end() ? none : *found;
}
const RoleModel& ClubsUtils::GetRoleModel(const Member* member) { return GetRoleModel(member ? member->role : ClubRole::MEMBER); }

std::string ClubsUtils::PickStatusText(ClubStatus status) {
    switch (status) {
        case ClubStatus::OPEN: return "clubs_status_open";
        case ClubStatus::INVITE_ONLY: return "clubs_status_application";
        case ClubStatus::CLOSED: return "clubs_status_closed";
    }
    return {};
}
std::string ClubsUtils::PickRoleText(ClubRole role) {
    switch (role) {
        case ClubRole::MEMBER: return "clubs_role_member";
        case ClubRole::OFFICER: return "clubs_role_officer";
        case ClubRole::LEADER: return "clubs_role_leader";
    }
    return {};
}
static std::string Translated(const std::string& key) { return key.empty() ? key : Localization::Get(key); }
std::string ClubsUtils::GetStatusText(ClubStatus status) { return Translated(PickStatusText(status)); }
std::string ClubsUtils::GetRoleText(ClubRole role) { return Translated(PickRoleText(role)); }
std::string ClubsUtils::GetCountryText(const std::string& code) { return Localization::Get("country_" + code); }
std::string ClubsUtils::GetRankingText(int rank) {
    return Localization::Labelled(Localization::GetOrDefault("clubs_ranking", "Ranking"), std::to_string(rank));
}

int ClubsUtils::GetScore(float points) { return ToInt(std::nearbyint(points * 3600)); }
std::string ClubsUtils::GetPointsText(float points) {
    constexpr int minute = 60, hour = 3600, day = 86400;
    const int seconds = GetScore(points), minutes = seconds / minute % 60;
    if (seconds < day) return Format(Localization::GetOrDefault("clubs_flight_time", "{0}h {1}min"), seconds / hour, minutes);
    return Format(Localization::GetOrDefault("clubs_flight_time_days", "{0}d {1}h {2}min"), seconds / day, seconds / hour % 24, minutes);
}

}  // namespace game
