#pragma once
#include "model/clubs.h"

// How the clubs' service keeps a club. Times are seconds since 1970.
namespace game {

// Somebody real, or a pilot who is made up: of him only his number is kept.
struct ClubPerson {
    int pilot = -1;                                   // below 0: real, and then all of this
    std::string account;
    int64_t userId = 0;
    std::string nickname, avatarUrl;
    int rank = 0, level = 0;
    int64_t lastLogin = 0;
    FIELDS(pilot, account, userId, nickname, avatarUrl, rank, level, lastLogin)
    bool IsReal() const { return pilot < 0; }
};
struct KeptMember : ClubPerson {
    int64_t id = 0;
    ClubRole role{};
    int64_t joinedAt = 0;
    float points = 0;                                 // of somebody real, in the club's season
    bool muted = false;
    FIELDS(BASE(ClubPerson), id, role, joinedAt, points, muted)
};
struct KeptRequest : ClubPerson {                     // he wants to join
    int64_t id = 0;
    int64_t createdAt = 0;
    float hours = 0;                                  // of somebody real: flown until then
    FIELDS(BASE(ClubPerson), id, createdAt, hours)
};

// What somebody made up will do, and when.
ENUM(ClubDeed, Say, Chat, Join, Leave, Decide, EndSeason)
struct ClubPlan {
    ClubDeed deed{};
    int64_t due = 0;
    int64_t who = 0, about = 0;                       // members; for Decide the request
    std::string text;                                 // its key
    FIELDS(deed, due, who, about, text)
};

struct KeptClub {
    int64_t id = 0;
    std::string name, logo, description, announcement, countryCode;
    ClubStatus status{};
    int minimalRank = 0;
    bool deleted = false;                             // a made-up one that is gone
    std::vector<KeptMember> members;
    std::vector<KeptRequest> requests;
    std::vector<Message> messages;
    int64_t lastId = 0;                               // of members, requests and messages

    int season = 0;                                   // the one that runs for this club
    float pointsOfLeavers = 0;
    Ranking lastSeason;

    std::vector<ClubPlan> plans;
    std::vector<std::string> said;                    // lately: nobody says the same again so soon
    FIELDS(id, name, logo, description, announcement, countryCode, status, minimalRank, deleted, members, requests, messages, lastId,
        season, pointsOfLeavers, lastSeason, plans, said)

    KeptMember* Find(int64_t memberId) {
        auto found = std::ranges::find(members, memberId, &KeptMember::id);
        return found == members.end() ? nullptr : &*found;
    }
    KeptMember* FindAccount(const std::string& account) {
        auto found = std::ranges::find_if(members, [&](auto& member) { return member.IsReal() && member.account == account; });
        return found == members.end() ? nullptr : &*found;
    }
    bool HasRealMembers() const { return std::ranges::any_of(members, &KeptMember::IsReal); }
};

}  // namespace game
