#pragma once
#include "features/clubs/clubs_api.h"
#include "features/clubs/clubs_http.h"
#include "features/clubs/clubs_utils.h"
#include "foundation/events_manager.h"

namespace game {

struct SeenNotification { FIELDS() };                 // how much is unseen may have changed

// The player's club, and everything about clubs that the game knows: who is in it, what is said, who wants to join. The service tells all
// changes over its socket; this keeps the line open, and passes them on:
//
//     ClubsManager::Notifications().AddListener<Message>({this, &ClubChat::OnMessage});
//
//     ClubPtr                        the club changed; null: the player has none now
//     Ranking                        its place in the season
//     Message, vector<Message>       somebody wrote; the whole chat came
//     ClubApplication, vector<...>   somebody wants to join; the list of them changed
//     vector<UserApplication>        another club has refused the player
//     AcceptedNotification           ... or took him
//     KickedNotification             the player was removed
//     SeenNotification               count the unseen ones again
class ClubsManager {
public:
    static bool FeatureAvailable();
    static bool Enabled();                            // and the service has answered. All data below are there only then
    static bool DataReady();                          // and the members of the club are known

    // ---- What there is ----------------------------------------------------------------------------------------------------------
    static ClubPtr GetClub();
    static const User& GetUser();
    static Member* GetMember();                       // the player's row in his club; null without one
    static const RoleModel& GetRoleModel();           // what he may do there
    static const Ranking& GetRanking();               // rank 0: none yet
    static const std::vector<RoleModel>& RoleModels();                   // by rank
    static const std::vector<Season>& Seasons();      // the last one, this one and the next
    static std::vector<Message>& Messages();          // the oldest first. The chat adds the player's own lines, which nobody else tells him
    static const std::vector<ClubApplication>& Requests();               // who wants to join the player's club
    static const std::vector<UserApplication>& Applications();           // clubs that the player wants to join
    static std::vector<RankingClub>& Searches();      // what the search has found: kept for its page
    static const ClubSettingsData& Settings();        // prices and limits

    static std::shared_ptr<ClubsAPI> API();           // none before the login
    static Ref<ClubsHttp> HTTP();                     // none before EnsureInitialized
    static EventsManager& Notifications();

    // ---- The line to the service ------------------------------------------------------------------------------------------------
    static void Initialize(ServerPlayFab& server);    // after each login. Forgets all listeners, and everything when another player came
    static void EnsureInitialized();                  // the home page or the clubs page is there: from now on the service is asked
    static void EnsureConnected();                    // the clubs page appears: tries at once what else would wait
    static void RequestFullClub();                    // the members don't come by themselves
    static void AskAnew();                            // on another device he may have joined a club, left his or handed it over

    // ---- What a page knows before the service tells it --------------------------------------------------------------------------
    static void UpdateClub(ClubPtr club);             // null: left
    static void RefreshClub(const Club& club);        // as an answer tells it. Whoever has left it meanwhile stays outside
    static void UpdateRanking(const Ranking& ranking);
    static void AppendApplication(const UserApplication& application);
    static void RemoveApplication(int64_t clubId);
    static void UpdateApplications(std::vector<UserApplication> applications);
    static void RemoveRequest(const ClubApplication& request);
    static void AppendRequest(const ClubApplication& request);           // it could not be answered

    static std::string TakeNewClub();                 // the name of one that has taken him, to whoever tells him; empty: none, or he knows
    static int CountUnseenRequests();
    static int CountUnseenMessages();
    static void MarkSeenRequests();
    static void MarkSeenMessages();
    static void MarkSeen();                           // tells whoever shows how many are unseen
};

}  // namespace game
