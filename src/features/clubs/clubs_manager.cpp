/*
 * Keeps what the game knows of the player's club and tells listeners when it changes. All state is
 * in one ClubsSession, which the static functions of ClubsManager read and change. It is fed by
 * the answer to the login, by notifications from the web socket, and by callers who bring the
 * results of their own requests. Initialize() must come first, as it sets the account and the API;
 * EnsureInitialized() then prepares the socket and logs in, and EnsureConnected() retries what
 * failed. Answers may arrive after the account or club has changed, so most are checked against
 * both before they count.
 */
#include "features/clubs/clubs_manager.h"

#include "backend/titledata/datasets.h"
#include "career/player_standing.h"
#include "features/clubs/clubs_web_socket.h"
#include "foundation/feature_manager.h"
#include "foundation/singleton.h"
#include "model/localized.h"

namespace game {

// Runs after each successful start of the server, so Initialize() has to cope with being called
// again, for the same player or another.
ENGINE_AT_START((IServer::InitializationSuccess.Add(nullptr,
                     [] {
                         if (auto server = ServerPlayFab::current()) ClubsManager::Initialize(*server);
                     }),
    true))

namespace {
// seconds
constexpr double RECONNECT_INTERVAL = 30, RECONNECT_DELAY_MIN = 10, RECONNECT_DELAY_MAX = 300, STABLE_CONNECTION = 60, LOGIN_TIMEOUT = 60;
// A token is renewed once it is older than 47 hours, or earlier if the service refuses it. One
// younger than ten minutes is kept even then, so that refusals can't cause a login at each
// attempt.
constexpr double TOKEN_MAX_AGE = 47 * 3600, TOKEN_REFRESH_MIN_AGE = 10 * 60;
// Keeps the shift in HandleDisconnected() small: 10 * (1 << 8) is 2560, far from overflowing an
// int.
constexpr int MOST_FAILURES = 8;
constexpr size_t MOST_MESSAGES = 500;                 // a page shows fewer; who writes more pushes the oldest out

// Only the age of the token is measured with this. Waits and timeouts go by Time::real.
double UtcSeconds() { return DateTime::UtcNow().Unix(); }

// Everything that the static functions stand on. Lives as long as the game.
class ClubsSession : public Singleton<ClubsSession> {
public:
    // All that belongs to one player sits in this struct, so that Stop() can forget it with a
    // single assignment. A new field about the player should go here as well.
    struct Data {
        User user;
        ClubPtr club;
        RolesModel roles;
        SeasonInfo seasons;
        std::vector<RankingClub> searches;
        // What the player has sent to clubs. The requests below go the other way: players who ask
        // to join his club.
        std::vector<UserApplication> applications;
        std::vector<ClubApplication> requests;
        std::vector<Message> messages;
        std::string newClub;                          // has taken him, and he hasn't read it yet
    } data;
    bool hasData = false;                             // the service has told who the player is
    std::string playerId;                             // of the account that all of this belongs to
    // Null until Initialize() has run, and made anew by it each time.
    std::shared_ptr<ClubsAPI> api;
    // Exists only between Start() and Stop(); outside of that, ClubsManager::HTTP() gives null.
    Ref<ClubsHttp> http;
    EventsManager notifications;

    void Start();
    void Stop();                                      // another player has logged in
    void EnsureConnected();
    void RequestFullClub();
    void AskAnew();
    void Translate();                                 // what made-up clubs say about themselves
    void UpdateClub(ClubPtr club);
    void TellClub();                                  // with the player as he is now
    void Act(ClubPtr club);                           // the player has come, gone, or changed it
    void UpdateRanking(const Ranking& ranking);
    void UpdateConnection();

private:
    bool IsWanted() const { return data.club || !data.applications.empty(); }        // is there anything to hear?
    // Three reasons not to open the line at once: a timer already runs for this very socket, a new
    // token is on its way, or the service has refused the socket, which the same token wouldn't
    // change.
    bool IsReconnectPending() const {
        return (m_web && m_reconnectScheduledOn == m_web) || m_tokenRefreshPending || (m_web && m_web->IsRejected());
    }
    void CloseWebSocket();
    void InitializeWebSocket();
    void ReconnectWebSocket();
    void TryReconnect();
    void ReconnectWhenDue();
    void StartLogin();
    void RefreshToken();
    void HandleLogin(const LoginResponse& login);
    void TakeToken(const std::string& token);
    void TakeRolesAndSeasons(RolesModel roles, SeasonInfo seasons);
    void TakeRole(const RoleModel& role);

    void HandleConnected();
    void HandleDisconnected();
    void HandleConnection(const ConnectionNotification& all);
    void HandleMessage(const MessageNotification& message);
    void HandleMessages(const MessagesNotification& history);
    void HandleUpdate(const UpdateNotification& club) { ClubsManager::RefreshClub(club); }
    void HandleDeleted(const DeletedNotification&) { UpdateClub(nullptr); }
    void HandlePromoted(const PromotedNotification& role) { TakeRole(role); }
    void HandleDemoted(const DemotedNotification& role);
    void HandleKicked(const KickedNotification& kicked);
    void HandleRequest(const RequestNotification& request);
    void HandleRequests(const RequestsNotification& requests);
    void HandleAccepted(const AcceptedNotification& club);
    void HandleRejected(const RejectedNotification& rejected);
    void HandleScored(const ScoredNotification& scored);

    // The second one is the socket whose loss has started a timer. Comparing it with m_web tells
    // whether that timer is about the present line.
    Ref<ClubsWebSocket> m_web, m_reconnectScheduledOn;
    double m_lastReconnectAt = 0, m_webConnectedAt = 0;                  // on the clock that runs on in a pause; 0: never
    int m_reconnectFailures = 0;
    std::string m_token;
    double m_tokenReceivedAt = 0;                     // UTC
    bool m_tokenRefreshPending = false, m_loginPending = false, m_fullClubRequestPending = false;
    bool m_hasActed = false;                          // since the line was asked for: its first words may be older than that
    double m_tokenRefreshStartedAt = 0, m_loginStartedAt = 0;
    // The number of the latest login. An answer with a lower one may not end the waiting for the
    // newer.
    int m_loginAttempt = 0;
};
ClubsSession& Session() { return ClubsSession::Instance(); }
ENGINE_AT_START((Texts::changed.Add(nullptr, [] { Session().Translate(); }), true))
ENGINE_AT_START((PlayerStanding::LevelUpdated.Add(nullptr, [](int, int) { if (Session().data.club) Session().TellClub(); }), true))

void LogFailure(const BackendError& error) {
    // The name in the text is fixed, so a failed renewal of the token is logged as HandleLogin,
    // too.
    LogError(Format("[ClubsManager] {0} failed.\n{1}:{2}", "HandleLogin", error.CodeName(), error.message));
}
// No club counts as 0, so having none before and after compares as equal.
int64_t IdOf(const ClubPtr& club) { return club ? club->id : 0; }
// Makes a new node at each call and doesn't look for an old one. Whoever calls it must have
// destroyed the former, as CloseWebSocket() and Stop() do.
template<class T> T& Lasting(const char* name) {
    auto& node = Node::Make(name);
    node.KeepAcrossLoads();
    return node.Add<T>();
}

// ---- Who the player is ------------------------------------------------------------------------------------------------------
void ClubsSession::Start() {
    // May be called as often as one likes: once a socket exists, nothing happens. Before
    // Initialize() there is no API, and it does nothing either.
    if (!FeatureManager::HasClubs || m_web || !api) return;
    http = &Lasting<ClubsHttp>("ClubsHttp (Instance)");
    // Before the login, because HandleLogin() gives the token to this socket and
    // UpdateConnection() does nothing without one.
    InitializeWebSocket();
    StartLogin();
}
void ClubsSession::Stop() {
    CloseWebSocket();
    if (http) http->node->Destroy();
    http = nullptr;
    data = {};
    hasData = m_tokenRefreshPending = m_loginPending = m_fullClubRequestPending = false;
    m_token.clear();
    m_lastReconnectAt = m_webConnectedAt = 0;
    m_reconnectFailures = 0;
    ++m_loginAttempt;                                 // an answer that is still under way was for somebody else
}

// The attempt's number guards only the pending flag. If attempt 1 is given up after 60 seconds and
// attempt 2 begins, a late answer to 1 is still used, while 2 stays pending; the answer to 2 then
// finds hasData set and is ignored.
void ClubsSession::StartLogin() {
    const int attempt = ++m_loginAttempt;
    m_loginPending = true;
    m_loginStartedAt = Time::real;
    const std::string player = playerId;
    api->Login({this, [=, this](const LoginResponse& login) {
        if (attempt == m_loginAttempt) m_loginPending = false;
        if (!hasData && player == playerId) HandleLogin(login);
    }}, {this, [=, this](const BackendError& error) {
        if (attempt == m_loginAttempt) m_loginPending = false;
        LogFailure(error);
    }});
}
void ClubsSession::HandleLogin(const LoginResponse& login) {
    // The token goes first: the applications and the club below may open the line at once, and it
    // needs the token for that.
    TakeToken(login.token);
    if (m_web) m_web->SetToken(m_token);
    hasData = true;
    data.user = login.info.user ? AsUser(*login.info.user) : User();
    TakeRolesAndSeasons(login.info.rolesModel, login.info.seasonInfo);
    if (auto tables = Datasets::current(); tables && tables->clubSettingsData) tables->clubSettingsData->SetFallback(login.info.clubsModel);
    // Must stand before UpdateClub(), which clears the applications of a player who has a club.
    // The other way round they would come back beside it.
    ClubsManager::UpdateApplications(login.info.sentApplications);
    UpdateClub(login.info.club ? AsClub(*login.info.club) : nullptr);
}
void ClubsSession::TakeToken(const std::string& token) {
    m_token = token;
    m_tokenReceivedAt = UtcSeconds();
}
// Sorted once here, so that RoleModels() and Seasons() can hand them out in order of rank and
// number.
void ClubsSession::TakeRolesAndSeasons(RolesModel roles, SeasonInfo seasons) {
    std::ranges::sort(roles.roles, {}, &RoleModel::rank);
    std::ranges::sort(seasons.seasons, {}, &Season::seasonNumber);
    data.roles = std::move(roles);
    data.seasons = std::move(seasons);
}

// A login that only renews the token.
void ClubsSession::RefreshToken() {
    // A renewal that has brought no answer for 60 seconds counts as lost, and another may begin.
    if (!api || (m_tokenRefreshPending && Time::real - m_tokenRefreshStartedAt < LOGIN_TIMEOUT)) return;
    m_tokenRefreshPending = true;
    m_tokenRefreshStartedAt = Time::real;
    const std::string player = playerId;
    api->Login({this, [=, this](const LoginResponse& login) {
        if (player != playerId) return;
        // Has to be cleared before ReconnectWebSocket(): while it is set, IsReconnectPending()
        // holds and the new socket wouldn't be opened.
        m_tokenRefreshPending = false;
        if (login.token.empty()) return;
        TakeToken(login.token);
        // A line that stands or is just opening is left alone; the new token then waits for the
        // next reconnect.
        if (m_web && !m_web->IsConnected() && !m_web->IsConnecting()) ReconnectWebSocket();
    }}, {this, [this](const BackendError& error) {
        m_tokenRefreshPending = false;
        LogFailure(error);
    }});
}

// ---- The line ---------------------------------------------------------------------------------------------------------------
void ClubsSession::CloseWebSocket() {
    if (!m_web) return;
    m_web->Close();
    m_web->node->Destroy();
    // Both are forgotten together, so no reconnect counts as scheduled for the socket that
    // follows.
    m_web = m_reconnectScheduledOn = nullptr;
}
void ClubsSession::InitializeWebSocket() {
    CloseWebSocket();
    m_web = &Lasting<ClubsWebSocket>("ClubsWebSocket (Instance)");
    m_web->Open();                                    // before anybody listens: it forgets all listeners
    m_web->Connected.Add(this, &ClubsSession::HandleConnected);
    m_web->Disconnected.Add(this, &ClubsSession::HandleDisconnected);
    using enum ENotificationType;
    // T is read from the handler's parameter, so the type that a message is parsed into can't
    // differ from the one its handler takes.
    auto on = [this]<class T>(ENotificationType code, void (ClubsSession::*handler)(const T&)) {
        m_web->SetListener<T>(int(code), {this, handler});
    };
    on(Connection, &ClubsSession::HandleConnection);
    on(ENotificationType::Message, &ClubsSession::HandleMessage);
    on(Messages, &ClubsSession::HandleMessages);
    on(Update, &ClubsSession::HandleUpdate);
    on(Deleted, &ClubsSession::HandleDeleted);
    on(Promoted, &ClubsSession::HandlePromoted);
    on(Demoted, &ClubsSession::HandleDemoted);
    on(Kicked, &ClubsSession::HandleKicked);
    on(Request, &ClubsSession::HandleRequest);
    on(Requests, &ClubsSession::HandleRequests);
    on(Accepted, &ClubsSession::HandleAccepted);
    on(Rejected, &ClubsSession::HandleRejected);
    on(Scored, &ClubsSession::HandleScored);
}
// Starts over with a fresh socket, so that a refusal of the old one no longer blocks
// UpdateConnection(). The token must be set before that call, since it may open the line.
void ClubsSession::ReconnectWebSocket() {
    InitializeWebSocket();
    m_web->SetToken(m_token);
    UpdateConnection();
}

// The line is open as long as there is something to hear.
void ClubsSession::UpdateConnection() {
    // Called after each change of the club or the applications, for these two decide whether the
    // line is wanted. A line still opening isn't closed here but in HandleConnected().
    if (!m_web) return;
    if (!IsWanted()) { if (m_web->IsConnected()) m_web->SetDisconnected(); }
    else if (!m_web->IsConnected() && !IsReconnectPending()) {
        // From here on only what the player does after asking counts. If the line is already
        // opening, the flag stays, as he may have acted since then.
        if (!m_web->IsConnecting()) m_hasActed = false;
        m_web->SetConnected();
    }
}
void ClubsSession::HandleConnected() {
    m_webConnectedAt = Time::real;
    if (!IsWanted()) m_web->SetDisconnected();         // he has left while it opened
}

// Each time it is lost again the wait doubles, until it once held for a minute. Chance keeps thousands of games from coming back at once.
void ClubsSession::HandleDisconnected() {
    // A second report about the same socket is dropped; otherwise it would double the wait again
    // and start another timer.
    if (!m_web || m_reconnectScheduledOn == m_web) return;
    // Reset at once, so that a next attempt which never connects isn't taken for one that held
    // long.
    const double connectedAt = std::exchange(m_webConnectedAt, 0);
    if (!hasData || !IsWanted()) return;
    if (connectedAt > 0 && Time::real - connectedAt >= STABLE_CONNECTION) m_reconnectFailures = 0;
    // The waits are 10, 20, 40, 80 and 160 seconds, then 300, since 320 is cut off. Chance makes 5
    // to 15 seconds of the first and 150 to 450 of the longest.
    const double base = std::min(RECONNECT_DELAY_MIN * (1 << m_reconnectFailures), RECONNECT_DELAY_MAX);
    m_reconnectFailures = std::min(m_reconnectFailures + 1, MOST_FAILURES);
    m_reconnectScheduledOn = m_web;
    World::Get().After(base * Random::Shared().Range(0.5f, 1.5f), m_web.Get(), [this] { ReconnectWhenDue(); }, Clock::Real);
}
void ClubsSession::ReconnectWhenDue() {
    // The first wait can be as short as 5 seconds, but two attempts must lie 30 apart. If it is
    // too early, this asks again each second.
    if (m_lastReconnectAt > 0 && Time::real - m_lastReconnectAt < RECONNECT_INTERVAL)
        return World::Get().After(1, m_web.Get(), [this] { ReconnectWhenDue(); }, Clock::Real);
    // Cleared even if no attempt follows, or UpdateConnection() would go on waiting for a timer
    // that has run out.
    m_reconnectScheduledOn = nullptr;
    // Without focus nothing is tried and no new timer starts; a later EnsureConnected() or
    // UpdateConnection() takes it up.
    if (App::HasFocus()) TryReconnect();
}
void ClubsSession::TryReconnect() {
    if (!m_web || m_token.empty() || m_web->IsConnected() || m_web->IsConnecting() || !IsWanted()) return;
    // Checked here as well, because EnsureConnected() comes this way without any timer.
    if (m_lastReconnectAt > 0 && Time::real - m_lastReconnectAt < RECONNECT_INTERVAL) return;
    m_lastReconnectAt = Time::real;
    const double age = UtcSeconds() - m_tokenReceivedAt;
    // Refused after 5 minutes: the same token is tried again. Refused after 11 minutes, or 48
    // hours old: a new login comes first, and RefreshToken() reconnects once it has the token.
    if ((m_web->IsRejected() || age > TOKEN_MAX_AGE) && age > TOKEN_REFRESH_MIN_AGE) {
        LogWarning("[ClubsManager] Clubs websocket token refused or expired; logging in again.");
        RefreshToken();
    } else {
        LogInfo("[ClubsManager] Clubs websocket not connected; reconnecting.");
        ReconnectWebSocket();
    }
}
// Without a login there is nothing to connect for, so that is repeated first; with one, only the
// line is looked after. A login under way for over 60 seconds is given up.
void ClubsSession::EnsureConnected() {
    if (!m_web) return;
    if (hasData) return TryReconnect();
    if (!api || (m_loginPending && Time::real - m_loginStartedAt <= LOGIN_TIMEOUT)) return;
    LogInfo("[ClubsManager] Clubs login missing; retrying.");
    StartLogin();
}

// ---- What is known ----------------------------------------------------------------------------------------------------------
void ClubsSession::UpdateClub(ClubPtr club) {
    data.club = std::move(club);
    // A member has no open applications, and without a club its messages and requests are
    // nobody's. This must be settled before UpdateConnection(), which looks at the club and the
    // applications.
    if (data.club) data.applications.clear();
    else data.messages.clear(), data.requests.clear();
    UpdateConnection();
    TellClub();
}
// The game knows first how far he has come: the service notes it when he logs in.
void ClubsSession::TellClub() {
    auto player = PlayerStanding::Current();
    // Points into data.club itself, so the level and rank set below are what listeners see. It is
    // null without a club.
    auto* member = ClubsManager::GetMember();
    if (player && member) {
        member->level = player->Level();
        member->rank = player->Rank();
    }
    // Sent without a club, too: a null pointer tells listeners that he has none. The copy keeps
    // the club alive even if one of them replaces data.club meanwhile.
    notifications.Handle(ClubPtr(data.club));
}
void ClubsSession::Act(ClubPtr club) {
    // Set before UpdateClub(), which may clear it again: if the line is asked for only now, its
    // first words will already know of this act.
    m_hasActed = true;
    UpdateClub(std::move(club));
}
void ClubsSession::UpdateRanking(const Ranking& ranking) {
    data.seasons.ranking = ranking;
    notifications.Handle(Ranking(ranking));
}
void ClubsSession::RequestFullClub() {
    // DataReady() is also true for a player without a club, so this asks only when there is a club
    // and its members are missing.
    if (!ClubsManager::Enabled() || ClubsManager::DataReady() || !api || m_fullClubRequestPending) return;
    m_fullClubRequestPending = true;
    const std::string player = playerId;
    api->UpdateUser({this, [=, this](const User& user) {
        // The pending flag is left alone here: Stop() has already reset it, and by now it may
        // belong to the new player's request.
        if (player != playerId) return;
        m_fullClubRequestPending = false;
        if (!user.club || !user.club->HasMembers()) return LogWarning("[ClubsManager] RequestFullClub returned no full club.");
        if (!data.club || data.club->id != user.club->id || data.club->HasMembers()) return;             // it came meanwhile, or is gone
        if (data.user.id == user.id) data.user = user;
        UpdateClub(user.club);
    }}, {this, [this](const BackendError& error) {
        m_fullClubRequestPending = false;
        LogWarning(Format("[{0}] {1} failed. {2}:{3}", "ClubsManager", "RequestFullClub", error.CodeName(), error.message));
    }});
}

// Takes whatever the service says, even that there is no club. If he had club 7 when asking and
// has left it since, 0 differs from 7 and the answer is dropped.
void ClubsSession::AskAnew() {
    if (!hasData || !api) return;
    const std::string player = playerId;
    const int64_t known = IdOf(data.club);
    api->UpdateUser({this, [=, this](const User& user) {
        const bool isOld = player != playerId || IdOf(data.club) != known;           // he has left or joined one meanwhile
        if (!isOld) UpdateClub(user.club);
    }});
}

void ClubsSession::Translate() {
    data.searches.clear();                            // its page searches anew
    if (!data.club || !api) return;
    const std::string player = playerId;
    api->UpdateUser({this, [=, this](const User& user) {
        if (player != playerId || !data.club || !user.club || user.club->id != data.club->id) return;
        // Only the two texts are taken over, so points, roles and members that changed while the
        // answer was on its way stay as they are.
        data.club->description = user.club->description;
        data.club->announcement = user.club->announcement;
        notifications.Handle(ClubPtr(data.club));
    }});
}

// ---- What the service tells -------------------------------------------------------------------------------------------------
void ClubsSession::HandleConnection(const ConnectionNotification& all) {
    hasData = true;
    data.user = all.user;
    TakeRolesAndSeasons(all.rolesModel, all.seasonInfo);
    // For example, he has joined club 7 while the line opened, and the service still reports none:
    // 0 isn't 7, so club, requests and applications stay. The user, roles and seasons above are
    // taken in any case.
    if (m_hasActed && IdOf(all.user.club) != IdOf(data.club)) return;    // he knows better where he is now
    data.requests = all.clubApplications;
    std::ranges::stable_sort(data.requests, {}, &ClubApplication::createdAt);
    // Before UpdateClub() for the same reason as at the login: with a club it empties this list.
    ClubsManager::UpdateApplications(all.sentApplications);
    const bool isOlder = m_hasActed && data.club && data.club->HasMembers();         // than what he has just written about it
    UpdateClub(isOlder ? data.club : all.user.club);
}
void ClubsSession::HandleMessage(const MessageNotification& message) {
    auto& all = data.messages;
    if (!data.club) return;
    if (std::ranges::find(all, message.id, &Message::id) != all.end()) return;       // it came with the history
    // The list stays sorted by time, so a late message goes to its place and not to the end; of
    // two with equal times the newcomer stands second. The search counts on HandleMessages()
    // having sorted the history.
    all.insert(std::ranges::upper_bound(all, message.postedAt, {}, &Message::postedAt), message);
    if (all.size() > MOST_MESSAGES) all.erase(all.begin());
    // Passed on as a plain Message, not as the type that came over the line.
    notifications.Handle<Message>(message);
}
void ClubsSession::HandleMessages(const MessagesNotification& history) {
    data.messages = history.messages;
    std::ranges::stable_sort(data.messages, {}, &Message::postedAt);
    // The history counts as read. Only what HandleMessage() adds afterwards can show up as unseen.
    ClubsManager::MarkSeenMessages();
    notifications.Handle(std::vector(data.messages));
}
void ClubsSession::TakeRole(const RoleModel& role) {
    // Changes the member inside the present club, so whoever holds the same ClubPtr sees the new
    // role as well.
    if (auto* member = ClubsManager::GetMember()) member->role = role.Role();
    notifications.Handle(ClubPtr(data.club));
}
void ClubsSession::HandleDemoted(const DemotedNotification& role) {
    data.requests.clear();                            // no longer his business
    TakeRole(role);
}
void ClubsSession::HandleKicked(const KickedNotification& kicked) {
    // The club is gone before listeners hear of the kick, so a page that then asks for it finds
    // none.
    UpdateClub(nullptr);
    notifications.Handle(kicked);
}
void ClubsSession::HandleRequest(const RequestNotification& request) {
    // Listeners get this one application alone, while HandleRequests() and AppendRequest() send
    // the whole list.
    data.requests.push_back(request);
    notifications.Handle<ClubApplication>(request);
}
void ClubsSession::HandleRequests(const RequestsNotification& requests) {
    data.requests = requests.applications;
    notifications.Handle(std::vector(data.requests));
}
void ClubsSession::HandleAccepted(const AcceptedNotification& club) {
    // Goes past Act(), since the service speaks here and not the player. As he has a club now, his
    // other applications are cleared.
    UpdateClub(std::make_shared<Club>(club));
    data.newClub = club.name;
    notifications.Handle(club);
}
void ClubsSession::HandleRejected(const RejectedNotification& rejected) {
    // May also close the line, if this was the last application and he has no club.
    ClubsManager::RemoveApplication(rejected.clubId);
    notifications.Handle(std::vector(data.applications));
}
void ClubsSession::HandleScored(const ScoredNotification& scored) {
    UpdateRanking(scored.clubRanking);                // first: whoever shows the club shows its place, too
    if (!data.club) return;
    // The numbers are totals and replace the old ones, so hearing the same score twice does no
    // harm. A member who isn't found is passed over, and the club's points still count.
    if (auto* member = ClubsUtils::FindMember(data.club, scored.memberId)) member->points = scored.points;
    data.club->points = scored.clubPoints;
    notifications.Handle(ClubPtr(data.club));
}
}  // namespace

// ---- For everybody ----------------------------------------------------------------------------------------------------------
bool ClubsManager::FeatureAvailable() { return FeatureManager::HasClubs; }
bool ClubsManager::Enabled() { return FeatureAvailable() && Session().hasData; }
// True also for a player without a club: then there is nothing left to load.
bool ClubsManager::DataReady() { return Enabled() && (!GetClub() || GetClub()->HasMembers()); }

ClubPtr ClubsManager::GetClub() { return Session().data.club; }
const User& ClubsManager::GetUser() { return Session().data.user; }
// The pointer leads into the present club and holds only as long as that object lives. Don't keep
// it beyond UpdateClub() or RefreshClub().
Member* ClubsManager::GetMember() { return ClubsUtils::FindMemberByUserId(GetClub(), GetUser().id); }
const RoleModel& ClubsManager::GetRoleModel() { return ClubsUtils::GetRoleModel(GetMember()); }
const Ranking& ClubsManager::GetRanking() { return Session().data.seasons.ranking; }
const std::vector<RoleModel>& ClubsManager::RoleModels() { return Session().data.roles.roles; }
const std::vector<Season>& ClubsManager::Seasons() { return Session().data.seasons.seasons; }
std::vector<Message>& ClubsManager::Messages() { return Session().data.messages; }
const std::vector<ClubApplication>& ClubsManager::Requests() { return Session().data.requests; }
const std::vector<UserApplication>& ClubsManager::Applications() { return Session().data.applications; }
std::vector<RankingClub>& ClubsManager::Searches() { return Session().data.searches; }
const ClubSettingsData& ClubsManager::Settings() {
    // Stands in until the tables are loaded. It is static because the function returns a
    // reference.
    static const ClubSettingsData usual;
    auto tables = Datasets::current();
    return tables && tables->clubSettingsData ? *tables->clubSettingsData : usual;
}

std::shared_ptr<ClubsAPI> ClubsManager::API() { return Session().api; }
Ref<ClubsHttp> ClubsManager::HTTP() { return Session().http; }
EventsManager& ClubsManager::Notifications() { return Session().notifications; }

void ClubsManager::Initialize(ServerPlayFab& server) {
    auto& session = Session();
    // Happens even when the same player comes back, so listeners have to add themselves again
    // after each Initialize().
    session.notifications.RemoveAllListeners();
    // Only another account ends the session; the same player keeps his club and his line. The new
    // id is set after Stop(), so that late answers for the former player no longer match.
    if (session.playerId != server.GetUserPlayFabId()) session.Stop();
    session.playerId = server.GetUserPlayFabId();
    session.api = std::make_shared<ClubsAPI>(server);
}
void ClubsManager::EnsureInitialized() { Session().Start(); }
void ClubsManager::EnsureConnected() { Session().EnsureConnected(); }
void ClubsManager::RequestFullClub() { Session().RequestFullClub(); }
void ClubsManager::AskAnew() { Session().AskAnew(); }

// For what the player himself has done. It marks him as having acted, which makes
// HandleConnection() doubt older news.
void ClubsManager::UpdateClub(ClubPtr club) { Session().Act(std::move(club)); }
// What was sent before the player left may still be on its way: it must not bring him back.
void ClubsManager::RefreshClub(const Club& club) {
    // Puts a new object in place of the old club. Pointers from GetMember() taken before lead to
    // the former one.
    if (GetClub() && GetClub()->id == club.id) Session().Act(std::make_shared<Club>(club));
}
void ClubsManager::UpdateRanking(const Ranking& ranking) { Session().UpdateRanking(ranking); }
void ClubsManager::AppendApplication(const UserApplication& application) {
    // The first application is reason enough to open the line: its answer comes that way.
    Session().data.applications.push_back(application);
    Session().UpdateConnection();
}
void ClubsManager::RemoveApplication(int64_t clubId) {
    std::erase_if(Session().data.applications, [=](auto& one) { return one.club.id == clubId; });
    Session().UpdateConnection();
}
void ClubsManager::UpdateApplications(std::vector<UserApplication> applications) {
    std::ranges::stable_sort(applications, {}, &UserApplication::createdAt);
    Session().data.applications = std::move(applications);
    Session().UpdateConnection();
}
void ClubsManager::RemoveRequest(const ClubApplication& request) {
    auto& requests = Session().data.requests;
    // The id is copied first, because the request may itself be an element of this list and would
    // be moved over while erasing.
    std::erase_if(requests, [id = request.applicationId](auto& one) { return one.applicationId == id; });
    Notifications().Handle(std::vector(requests));
}
void ClubsManager::AppendRequest(const ClubApplication& request) {
    Session().data.requests.push_back(request);
    Notifications().Handle(std::vector(Requests()));
}

// Gives the name once and empties it, so the news isn't shown again.
std::string ClubsManager::TakeNewClub() { return std::exchange(Session().data.newClub, {}); }
int ClubsManager::CountUnseenRequests() { return int(std::ranges::count(Requests(), false, &ClubApplication::seen)); }
int ClubsManager::CountUnseenMessages() { return int(std::ranges::count(Messages(), false, &Message::seen)); }
// Sets the flags without telling anybody; MarkSeen() is what tells listeners.
void ClubsManager::MarkSeenRequests() { for (auto& request : Session().data.requests) request.seen = true; }
void ClubsManager::MarkSeenMessages() { for (auto& message : Session().data.messages) message.seen = true; }
// Changes no flag itself, so it belongs after MarkSeenRequests() or MarkSeenMessages(): listeners
// who count anew then get the new numbers.
void ClubsManager::MarkSeen() { Notifications().Handle(SeenNotification()); }

}  // namespace game
