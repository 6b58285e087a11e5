#pragma once
#include "engine/engine.h"

// Clubs, as their service tells of them. Times are seconds since 1970; points are hours flown in the season.
namespace game {

ENUM(ClubRole, MEMBER, OFFICER, LEADER)
ENUM(ClubStatus, OPEN, INVITE_ONLY, CLOSED)
ENUM(ClubError, None, UnknownError, ClubNameTaken, ApplicationError)

struct Member {
    int64_t id = 0, userId = 0;                       // in this club; everywhere
    std::string nickname, avatarUrl;
    int rank = 0, level = 0;
    ClubRole role{};
    int64_t joinedAt = 0, lastLogin = 0;
    float points = 0;
    bool muted = false;                               // may not write in the chat for now
    FIELDS(id, userId, nickname, avatarUrl, rank, level, role, joinedAt, lastLogin, points, muted)
};

// Who leads a club when its leader goes: the highest, and among them the one who has been there longest. He is out of the list already.
template<class M> M& HeirOf(std::vector<M>& members) {
    return *std::ranges::min_element(members, {}, [](auto& member) { return std::pair(-int(member.role), member.joinedAt); });
}

struct Club {
    int64_t id = 0;
    std::string name, logo, description, announcement, countryCode;
    ClubStatus status{};
    float points = 0;
    std::vector<Member> members;                      // short forms come without
    FIELDS(id, name, logo, description, announcement, countryCode, status, points, members)
    bool HasMembers() const { return !members.empty(); }                 // no club is without any
};
using ClubPtr = std::shared_ptr<Club>;                // none: the player has no club

struct User {
    int64_t id = 0;
    std::string nickname;
    int level = 0, rank = 0;
    std::string avatarUrl;
    int64_t lastLogin = 0;
    float points = 0;
    ClubPtr club;
    FIELDS(id, nickname, level, rank, avatarUrl, lastLogin, points, club)
};

// Short forms.
struct ClubInfo { int64_t id = 0; std::string name; FIELDS(id, name) };
struct UserInfo { int64_t id = 0; FIELDS(id) };
inline ClubInfo AsInfo(const Club& club) { return {club.id, club.name}; }
inline UserInfo AsInfo(const User& user) { return {user.id}; }
inline ClubPtr AsClub(const ClubInfo& info) { return std::make_shared<Club>(Club{.id = info.id, .name = info.name}); }
inline User AsUser(const UserInfo& info) { return {.id = info.id}; }

// What a role may do.
struct RoleModel {
    int rank = 0;                                     // as a number, the role
    bool canWriteMessages = true, canWriteAnnouncements = false, canResolveRequests = false, canRemoveMembers = false,
         canChangeRoles = false, canEditClub = false;
    FIELDS(rank, canWriteMessages, canWriteAnnouncements, canResolveRequests, canRemoveMembers, canChangeRoles, canEditClub)
    ClubRole Role() const { return ClubRole(rank); }
    bool CanSeeSettings() const { return rank > 0; }
};
struct RolesModel { std::vector<RoleModel> roles; FIELDS(roles) };

struct Season {
    int64_t seasonId = 0;
    int seasonNumber = 0;
    int64_t activeSince = 0, activeUntil = 0;
    FIELDS(seasonId, seasonNumber, activeSince, activeUntil)
};
struct Ranking { int rank = 0; float points = 0; FIELDS(rank, points) };             // 1 is the first; 0: none yet
struct SeasonInfo { std::vector<Season> seasons; Ranking ranking; FIELDS(seasons, ranking) };
struct RankingClub { Ranking position; Club club; FIELDS(position, club) };

struct ClubApplication {                              // somebody wants to join the player's club
    int64_t applicationId = 0;
    User user;
    int64_t createdAt = 0;
    bool seen = false;
    FIELDS(applicationId, user, createdAt, seen)
};
struct UserApplication {                              // the player wants to join that club
    int64_t applicationId = 0;
    ClubInfo club;
    int64_t createdAt = 0;
    FIELDS(applicationId, club, createdAt)
};

// ---- The chat ---------------------------------------------------------------------------------------------------------------
ENUM(EMessageType, PlayerMessage, ClubEdited, MemberJoined, MemberKicked, MemberLeft, MemberPromoted, MemberDemoted, NewLeader, MemberMuted,
     MemberUnmuted, MemberAccepted, NewAnnouncement)

struct Message {
    int64_t id = 0;
    Json content;                                     // one of the records below, by its code
    int64_t postedAt = 0;
    EMessageType messageCode{};
    bool seen = false;
    FIELDS(id, content, postedAt, messageCode, seen)
};

struct MemberInfo {
    int64_t userId = 0;
    std::string nickname, avatarUrl;
    ClubRole role{};
    FIELDS(userId, nickname, avatarUrl, role)
};
struct PlayerMessage { MemberInfo postedBy; std::string text; int64_t postedAt = 0; FIELDS(postedBy, text, postedAt) };

// What the service itself writes. People are told by their nicknames.
struct ClubEditedMessage { std::string editor; FIELDS(editor) };
struct MemberJoinedMessage { std::string member; FIELDS(member) };
struct MemberKickedMessage { std::string kicker, kicked; FIELDS(kicker, kicked) };
struct MemberLeftMessage { std::string member; FIELDS(member) };
struct MemberPromotedMessage { std::string promoter, promoted; ClubRole newRank{}; FIELDS(promoter, promoted, newRank) };
struct MemberDemotedMessage { std::string demoter, demoted; ClubRole newRank{}; FIELDS(demoter, demoted, newRank) };
struct NewLeaderMessage { std::string oldLeader, newLeader; bool bySystem = false; FIELDS(oldLeader, newLeader, bySystem) };
struct MemberMutedMessage { std::string executor, member; FIELDS(executor, member) };
struct MemberUnmutedMessage { std::string executor, member; FIELDS(executor, member) };
struct MemberAcceptedMessage { std::string newcomer, approver; FIELDS(newcomer, approver) };
struct NewAnnouncementMessage { std::string editor, announcement; FIELDS(editor, announcement) };

}  // namespace game
