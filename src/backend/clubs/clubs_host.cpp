/*
 * Works on clubs on behalf of one HostPlayer: FindAny loads a club into m_loaded the first time it
 * is needed, lets ClubLife catch up with what happened meanwhile, and hands out the same object
 * from then on. Other methods change that object and tell those concerned, and the destructor
 * writes back what has changed unless an exception is under way. Who is in which club and who has
 * asked where is also kept in documents by account, written at once, so Admit, Dismiss, Ask and
 * AnswerRequest must keep both sides in step.
 */
#include "backend/clubs/clubs_host.h"

#include "backend/clubs/club_life.h"
#include "backend/host/store.h"

namespace game {

// The table must list no more than 1000 clubs, or a founded one would take the id of a made-up
// one.
static constexpr int firstFounded = 1001;             // below are those that are made up

// ---- What is stored: clubs, who is in which, and which ones somebody has asked ----------------------------------------------
// Nobody's documents, so a player who begins anew is still in his club.
static constexpr const char* everybody = "clubs";
static std::optional<std::string> Read(HostPlayer& player, const std::string& key) {
    auto rows = player.store().Run("SELECT json FROM documents WHERE player = ? AND kind = 'own' AND key = ?", {everybody, key});
    return rows.empty() ? std::nullopt : std::optional(std::move(rows[0][0]));
}
static void Write(HostPlayer& player, const std::string& key, const std::string& json) {
    player.store().Run("INSERT OR REPLACE INTO documents VALUES (?, 'own', ?, ?)", {everybody, key, json});
}
static void Remove(HostPlayer& player, const std::string& key) {
    player.store().Run("DELETE FROM documents WHERE player = ? AND kind = 'own' AND key = ?", {everybody, key});
}
// The blank belongs to the key: AllKept finds clubs by 'club %', and no other key here begins that
// way.
static std::string KeyOf(int64_t club) { return "club " + std::to_string(club); }
static std::string MemberKey(const std::string& account) { return "member " + account; }
static std::string AskedKey(const std::string& account) { return "asked " + account; }
static std::string TakenKey(const std::string& account) { return "taken " + account; }     // by which club, while he was away
static std::vector<int64_t> Asked(HostPlayer& player, const std::string& account) {
    auto text = Read(player, AskedKey(account));
    return text ? ParseJson<std::vector<int64_t>>(*text) : std::vector<int64_t>();
}

ClubsCatalogue::Kept ClubsHost::AllKept(HostPlayer& player) {
    ClubsCatalogue::Kept all;
    for (auto& row :
        player.store().Run("SELECT json FROM documents WHERE player = ? AND kind = 'own' AND key LIKE 'club %'", {everybody})) {
        auto club = ParseJson<KeptClub>(row[0]);
        const int64_t id = club.id;
        all.emplace(id, std::move(club));
    }
    return all;
}
int64_t ClubsHost::ClubOf(HostPlayer& player, const std::string& account) {
    auto club = Read(player, MemberKey(account));
    return club ? std::strtoll(club->c_str(), nullptr, 10) : 0;
}

ClubsHost::ClubsHost(HostPlayer& player) :
    player(player),
    now(player.now),
    catalogue(ClubsLines::Instance().Catalogue(player.titles)),
    season(catalogue->SeasonOf(catalogue->SeasonAt(now))) {}
// While an exception beyond those counted in m_exceptions is on its way, the changes in m_loaded
// are dropped. Destructors are noexcept by default, so without noexcept(false) an exception from
// Save would end the program.
ClubsHost::~ClubsHost() noexcept(false) { if (std::uncaught_exceptions() == m_exceptions) Save(); }

void ClubsHost::Save() {
    for (auto& [id, loaded] : m_loaded) {
        std::string text = ToJson(loaded.club);
        // A club that was only made up or has just been founded has no text yet and is written in
        // any case, so a made-up one is kept from the first time somebody loads it.
        if (text != loaded.text) Write(player, KeyOf(id), text);
        // Where nobody real is or wants to be, nobody would hear of it.
        const auto& club = loaded.club;
        const bool isSeen = club.HasRealMembers() || std::ranges::any_of(club.requests, &KeptRequest::IsReal);
        const auto next = std::ranges::min_element(club.plans, {}, &ClubPlan::due);
        ClubsLines::Instance().Expect(id, isSeen && next != club.plans.end() ? std::optional(next->due) : std::nullopt, now);
    }
}

// ---- Finding ----------------------------------------------------------------------------------------------------------------
KeptClub* ClubsHost::FindAny(int64_t id) {
    if (auto known = m_loaded.find(id); known != m_loaded.end()) return known->second.club.deleted ? nullptr : &known->second.club;
    Loaded loaded;
    // What is stored goes first, so a made-up club that was changed or deleted isn't made anew.
    if (auto text = Read(player, KeyOf(id))) {
        loaded.club = ParseJson<KeptClub>(*text);
        loaded.text = std::move(*text);
    } else if (id >= 1 && id <= catalogue->table.clubs) loaded.club = catalogue->MakeClub(int(id));
    else return nullptr;

    // It goes into m_loaded before anything happens to it, so that Dismiss and ClubLife, should
    // they lead back here, find this object and don't load a second one. References are in use
    // while more clubs are loaded, so m_loaded has to keep its elements in place.
    KeptClub& club = m_loaded.emplace(id, std::move(loaded)).first->second.club;
    if (club.deleted) return nullptr;
    constexpr int today = 8 * 3600;
    const bool isNew = !club.season;                  // until now it was only made up: whoever comes finds some talk of today
    if (isNew) club.season = season.seasonNumber;
    // Goes over a copy because Dismiss erases from club.members. It may also delete the whole club
    // when nobody is left, hence the checks below.
    for (auto members = club.members; auto& member : members)            // an account may have been deleted meanwhile
        if (member.IsReal() && player.store().Run("SELECT 1 FROM accounts WHERE player = ?", {member.account}).empty())
            Dismiss(club, member.id);
    if (!club.deleted) ClubLife(*this, club).GoOn(isNew ? now - today : now);
    return club.deleted ? nullptr : &club;
}
KeptClub& ClubsHost::Find(int64_t id) {
    KeptClub* club = FindAny(id);
    // The next line relies on Refuse not returning, here and in the methods below.
    if (!club) player.Refuse("there is no such club");
    return *club;
}
KeptClub* ClubsHost::FindMine() {
    const int64_t id = ClubOf(player, player.id);
    KeptClub* club = id ? FindAny(id) : nullptr;
    return club && club->FindAccount(player.id) ? club : nullptr;
}
KeptClub& ClubsHost::MyClub() {
    KeptClub* club = FindMine();
    if (!club) player.Refuse("the player is in no club");
    return *club;
}
KeptMember& ClubsHost::Other(KeptClub& club, int64_t memberId) {
    KeptMember* member = club.Find(memberId);
    if (!member) player.Refuse("there is no such member");
    // Equals are refused too, so nobody can do this to himself, officers can't touch each other,
    // and the leader is out of reach.
    if (member->role >= Me(club).role) player.Refuse("only who stands below");
    return *member;
}
KeptClub& ClubsHost::Found(KeptClub club) {
    const auto last = Read(player, "last");
    // The first club founded gets 1001, the next 1002. Deleting a club doesn't free its id.
    club.id = last ? std::strtoll(last->c_str(), nullptr, 10) + 1 : firstFounded;
    Write(player, "last", std::to_string(club.id));
    // Each club has a million ids of its own, as in MakeClub: club 1001 starts with 1,001,000,001.
    club.lastId = club.id * 1'000'000;
    // With a season of 0, FindAny would take it for a made-up club that is seen for the first
    // time.
    club.season = season.seasonNumber;
    const int64_t id = club.id;
    return m_loaded.emplace(id, Loaded{std::move(club), {}}).first->second.club;
}
bool ClubsHost::IsNameTaken(const std::string& name) {
    const auto kept = AllKept(player);
    for (auto& [id, club] : kept) if (!club.deleted && EqualAnyCase(club.name, name)) return true;
    // A made-up club that is kept counts by its stored name only, so its first name is free once
    // it has been changed.
    for (int number = 1; number <= catalogue->table.clubs; ++number)
        if (!kept.contains(number) && EqualAnyCase(catalogue->MakeClub(number).name, name)) return true;
    return false;
}

// ---- Rights -----------------------------------------------------------------------------------------------------------------
const RolesModel& ClubsHost::Roles() {
    static const RolesModel roles{{{.rank = int(ClubRole::MEMBER)},
        {.rank = int(ClubRole::OFFICER), .canWriteAnnouncements = true, .canResolveRequests = true, .canRemoveMembers = true},
        {.rank = int(ClubRole::LEADER),
            .canWriteAnnouncements = true,
            .canResolveRequests = true,
            .canRemoveMembers = true,
            .canChangeRoles = true,
            .canEditClub = true}}};
    return roles;
}
// right points to one of the bool members, such as &RoleModel::canEditClub, and .* reads it from
// the rights of the player's role.
void ClubsHost::Need(KeptClub& club, bool RoleModel::* right) {
    if (!(RightsOf(Me(club).role).*right)) player.Refuse("the player's role doesn't allow that");
}

// ---- Coming and going -------------------------------------------------------------------------------------------------------
ClubPerson ClubsHost::Self() {
    const auto account = player.store().Run("SELECT id, name, avatar FROM accounts WHERE player = ?", {player.id});
    if (account.empty()) player.Refuse("there is no such account");
    const int64_t id = std::stoll(account[0][0]);
    return {.account = player.id,
        .userId = id,
        .nickname = account[0][1].empty() ? "Guest" + account[0][0] : account[0][1],
        .avatarUrl = account[0][2],
        .rank = player.titles.GetRankByLevel(player.Level()),
        .level = player.Level(),
        .lastLogin = now};
}
KeptMember& ClubsHost::Admit(KeptClub& club, const ClubPerson& who, ClubRole role) {
    if (who.IsReal()) {
        // A member has no open requests, so those at other clubs go first. Then his own document
        // names the club, which is where FindMine starts from.
        Withdraw(who.account);
        Write(player, MemberKey(who.account), std::to_string(club.id));
    }
    KeptMember member{who};
    member.id = ++club.lastId;
    member.role = role;
    member.joinedAt = now;
    return club.members.emplace_back(member);
}
void ClubsHost::Dismiss(KeptClub& club, int64_t memberId) {
    // A copy, as he is still needed after he is erased. memberId has to be in the club.
    const KeptMember gone = *club.Find(memberId);
    // His hours of this season stay with the club, so PointsOf doesn't fall when he goes.
    club.pointsOfLeavers += Show(gone).points;
    std::erase_if(club.members, [=](auto& member) { return member.id == memberId; });
    std::erase_if(club.plans, [=](auto& plan) { return plan.who == memberId; });
    if (gone.IsReal()) Remove(player, MemberKey(gone.account));
    if (club.members.empty()) return Delete(club);
    if (gone.role != ClubRole::LEADER) return;

    auto& heir = HeirOf(club.members);
    Appoint(club, heir, ClubRole::LEADER);
    Post(club, EMessageType::NewLeader, NewLeaderMessage{Show(gone).nickname, Show(heir).nickname, true});
}
void ClubsHost::Delete(KeptClub& club) {
    // Told first, while there is still a list of members to tell.
    TellMembers(club, ENotificationType::Deleted, Show(club));
    for (auto& member : club.members) if (member.IsReal()) Remove(player, MemberKey(member.account));
    // An empty approver means no. The copy is needed because AnswerRequest erases from
    // club.requests.
    for (auto requests = club.requests; auto& request : requests) AnswerRequest(club, request.id, {});
    // Only a marked shell stays. It keeps FindAny and Places from making up the club of this
    // number again, and references to the object stay good.
    club = KeptClub{.id = club.id, .deleted = true, .lastId = club.lastId};
}

UserApplication ClubsHost::Ask(KeptClub& club) {
    KeptRequest request{Self()};
    request.id = ++club.lastId;
    request.createdAt = now;
    for (auto& airport : *player.StatAirports) request.hours += float(airport.FlightTime) / 3600;
    club.requests.push_back(request);
    auto asked = Asked(player, player.id);
    asked.push_back(club.id);
    // The request is noted on both sides, at the club and under the player's account; Withdraw and
    // Applications start from the latter.
    Write(player, AskedKey(player.id), ToJson(asked));
    TellMembers(club, ENotificationType::Request, ClubApplication{request.id, Show(request), now}, ClubRole::OFFICER);
    // Comes after the request is in club.requests, as only its id is handed over.
    ClubLife(*this, club).Consider(request.id);
    return {request.id, {club.id, club.name}, now};
}
void ClubsHost::AnswerRequest(KeptClub& club, int64_t id, std::string approver) {
    const auto found = std::ranges::find(club.requests, id, &KeptRequest::id);
    // Copied, then erased before Admit: with the club also gone from his asked list, Withdraw has
    // nothing left to do here. id has to be among the requests.
    const KeptRequest request = *found;
    club.requests.erase(found);
    TellRequests(club);
    if (request.IsReal()) {
        auto asked = Asked(player, request.account);
        std::erase(asked, club.id);
        Write(player, AskedKey(request.account), ToJson(asked));
    }
    if (approver.empty()) {
        if (request.IsReal()) Tell(request.account, ENotificationType::Rejected, RejectedNotification{club.id});
        return;
    }
    const int64_t newcomer = Admit(club, request).id;
    // Not to the newcomer himself, who gets the whole list of messages below.
    Post(club, EMessageType::MemberAccepted, MemberAcceptedMessage{Show(request).nickname, approver}, request.account);
    for (auto& member : club.members)
        if (member.IsReal() && member.account != request.account && member.account != player.id)
            Tell(member.account, ENotificationType::Update, Show(club));
    if (request.IsReal()) {
        // Left for TellEverything, which passes the news on when he is back.
        if (!ClubsLines::Instance().IsThere(request.account)) Write(player, TakenKey(request.account), std::to_string(club.id));
        Tell(request.account, ENotificationType::Accepted, Show(club));
        TellPlace(club, *club.Find(newcomer));
        Tell(request.account, ENotificationType::Messages, MessagesNotification{club.messages});
    }
    ClubLife(*this, club).Greet(newcomer);
}
void ClubsHost::Withdraw(const std::string& account) {
    for (int64_t id : Asked(player, account)) {
        KeptClub* club = FindAny(id);
        if (club && std::erase_if(club->requests, [&](auto& request) { return request.account == account; })) TellRequests(*club);
    }
    Remove(player, AskedKey(account));
}
std::vector<UserApplication> ClubsHost::Applications() {
    std::vector<UserApplication> all;
    // FindAny lets a club catch up first and may thereby answer the request, so only those that
    // are still there are listed.
    for (int64_t id : Asked(player, player.id))
        if (KeptClub* club = FindAny(id))
            for (auto& request : club->requests)
                if (request.account == player.id) all.push_back({request.id, {club->id, club->name}, request.createdAt});
    return all;
}

// ---- Telling ----------------------------------------------------------------------------------------------------------------
void ClubsHost::Post(KeptClub& club, Message message, const std::string& butNot) {
    message.id = ++club.lastId;
    const size_t most = size_t(ClubsModel().messagesLimit);
    club.messages.push_back(message);
    // Keeps the newest ones: with a limit of 50 and 51 messages, the first is erased.
    if (club.messages.size() > most) club.messages.erase(club.messages.begin(), club.messages.end() - std::ptrdiff_t(most));
    for (auto& member : club.members)
        if (member.IsReal() && member.account != butNot) Tell(member.account, ENotificationType::Message, message);
}
static std::vector<ClubApplication> RequestsOf(const ClubsHost& clubs, const KeptClub& club) {
    std::vector<ClubApplication> all;
    for (auto& request : club.requests) all.push_back({request.id, clubs.Show(request), request.createdAt});
    return all;
}
void ClubsHost::Appoint(KeptClub& club, KeptMember& member, ClubRole role) {
    // exchange puts in the new role and gives back the old one: from MEMBER to OFFICER is a
    // promotion, from LEADER to OFFICER is not.
    const bool isPromoted = role > std::exchange(member.role, role);
    if (!member.IsReal()) return;
    Tell(member.account, isPromoted ? ENotificationType::Promoted : ENotificationType::Demoted, RightsOf(role));
    if (isPromoted) Tell(member.account, ENotificationType::Requests, RequestsNotification{RequestsOf(*this, club)});
}
void ClubsHost::TellRequests(KeptClub& club) {
    TellMembers(club, ENotificationType::Requests, RequestsNotification{RequestsOf(*this, club)}, ClubRole::OFFICER);
}
void ClubsHost::TellPlace(const KeptClub& club, const KeptMember& member) {
    const Ranking place = PlaceOf(club);
    Tell(member.account, ENotificationType::Scored, ScoredNotification{member.id, member.points, place.points, place});
}

void ClubsHost::TellEverything() {
    const auto asked = Applications();                 // first of all: one of these clubs may take him only now
    // ShowMe also renews his name, rank and level in the club, so what is shown of it below is up
    // to date.
    ConnectionNotification all{.user = ShowMe(), .rolesModel = Roles(), .seasonInfo = ShowSeasons(), .sentApplications = asked};
    KeptClub* club = FindMine();
    if (club && RightsOf(Me(*club).role).canResolveRequests) all.clubApplications = RequestsOf(*this, *club);
    Tell(player.id, ENotificationType::Connection, all);

    // He was away when the club took him.
    const auto taken = Read(player, TakenKey(player.id));
    // The note is removed even if he has left since, but he is told only if he is still in that
    // club.
    if (taken) Remove(player, TakenKey(player.id));
    if (club && taken == std::to_string(club->id)) Tell(player.id, ENotificationType::Accepted, Show(*club));
    if (club) Tell(player.id, ENotificationType::Messages, MessagesNotification{club->messages});
}
User ClubsHost::ShowMe() {
    const ClubPerson self = Self();
    User user{.id = self.userId,
        .nickname = self.nickname,
        .level = self.level,
        .rank = self.rank,
        .avatarUrl = self.avatarUrl,
        .lastLogin = now};
    if (KeptClub* club = FindMine()) {
        // Only the part that Self fills is replaced; his id, role and joinedAt in the club stay.
        // As this changes the club, Save will write it.
        static_cast<ClubPerson&>(Me(*club)) = self;
        user.points = Me(*club).points;
        user.club = std::make_shared<Club>(Show(*club));
    }
    return user;
}
SeasonInfo ClubsHost::ShowSeasons() {
    SeasonInfo info;
    // The one before, this one and the next; season 1 has none before it, so there it is 1 and 2.
    for (int number = std::max(1, season.seasonNumber - 1); number <= season.seasonNumber + 1; ++number)
        info.seasons.push_back(catalogue->SeasonOf(number));
    if (KeptClub* club = FindMine()) info.ranking = PlaceOf(*club);
    return info;
}
Ranking ClubsHost::PlaceOf(const KeptClub& club) {
    auto kept = AllKept(player);
    // Clubs loaded here may have changed since they were stored, so they replace the stored ones.
    for (auto& [id, loaded] : m_loaded) kept[id] = loaded.club;
    const auto placed = [&](const KeptClub& one) { return ClubsCatalogue::Place{catalogue->PointsOf(one, season, now), one.id, true}; };
    const auto own = placed(club);
    int rank = 1;
    // Counts who stands before: with 3 made-up clubs and 1 kept one ahead, the rank is 5. A
    // made-up club that is kept by now is skipped here, as the next loop counts it, and the club
    // itself is never before itself.
    for (auto& other : ClubsLines::Instance().MadeUpPlaces(now)) rank += other.IsBefore(own) && !kept.contains(other.club);
    for (auto& [id, other] : kept) rank += !other.deleted && placed(other).IsBefore(own);
    return {rank, own.points};
}

}  // namespace game
