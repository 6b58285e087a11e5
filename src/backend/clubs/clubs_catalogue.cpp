/*
 * Invents clubs and their pilots out of numbers: what is drawn for them comes from a generator
 * seeded with the pilot's or club's number and a tag, so the same question gets the same answer.
 * Only time moves them on, as levels and flown hours are worked out from now. MakeClub turns a
 * number into a KeptClub, and the Show overloads turn kept records into what is sent. Places
 * merges made-up and kept clubs into one order, from which GetRanking and Search pick. Another
 * order of draws would change the pilots that kept clubs already have.
 */
#include "backend/clubs/clubs_catalogue.h"

#include "app/texts/localization.h"
#include "backend/host/boards.h"

namespace game {

// A made-up club must have at most 100 members and a number below 10,000: pilots are numbered club
// * 100 + place, so more would run into the next club's or into the newcomers'.
static constexpr int membersOfAClub = 100;            // pilots 1700 to 1799 are those of club 17
static constexpr int newcomers = 1'000'000;           // from here on they are named by their country: the third million is the third one's
static constexpr int64_t userIds = 1'000'000'000;     // far above all accounts
static constexpr size_t mostFound = 40, onAPage = 50;

static Random Seeded(int number, int what) { return Random(uint64_t(number) << 32 | uint32_t(what)); }
enum Seed { Home = 1 << 30, Person = 1 << 29, Clock = 1 << 28 };          // of a season: its number

// Ranks must come in rising order of their first levels, since RankOf searches that list by
// halves. At least one country is kept because HomeOf divides by their count, and a country
// without a clock counts as UTC.
ClubsCatalogue::ClubsCatalogue(const Titles& titles) : table(titles.Table<Table>("Clubs")), m_pilots(titles.pilots) {
    for (auto& rank : titles.rankData) m_firstLevels.push_back(rank->Level);
    if (m_pilots.countries.empty()) m_pilots.countries = {"US"};
    for (auto& country : m_pilots.countries) {
        auto clock = table.clocks.find(country);
        m_clocks.push_back(clock == table.clocks.end() ? 0 : clock->second);
    }
    for (auto* kind : {"about", "announcement"})
        for (int i = 1; i <= CountOf(kind); ++i) {
            const std::string key = KeyOf(kind, i);
            m_texts[key] = Localization::Get(key);
        }
}
template<class T> static T Any(const std::vector<T>& all, Random& random) {
    return all.empty() ? T() : all[size_t(random.Range(0, int(all.size())))];
}

// ---- Seasons ----------------------------------------------------------------------------------------------------------------
Season ClubsCatalogue::SeasonOf(int number) const {
    // With 30 days, season 3 runs from 60 to 90 days after the first start; its end is already the
    // next season's first second.
    const int64_t length = int64_t(table.season.days) * day, since = table.season.from + (number - 1) * length;
    return {number, number, since, since + length};
}
int ClubsCatalogue::SeasonAt(int64_t now) const { return 1 + int((now - table.season.from) / std::max(1, table.season.days * day)); }

// ---- Pilots -----------------------------------------------------------------------------------------------------------------
std::string ClubsCatalogue::NameOf(int pilot) const {
    Random random = Seeded(pilot, Person + 4);
    auto& nicknames = m_pilots.nicknames;
    // another one for each in a club
    const size_t number = size_t(pilot >= newcomers ? random.Range(0, int(nicknames.size())) : pilot % membersOfAClub);
    // Pilot 1742 takes entry 42, which nobody else in club 17 can get. Places beyond the end of
    // the list, and pilots who draw above the share, get a first and a last name instead.
    if (number < nicknames.size() && random.Value() < m_pilots.nicknameShare) return nicknames[number];
    return Any(m_pilots.first, random) + ' ' + Any(m_pilots.last, random);
}

// Most members of a club are from one country, unless it is open to the whole world.
size_t ClubsCatalogue::HomeOf(int pilot) const {
    const int count = int(m_pilots.countries.size());
    if (pilot >= newcomers) return size_t((pilot / newcomers - 1) % count);
    // Each member seeds the club's generator afresh and draws from it in the same order, so all
    // who are not abroad end up in the same country.
    Random club = Seeded(pilot / membersOfAClub, Home), own = Seeded(pilot, Person);
    const bool abroad = club.Value() < table.worldwide ? own.Value() < 0.8f : own.Value() < 0.15f;
    return size_t((abroad ? own : club).Range(0, count));
}
int ClubsCatalogue::RankOf(int level) const {
    return std::max(1, int(std::ranges::upper_bound(m_firstLevels, level) - m_firstLevels.begin()));
}
float ClubsCatalogue::EagernessOf(int pilot) const { return 1 - Seeded(pilot, Person + 1).Value(); }
int ClubsCatalogue::LevelOf(int pilot, int64_t now) const {
    constexpr int most = 60, daysALevel = 40;
    Random random = Seeded(pilot, Person + 2);
    // A pilot with first 10, last 30 and eagerness 0.5 has gained 5 levels after 400 days and is
    // at 16; he stops at 31. The upper end of Range is not drawn, so nobody gets beyond level 60.
    const int first = random.Range(0, 45), last = random.Range(first, most);         // else all would be captains after some years
    return 1 + std::min(first + int(EagernessOf(pilot) * float(now - table.season.from) / float(daysALevel * day)), last);
}

int ClubsCatalogue::HourOf(int pilot, int64_t now) const {
    // Adding 24 keeps the sum from falling below zero at now = 0, which Flies asks for to learn
    // the pilot's shift: UTC-5 gives 19, not -5.
    return int((now / hour + m_clocks[HomeOf(pilot)] + 24) % 24);
}
int64_t ClubsCatalogue::WakesUp(int pilot, int64_t now) const {
    Random random = Seeded(pilot, Clock);
    const int up = random.Range(6, 9), down = random.Range(22, 25);      // until midnight at the latest
    const int at = HourOf(pilot, now);
    if (at >= up && at < down) return now;
    // From the start of this hour to the hour of getting up, then at least a minute into it: at 23
    // with up = 7 that is (7 - 23 + 24) % 24 = 8 hours. The last part is seeded with the day, so
    // it stays the same when asked again that day.
    return now - now % hour + (up - at + 24) % 24 * hour + Seeded(pilot, int(now / day)).Range(60, hour);
}
// For a sleeper WakesUp gives a time in a later hour, so equality is enough to tell who is awake.
bool ClubsCatalogue::IsAwake(int pilot, int64_t now) const { return WakesUp(pilot, now) == now; }

// Some flights in each season, most of them in the evening.
ClubsCatalogue::Flown ClubsCatalogue::Flies(int pilot, const Season& season, int64_t from, int64_t until) const {
    constexpr float usual = 0.8f;                     // hours in the air
    Random random = Seeded(pilot, season.seasonNumber);
    const int days = table.season.days, shift = HourOf(pilot, 0);
    const float week = Boards::OnCurve(Boards::CurveOf(m_pilots, "club"), 1 - EagernessOf(pilot)) * random.Range(0.6f, 1.4f);
    Flown flown;
    // week is in hours: 4 of them in a season of 28 days make 16 hours, or 20 flights of 0.8.
    for (int flights = RoundToInt(week * float(days) / 7 / usual); flights > 0; --flights) {
        const float hours = usual + random.Range(-0.5f, 0.5f), evening = 15 + 4 * (random.Part() + random.Part());
        // Local time becomes UTC: 19 o'clock at UTC-5, where shift is 19, gives 24 hours and so 0.
        // It is counted from the season's start, so the table's seasons have to start at midnight
        // UTC for this to fit.
        const int today = random.Range(0, days), takeOff = ToInt((evening - float(shift) + 24) * hour) % day;
        const int64_t landing = season.activeSince + today * day + takeOff + ToInt(hours * hour);
        // A flight counts when it lands, and one that lands after the season's end counts in
        // neither season. All draws are made before this line, so a skipped flight doesn't shift
        // those after it.
        if (landing > until || landing < from || landing > season.activeUntil) continue;
        flown.hours += hours;
        flown.last = std::max(flown.last, landing);
    }
    return flown;
}

// A season that has just begun tells nothing of anybody yet.
float ClubsCatalogue::FliesLately(int pilot, int64_t now) const {
    const int season = SeasonAt(now);
    return Flies(pilot, SeasonOf(season - 1), 0, now).hours + Flies(pilot, SeasonOf(season), 0, now).hours;
}

// ---- Clubs ------------------------------------------------------------------------------------------------------------------
int ClubsCatalogue::SizeOf(int club) const {
    return table.members.size() < 2 ? 1 : Seeded(club, Home + 2).Range(table.members[0], table.members[1] + 1);
}
KeptClub ClubsCatalogue::MakeClub(int number) const {
    // Has to draw as HomeOf does, first the share and then the country, or the club's country
    // would not be that of its members.
    Random home = Seeded(number, Home), random = Seeded(number, Home + 1);
    KeptClub club{.id = number};
    // With 20 names, club 21 has turn 1 and gets the first name with a 2 behind it. An empty list
    // counts as one name, so there are Club, Club 2, Club 3.
    const size_t names = std::max<size_t>(1, table.names.size()), turn = size_t(number - 1) / names;
    club.name = table.names.empty() ? "Club" : table.names[size_t(number - 1) % names];
    if (turn) club.name += " " + std::to_string(turn + 1);
    club.countryCode = home.Value() < table.worldwide ? "world" : Lower(Any(m_pilots.countries, home));
    club.logo = Any(table.logos, random);
    club.description = KeyOf("about", random.Range(1, CountOf("about") + 1));
    club.announcement = KeyOf("announcement", random.Range(1, CountOf("announcement") + 1));
    // One draw decides among three: with closed 0.1 and inviteOnly 0.3, a draw of 0.25 is invite
    // only, and from 0.4 on the club is open.
    const float door = random.Value();
    club.status = door < table.closed            ? ClubStatus::CLOSED
        : door < table.closed + table.inviteOnly ? ClubStatus::INVITE_ONLY
                                                 : ClubStatus::OPEN;

    // In a club of 15, place 0 leads, 1 and 2 are officers as 15 / 7 is 2, and the rest are
    // members.
    const int size = SizeOf(number);
    for (int i = 0; i < size; ++i) {
        KeptMember member{{.pilot = number * membersOfAClub + i}};
        member.id = int64_t(number) * newcomers + i + 1;
        member.role = i == 0 ? ClubRole::LEADER : i <= size / 7 ? ClubRole::OFFICER : ClubRole::MEMBER;
        // Before the first season, so joinedAt cuts off none of his flights in it, and PointsOf
        // counts the same ones as Places, which starts from 0.
        member.joinedAt = table.season.from - random.Range(1, 300) * day;
        club.members.push_back(member);
    }
    // The next id given out is lastId + 1, so this must be the highest in use. Members, requests
    // and messages share the count.
    club.lastId = int64_t(number) * newcomers + size;
    return club;
}

Member ClubsCatalogue::Show(const KeptMember& kept, const Season& season, int64_t now) const {
    Member member{.id = kept.id,
        .userId = kept.userId,
        .nickname = kept.nickname,
        .avatarUrl = kept.avatarUrl,
        .rank = kept.rank,
        .level = kept.level,
        .role = kept.role,
        .joinedAt = kept.joinedAt,
        .lastLogin = kept.lastLogin,
        .points = kept.points,
        .muted = kept.muted};
    if (kept.IsReal()) return member;
    const User user = PilotOf(kept.pilot, now);
    const Flown flown = Flies(kept.pilot, season, kept.joinedAt, now);
    member.userId = user.id;
    member.nickname = user.nickname;
    member.avatarUrl = user.avatarUrl;
    member.rank = user.rank;
    member.level = user.level;
    member.lastLogin = std::max(flown.last, season.activeSince);
    member.points = flown.hours;
    return member;
}
User ClubsCatalogue::Show(const KeptRequest& kept, int64_t now) const {
    if (kept.IsReal())
        return {.id = kept.userId,
            .nickname = kept.nickname,
            .level = kept.level,
            .rank = kept.rank,
            .avatarUrl = kept.avatarUrl,
            .lastLogin = kept.lastLogin,
            .points = kept.hours};
    User pilot = PilotOf(kept.pilot, now);
    pilot.points = FliesLately(kept.pilot, now);
    return pilot;
}
User ClubsCatalogue::PilotOf(int pilot, int64_t now) const {
    const int level = LevelOf(pilot, now);
    const std::string name = NameOf(pilot);
    return {.id = userIds + pilot,
        .nickname = name,
        .level = level,
        .rank = RankOf(level),
        .avatarUrl = Boards::FaceOf(m_pilots, name),
        .lastLogin = now};
}
Club ClubsCatalogue::Show(const KeptClub& kept, const Season& season, int64_t now) const {
    // What nobody real has written is shown in the player's language.
    auto text = [&](const std::string& written) {
        // Looked up by the whole text: a key from MakeClub finds its text, anything else comes
        // back as it was written.
        auto known = m_texts.find(written);
        return known == m_texts.end() ? written : known->second;
    };
    Club club{.id = kept.id,
        .name = kept.name,
        .logo = kept.logo,
        .description = text(kept.description),
        .announcement = text(kept.announcement),
        .countryCode = kept.countryCode,
        .status = kept.status,
        .points = PointsOf(kept, season, now)};
    for (auto& member : kept.members) club.members.push_back(Show(member, season, now));
    return club;
}
float ClubsCatalogue::PointsOf(const KeptClub& club, const Season& season, int64_t now) const {
    // Asked about season 4 when the club has gone on to 5, the stored result holds if there is
    // one, since the members' stored points now belong to 5.
    if (club.season == season.seasonNumber + 1 && club.lastSeason.rank) return club.lastSeason.points;
    const bool runs = club.season == season.seasonNumber;                // else nobody real has flown in it yet
    float points = runs ? club.pointsOfLeavers : 0;
    for (auto& member : club.members)
        if (!member.IsReal()) points += Flies(member.pilot, season, member.joinedAt, now).hours;
        else if (runs) points += member.points;
    return points;
}

// ---- All of them ------------------------------------------------------------------------------------------------------------
KeptClub ClubsCatalogue::ClubOf(const Kept& kept, int64_t id) const {
    auto known = kept.find(id);
    return known == kept.end() ? MakeClub(int(id)) : known->second;
}
int64_t ClubsCatalogue::LastCount(const Season& season, int64_t now) const {
    // 2 hours and 40 minutes into a season this gives 2 hours. A season that is over is counted at
    // its end and so no longer changes.
    return now >= season.activeUntil ? season.activeUntil : now - (now - season.activeSince) % hour;
}
std::vector<ClubsCatalogue::Place> ClubsCatalogue::Places(const Kept& kept, const Season& season, int64_t now) const {
    const int64_t counted = LastCount(season, now);
    std::vector<Place> places;
    for (int number = 1; number <= table.clubs; ++number) {
        // Deleted clubs are in kept too, so a made-up one doesn't come back once its last member
        // has left.
        if (kept.contains(number)) continue;
        float points = 0;                             // its members were there before the first season
        for (int i = 0; i < SizeOf(number); ++i) points += Flies(number * membersOfAClub + i, season, 0, counted).hours;
        places.push_back({points, number});
    }
    for (auto& [id, club] : kept) if (!club.deleted) places.push_back({PointsOf(club, season, now), id, true});
    std::ranges::sort(places, [](auto& a, auto& b) { return a.IsBefore(b); });
    return places;
}
Ranking ClubsCatalogue::PlaceOf(int64_t club, const std::vector<Place>& places) const {
    auto found = std::ranges::find(places, club, &Place::club);
    return found == places.end() ? Ranking() : Ranking{int(found - places.begin()) + 1, found->points};
}

RankingResponse ClubsCatalogue::GetRanking(const Kept& kept, int number, int page, int64_t own, int64_t now) const {
    RankingResponse answer{.seasonNumber = number};
    if (number < 1 || number > SeasonAt(now)) return answer;
    const Season season = SeasonOf(number);
    const auto places = Places(kept, season, now);
    answer.currentClub = PlaceOf(own, places);
    if (now >= season.activeUntil && !answer.currentClub.points) answer.currentClub = {};            // it was founded later
    // Page 2 shows places 101 to 150. The clamp comes before the cast, as a negative page would
    // become a huge size_t; a page past the end stays empty.
    for (size_t i = size_t(std::clamp(page, 0, 1000)) * onAPage, end = i + onAPage; i < std::min(end, places.size()); ++i)
        answer.clubs.push_back({{int(i) + 1, places[i].points}, Show(ClubOf(kept, places[i].club), season, now)});
    return answer;
}

// Clubs of the country come first, then those that are open to the whole world. Who knows a club's name finds it wherever it is.
SearchResponse ClubsCatalogue::Search(const Kept& kept, const Wish& wish, int64_t now) const {
    const Season season = SeasonOf(SeasonAt(now));
    const auto places = Places(kept, season, now);
    const std::string name = Lower(wish.name), country = Lower(wish.countryCode);
    const bool anywhere = country.empty() || country == "world";
    SearchResponse local, worldwide, abroad;
    for (size_t i = 0; i < places.size(); ++i) {
        const float points = places[i].points;
        const int64_t id = places[i].club;
        if (points < float(wish.minPoints) || points > float(wish.maxPoints)) continue;
        const KeptClub club = ClubOf(kept, id);
        const bool isHere = anywhere || Lower(club.countryCode) == country, isWorldwide = club.countryCode == "world";
        if (!isHere && !isWorldwide && name.empty()) continue;
        if (!name.empty() && Lower(club.name).find(name) == std::string::npos) continue;
        if (club.minimalRank < wish.minRank) continue;
        if (wish.notClosed && club.status == ClubStatus::CLOSED) continue;
        if (wish.notFull && int(club.members.size()) >= ClubsModel().maxMembers) continue;
        auto& found = (isHere ? local : isWorldwide ? worldwide : abroad).clubs;
        // The rank is the place among all clubs, so the ranks found may have gaps.
        if (found.size() < mostFound) found.push_back({{int(i) + 1, points}, Show(club, season, now)});
    }
    // With 30 local and 25 worldwide clubs found, 10 of the latter fill up the 40 and none from
    // abroad get in. When any country will do, all are local and these two stay empty.
    for (auto* others : {&worldwide, &abroad})
        for (auto& club : others->clubs) if (local.clubs.size() < mostFound) local.clubs.push_back(std::move(club));
    return local;
}

}  // namespace game
