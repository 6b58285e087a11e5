#pragma once
#include "backend/clubs/clubs_lines.h"
#include "backend/host/player.h"

namespace game {

// All clubs inside one call of a server function: finds, changes and keeps them, and tells their members. What was changed is stored at its
// end, unless the call is refused.
//     ClubsHost clubs(player);
//     auto& club = clubs.MyClub();
//     clubs.Post(club, EMessageType::ClubEdited, ClubEditedMessage{clubs.Me(club).nickname});
class ClubsHost {
public:
    explicit ClubsHost(HostPlayer& player);
    ~ClubsHost() noexcept(false);
    ClubsHost(const ClubsHost&) = delete;

    HostPlayer& player;                               // who calls
    const int64_t now;
    const std::shared_ptr<const ClubsCatalogue> catalogue;
    const Season season;

    // ---- Finding. A club comes as its members have made it until now ------------------------------------------------------------
    KeptClub* FindAny(int64_t id);                    // null: there is none, or no longer
    KeptClub& Find(int64_t id);                       // refuses then
    KeptClub* FindMine();                             // null: the player is in none
    KeptClub& MyClub();                               // refuses then
    KeptMember& Me(KeptClub& club) { return *club.FindAccount(player.id); }
    KeptMember& Other(KeptClub& club, int64_t memberId);                 // refuses who is not there, or not below the player
    KeptClub& Found(KeptClub club);                   // a new one
    bool IsNameTaken(const std::string& name);
    static ClubsCatalogue::Kept AllKept(HostPlayer& player);
    static int64_t ClubOf(HostPlayer& player, const std::string& account);           // 0: none

    // ---- Rights -----------------------------------------------------------------------------------------------------------------
    static const RolesModel& Roles();
    static const RoleModel& RightsOf(ClubRole role) { return Roles().roles[size_t(role)]; }
    void Need(KeptClub& club, bool RoleModel::* right);                  // refuses whoever hasn't it

    // ---- Coming and going -------------------------------------------------------------------------------------------------------
    ClubPerson Self();                                // the player, as others see him
    static bool IsFull(const KeptClub& club) { return int(club.members.size()) >= ClubsModel().maxMembers; }
    KeptMember& Admit(KeptClub& club, const ClubPerson& who, ClubRole role = ClubRole::MEMBER);
    void Appoint(KeptClub& club, KeptMember& member, ClubRole role);     // and tells him what he may see from now on
    void Dismiss(KeptClub& club, int64_t memberId);   // the last one takes the club with him; a leader hands it over
    void Delete(KeptClub& club);
    UserApplication Ask(KeptClub& club);
    void AnswerRequest(KeptClub& club, int64_t request, std::string approver);   // no approver: refused
    std::vector<UserApplication> Applications();

    // ---- Telling ----------------------------------------------------------------------------------------------------------------
    template<class T> void Post(KeptClub& club, EMessageType type, const T& content, const std::string& butNot = {}, int64_t at = 0) {
        Post(club, Message{.content = Json(content), .postedAt = at ? at : now, .messageCode = type}, butNot);
    }
    // but the player
    template<class T> void TellMembers(KeptClub& club, ENotificationType type, const T& what, ClubRole from = ClubRole::MEMBER) {
        for (auto& member : club.members)
            if (member.IsReal() && member.role >= from && member.account != player.id) Tell(member.account, type, what);
    }
    template<class T> void Tell(const std::string& account, ENotificationType type, const T& what) {
        ClubsLines::Instance().Tell(account, type, what, now);
    }
    void TellClub(KeptClub& club) { TellMembers(club, ENotificationType::Update, Show(club)); }
    void TellRequests(KeptClub& club);
    void TellPlace(const KeptClub& club, const KeptMember& member);      // of it in the season, to one of its members
    void TellEverything();                            // to the player, who has just connected

    Club Show(const KeptClub& club) const { return catalogue->Show(club, season, now); }
    Member Show(const KeptMember& member) const { return catalogue->Show(member, season, now); }
    User Show(const KeptRequest& request) const { return catalogue->Show(request, now); }
    User ShowMe();                                    // with the whole club
    SeasonInfo ShowSeasons();
    Ranking PlaceOf(const KeptClub& club);

private:
    void Post(KeptClub& club, Message message, const std::string& butNot);
    void Withdraw(const std::string& account);        // all his applications
    void Save();

    struct Loaded { KeptClub club; std::string text; };                  // as it was stored
    std::map<int64_t, Loaded> m_loaded;
    const int m_exceptions = std::uncaught_exceptions();
};

}  // namespace game
