#pragma once
#include "backend/titledata/shop_data.h"
#include "model/clubs.h"

// What the game asks the clubs' service, and what it hears: as answers of server functions, over HTTP, and without asking.
namespace game {

struct ApplicationRequest { int64_t id = 0; FIELDS(id) };
struct ApplyRequest { int64_t clubId = 0; FIELDS(clubId) };
struct ChangeAnnouncementRequest { std::string announcement; FIELDS(announcement) };
struct ChangeRoleRequest { int64_t memberId = 0; ClubRole role{}; FIELDS(memberId, role) };
struct CreateRequest {
    std::string name, logo, description;
    ClubStatus status{};
    std::string countryCode;
    std::optional<int> minimalRank;
    FIELDS(name, logo, description, status, countryCode, minimalRank)
};
struct MessageRequest { std::string text; FIELDS(text) };
struct MuteRequest { int64_t memberId = 0; FIELDS(memberId) };
struct RemoveRequest { int64_t memberId = 0; FIELDS(memberId) };
struct UpdateRequest {                                // none: as it was
    std::optional<std::string> logo, description;
    std::optional<int> minimalRank;
    std::optional<std::string> countryCode;
    std::optional<ClubStatus> status;
    FIELDS(logo, description, minimalRank, countryCode, status)
};
struct TrackSearchRequest {
    std::string Name, CountryCode;
    int MinPoints = 0, MaxPoints = 0;
    bool OnlyCanJoin = false;
    FIELDS(Name, CountryCode, MinPoints, MaxPoints, OnlyCanJoin)
};

struct LoginInfo {
    std::optional<ClubInfo> club;
    std::optional<UserInfo> user;
    ClubsModel clubsModel;
    RolesModel rolesModel;
    SeasonInfo seasonInfo;
    std::vector<UserApplication> sentApplications;
    FIELDS(club, user, clubsModel, rolesModel, seasonInfo, sentApplications)
};
struct LoginResponse { std::string token; LoginInfo info; FIELDS(token, info) };     // the token opens the socket
struct AcceptResponse { ClubPtr club; ClubError status{}; FIELDS(club, status) };
struct CreateResponse { ClubPtr club; ClubError status{}; FIELDS(club, status) };
struct JoinResponse { ClubPtr club; Ranking clubRanking; FIELDS(club, clubRanking) };
struct ClubsResult { bool success = false; FIELDS(success) };

// ---- Over HTTP --------------------------------------------------------------------------------------------------------------
struct SearchResponse { std::vector<RankingClub> clubs; FIELDS(clubs) };
struct RankingResponse {
    int seasonNumber = 0;
    Ranking currentClub;                              // the player's own
    std::vector<RankingClub> clubs;
    FIELDS(seasonNumber, currentClub, clubs)
};
template<class T> struct ClubsHttpResponse { T results; FIELDS(results) };

// ---- Without asking: over the socket ----------------------------------------------------------------------------------------
ENUM(ENotificationType, Connection, Message, Messages, Update, Deleted, Promoted, Demoted, Kicked, Request, Requests, Accepted, Rejected,
    Scored)

struct ConnectionNotification {                       // how everything stands
    User user;                                        // with his whole club
    RolesModel rolesModel;
    SeasonInfo seasonInfo;
    std::vector<UserApplication> sentApplications;
    std::vector<ClubApplication> clubApplications;
    FIELDS(user, rolesModel, seasonInfo, sentApplications, clubApplications)
};
struct MessageNotification : Message { FIELDS(BASE(Message)) };
struct MessagesNotification { std::vector<Message> messages; FIELDS(messages) };     // all that are kept
struct UpdateNotification : Club { FIELDS(BASE(Club)) };
struct DeletedNotification : Club { FIELDS(BASE(Club)) };
struct PromotedNotification : RoleModel { FIELDS(BASE(RoleModel)) };                 // the player's new role
struct DemotedNotification : RoleModel { FIELDS(BASE(RoleModel)) };
struct KickedNotification { std::string clubName; FIELDS(clubName) };
struct RequestNotification : ClubApplication { FIELDS(BASE(ClubApplication)) };
struct RequestsNotification { std::vector<ClubApplication> applications; FIELDS(applications) };
struct AcceptedNotification : Club { FIELDS(BASE(Club)) };
struct RejectedNotification { int64_t clubId = 0; FIELDS(clubId) };
struct ScoredNotification {
    int64_t memberId = 0;
    float points = 0, clubPoints = 0;
    Ranking clubRanking;
    FIELDS(memberId, points, clubPoints, clubRanking)
};

}  // namespace game
