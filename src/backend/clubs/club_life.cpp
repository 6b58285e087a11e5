/*
 * Plays the made-up members of a club: what they say, who joins or leaves, who decides on
 * requests, and how a season ends. What is to happen later is a plan with a due time in
 * m_club.plans. GoOn takes the earliest one due, lets Do carry it out and fills up the plans
 * again, so that an absence is caught up in order of time. Hear, Talk and Chat pick a topic and a
 * speaker, and Answer makes of them a planned line, which Say posts when it is due. Deeds get
 * their own time as at, since it may lie well before m_clubs.now.
 */
#include "backend/clubs/club_life.h"

#include "app/texts/localization.h"
#include "backend/functions/letters.h"
#include "foundation/app_utils.h"

namespace game {

static constexpr size_t remembered = 30;              // lines that nobody repeats; there must be some more of them
static constexpr int mostAnswers = 3;                 // under way at the same time, however much is written

static Random& Chance() { return Random::Shared(); }
static bool Happens(float chance) { return Chance().Part() < chance; }

// ---- What comes when --------------------------------------------------------------------------------------------------------
void ClubLife::GoOn(int64_t from) {
    // Of a long absence only the last two days are told; nobody would read more.
    const int64_t longAgo = m_clubs.now - 2 * day;
    // Plans that are too old move to a random moment in the first six hours of these two days, so
    // they don't all fall on one instant. Season ends and decisions keep their time.
    for (auto& plan : m_club.plans)
        if (plan.due < longAgo && plan.deed != ClubDeed::EndSeason && plan.deed != ClubDeed::Decide)
            plan.due = longAgo + Chance().Range(0, 6 * hour);

    // Who comes near for the first time finds some talk of today. But he has just read how many they are, and whether there is room.
    const bool isFirstTime = from < m_clubs.now;
    // This must come before the next call: PlanSometime leaves a deed alone that is planned
    // already, so joining and leaving count from now, while talk still counts from the earlier
    // time.
    if (isFirstTime) PlanComingAndGoing(m_clubs.now);
    PlanWhatComesByItself(from);

    // The limit keeps one call from running on without end. Plans left over stay in the club, and
    // the next call goes on with them.
    for (int deeds = 0; deeds < 500 && !m_club.deleted; ++deeds) {
        auto next = std::ranges::min_element(m_club.plans, {}, &ClubPlan::due);
        if (next == m_club.plans.end() || next->due > m_clubs.now) return;
        // A copy, because the entry is erased before the deed is done, and the deed may add plans
        // to the same list.
        const ClubPlan plan = *next;
        m_club.plans.erase(next);
        Do(plan);
        // Counted from the time of the deed and not from now: this is how a long absence fills
        // with several chats, one after the other.
        PlanWhatComesByItself(plan.due);
    }
}
void ClubLife::PlanWhatComesByItself(int64_t from) {
    if (m_club.deleted) return;
    if (!Plans(ClubDeed::EndSeason)) Plan({ClubDeed::EndSeason, m_clubs.catalogue->SeasonOf(m_club.season).activeUntil});
    // The more members, the more talk: with 10 of them the usual pause is 60 / 12 = 5 hours.
    PlanSometime(ClubDeed::Chat, 60.f * hour / float(m_club.members.size() + 2), from);
    PlanComingAndGoing(from);
}
void ClubLife::PlanComingAndGoing(int64_t from) {
    const size_t size = m_club.members.size();
    // Small clubs fill quickly: below 3 members somebody comes after some 15 minutes, below 8
    // after 5 hours, below 14 after a day and a half, and later after 6 days.
    PlanSometime(ClubDeed::Join, size < 3 ? 15.f * minute : size < 8 ? 5.f * hour : size < 14 ? 1.5f * day : 6.f * day, from);
    PlanSometime(ClubDeed::Leave, size > 12 ? 8.f * day : 30.f * day, from);
}
void ClubLife::PlanSometime(ClubDeed deed, float usual, int64_t from) {
    // Waiting times are spread exponentially around the usual one: a Part of 0.5 gives 0.69 times
    // as much, so 5 hours become about three and a half. A Part of 0 is fine, as the logarithm is
    // then taken of 1. The extra minute makes sure that time moves on from deed to deed.
    if (!Plans(deed)) Plan({deed, from + ToInt(usual * -std::log(1 - Chance().Part())) + minute});
}
// The field about means different things: for Say it is the member spoken to, for Decide the id of
// the request.
void ClubLife::Do(const ClubPlan& plan) {
    switch (plan.deed) {
        case ClubDeed::Say: return Say(plan.who, plan.text, plan.about, plan.due);
        case ClubDeed::Chat: return Chat(plan.due);
        case ClubDeed::Join: return LetSomebodyIn(plan.due);
        case ClubDeed::Leave: return LetSomebodyLeave(plan.due);
        case ClubDeed::Decide: return Decide(plan.about, plan.due);
        case ClubDeed::EndSeason: return EndSeason(plan.due);
    }
}

// ---- Talk -------------------------------------------------------------------------------------------------------------------
std::vector<int64_t> ClubLife::Awake(int64_t at, int64_t but) const {
    std::vector<int64_t> awake;
    // Real players are left out, so no line is ever put into their mouths here. The one given as
    // but is left out too, usually because he is the one being answered.
    for (auto& member : m_club.members)
        if (!member.IsReal() && member.id != but && !member.muted && m_clubs.catalogue->IsAwake(member.pilot, at))
            awake.push_back(member.id);
    return awake;
}
// The list must not be empty; callers check that first. It also relies on Range leaving out its
// upper end.
template<class T> static T Any(const std::vector<T>& all) { return all[size_t(Chance().Range(0, int(all.size())))]; }

// Lines are numbered from 1 to count. When all of them were said lately the result is empty, and
// the callers then keep silent.
std::string ClubLife::ChooseLine(const std::string& kind, int count) {
    std::vector<std::string> fresh;
    for (int i = 1; i <= count; ++i) {
        const std::string key = ClubsCatalogue::KeyOf(kind, i);
        if (std::ranges::find(m_club.said, key) == m_club.said.end()) fresh.push_back(key);
    }
    return fresh.empty() ? std::string() : Any(fresh);
}
// People call each other by their first names.
static std::string CallName(const std::string& nickname) {
    const bool isGuest = nickname.starts_with("Guest");
    const std::string name = isGuest ? Localization::Get("pilot_guest") : AppUtils::FormatDisplayName(nickname);
    // A name without a blank stays whole, since find then gives npos and substr takes everything:
    // "Anna Smith" becomes "Anna", "Anna" stays.
    return name.substr(0, name.find(' '));
}
void ClubLife::Say(int64_t who, const std::string& line, int64_t to, int64_t at) {
    const KeptMember* speaker = m_club.Find(who);
    // Checked again here because time has passed since the line was planned: the speaker may have
    // left or been muted.
    if (!speaker || speaker->muted) return;
    std::string text = Localization::Get(line);
    // Replaces the first occurrence of a gap. The value is worked out only if the gap is there, so
    // other is not touched when it is null, and the club's place isn't computed for nothing.
    auto fill = [&](std::string_view gap, auto what) {
        if (const size_t at = text.find(gap); at != text.npos) text.replace(at, gap.size(), what());
    };
    const KeptMember* other = m_club.Find(to);
    if (!other && text.find("{name}") != text.npos) return;              // he has left meanwhile
    fill("{name}", [&] { return CallName(m_clubs.Show(*other).nickname); });
    fill("{place}", [&] { return std::to_string(m_clubs.PlaceOf(m_club).rank); });
    const Member shown = m_clubs.Show(*speaker);
    m_clubs.Post(
        m_club, EMessageType::PlayerMessage, PlayerMessage{{shown.userId, shown.nickname, shown.avatarUrl, shown.role}, text, at}, {}, at);
}
void ClubLife::Answer(const Topic& topic, int64_t to, int64_t by, int64_t at, int soonest, int latest) {
    // Counts the lines that are planned but not yet said, whoever is to say them. Beyond the limit
    // the answer is dropped, not put off.
    if (std::ranges::count(m_club.plans, ClubDeed::Say, &ClubPlan::deed) >= mostAnswers) return;
    const std::string line = ChooseLine(topic.name, topic.answers);
    if (line.empty()) return;
    // Noted when it is planned, not when it is said; otherwise two answers under way could choose
    // the same line.
    m_club.said.push_back(line);
    if (m_club.said.size() > remembered) m_club.said.erase(m_club.said.begin());
    // A line of 60 characters adds 12 seconds, so with 3 to 15 seconds given it appears 15 to 27
    // seconds after at.
    const int typing = int(Length(Localization::Get(line))) / 5;         // characters a second, on a phone
    Plan({ClubDeed::Say, at + Chance().Range(soonest, latest) + typing, by, to, line});
}

const ClubLife::Topic* ClubLife::FindTopic(const std::string& name) const {
    auto& topics = m_clubs.catalogue->table.topics;
    auto found = std::ranges::find(topics, name, &Topic::name);
    return found == topics.end() ? nullptr : &*found;
}
// Words count where they begin; in scripts without blanks, anywhere.
static std::string Words(const std::string& text) {
    // The blank in front lets the first word be found like the others, by a search for a blank and
    // the word. Runs of other signs shrink to one blank, while those used in smileys stay: "Hi,
    // all :)" becomes " hi all :)".
    std::u32string words = U" ";
    for (char32_t c : Decode(Lower(text))) {
        const bool isSign = c < 128 && !std::isalnum(int(c)) && !std::strchr(":;)(?!<3-'", int(c));
        if (!isSign) words += c;
        else if (words.back() != U' ') words += U' ';
    }
    return Encode(words);
}
const ClubLife::Topic* ClubLife::TopicOf(const std::string& text) const {
    const std::string words = Words(text);
    // The order of the table decides: the first topic with a matching word wins, even if a later
    // one would match too.
    for (auto& topic : m_clubs.catalogue->table.topics)
        for (auto& word : topic.words) {
            // Looks at the first byte in UTF-8. From 0xE0 on it begins a character of three or
            // four bytes, as in Chinese or Thai; below 128 and neither letter nor digit it is a
            // sign, as in a smiley. Other words, Cyrillic and accented ones among them, must stand
            // at a beginning, so "art" is not found in "start".
            const bool anywhere = !std::isalnum(static_cast<unsigned char>(word[0])) &&
                (static_cast<unsigned char>(word[0]) >= 0xE0 || static_cast<unsigned char>(word[0]) < 128);
            if (words.find(anywhere ? word : " " + word) != words.npos) return &topic;
        }
    return nullptr;
}
int64_t ClubLife::SpokenTo(const std::string& text, int64_t speaker) const {
    const std::string words = Words(text);
    for (auto& member : m_club.members) {
        if (member.IsReal() || member.id == speaker) continue;
        const std::string name = Lower(CallName(m_clubs.catalogue->NameOf(member.pilot)));
        if (words.find(" " + name) != words.npos) return member.id;
    }
    // 0 stands for nobody, and Hear tests it that way.
    return 0;
}

void ClubLife::Hear(int64_t speaker, const std::string& text) {
    const Topic* topic = TopicOf(text);
    if (!topic) topic = FindTopic("other");
    const int64_t named = SpokenTo(text, speaker);
    // Whoever calls a made-up member by name gets past the draw; otherwise the topic's own chance
    // decides whether there is a reaction.
    if (!topic || !(named || Happens(topic->chance))) return;

    int64_t at = m_clubs.now;
    auto awake = Awake(at, speaker);
    if (awake.empty()) {                              // somebody reads it over his breakfast, perhaps
        if (Happens(0.5f)) return;
        const KeptMember* first = nullptr;
        // Looks for the one who wakes up first; his answer is then counted from that moment and
        // not from now.
        for (auto& member : m_club.members)
            if (!member.IsReal() && !member.muted &&
                (!first || m_clubs.catalogue->WakesUp(member.pilot, at) < m_clubs.catalogue->WakesUp(first->pilot, at)))
                first = &member;
        if (first) Answer(*topic, speaker, first->id, m_clubs.catalogue->WakesUp(first->pilot, at), 0, 20 * minute);
        return;
    }

    // In the middle of a talk people answer quickly; else somebody has to look first.
    const auto& messages = m_club.messages;
    // The last message is taken to be the one just heard, so the one before it tells whether a
    // talk is going on. If that came two minutes ago, the answer starts after 3 to 15 seconds
    // instead of 8 to 70.
    const bool talking = messages.size() > 1 && at - messages[messages.size() - 2].postedAt < 3 * minute;
    const bool isThere = named && std::ranges::find(awake, named) != awake.end();
    // The one called by name answers himself if he is awake; if he sleeps, somebody else does.
    Answer(*topic, speaker, isThere ? named : Any(awake), at, talking ? 3 : 8, talking ? 15 : 70);
    // A second voice, rarer than the first: a topic with a chance of 0.6 gets it in 0.6 * 0.35 =
    // 21 of 100 cases. The same person may be drawn again, but with another line.
    if (awake.size() > 3 && Happens(topic->chance * 0.35f)) Answer(*topic, speaker, Any(awake), at, 25, 4 * minute);
}
void ClubLife::Talk(const std::string& name, int64_t about, float chance, int soonest, int latest, int64_t who) {
    const Topic* topic = FindTopic(name);
    auto awake = Awake(m_clubs.now, about);
    // With who given, only he may speak, and nothing is said if he is asleep. With 0 the choice
    // stays open.
    if (who) std::erase_if(awake, [=](int64_t one) { return one != who; });
    if (topic && !awake.empty() && Happens(chance)) Answer(*topic, about, Any(awake), m_clubs.now, soonest, latest);
}
// The first welcome is certain as long as somebody is awake and Answer has room for it; the second
// comes half the time and later.
void ClubLife::Greet(int64_t newcomer) {
    Talk("welcome", newcomer, 1, 10, 90);
    Talk("welcome", newcomer, 0.5f, 60, 10 * minute);
}

// Somebody tells something, and often another one has a word for it.
void ClubLife::Chat(int64_t at) {
    const auto awake = Awake(at);
    if (awake.empty()) return;
    auto& table = m_clubs.catalogue->table;
    const std::string line = ChooseLine("chat", m_clubs.catalogue->CountOf("chat"));
    if (line.empty()) return;
    const int64_t speaker = Any(awake);
    // Unlike an answer this line is posted at once, so it does not count towards the limit in
    // Answer. It still goes into the lines not to be repeated.
    m_club.said.push_back(line);
    if (m_club.said.size() > remembered) m_club.said.erase(m_club.said.begin());
    Say(speaker, line, 0, at);

    // The number behind the last underscore leads to the mood of the line: a key ending in _12
    // takes moods[11]. Keys must therefore end in a number. Lines without a mood, or whose mood
    // has no topic, get no reply.
    const size_t number = size_t(std::stoi(line.substr(line.rfind('_') + 1)));
    const Topic* mood = number <= table.moods.size() ? FindTopic(table.moods[number - 1]) : nullptr;
    const auto others = Awake(at, speaker);
    if (mood && !others.empty() && Happens(0.6f)) Answer(*mood, speaker, Any(others), at, 20, 12 * minute);
}

// ---- Who comes and goes -----------------------------------------------------------------------------------------------------
void ClubLife::LetSomebodyIn(int64_t at) {
    if (m_club.status == ClubStatus::CLOSED || ClubsHost::IsFull(m_club)) return;
    auto& countries = m_clubs.player.titles.pilots.countries;
    if (countries.empty()) return;
    auto home = std::ranges::find_if(countries, [&](auto& country) { return EqualAnyCase(country, m_club.countryCode); });
    // In three of four cases the newcomer is from the club's own country if it is in the list;
    // otherwise the country is drawn from all of them, the club's own included.
    if (home == countries.end() || Happens(0.25f)) home = countries.begin() + Chance().Range(0, int(countries.size()));
    ClubPerson somebody;
    auto isKnown = [&](const KeptMember& member) { return m_clubs.Show(member).nickname == m_clubs.catalogue->NameOf(somebody.pilot); };
    // The country is part of the pilot's number: the third in the list gives numbers from
    // 3,000,000 on. Drawing goes on until the name differs from those of the members.
    do somebody.pilot = int(home - countries.begin() + 1) * 1'000'000 + Chance().Range(0, 1'000'000);
    while (std::ranges::any_of(m_club.members, isKnown));
    // Only the time is kept, not the person: when the plan falls due somebody new is drawn. Until
    // then it keeps PlanSometime from planning another Join.
    if (!m_clubs.catalogue->IsAwake(somebody.pilot, at)) return Plan({ClubDeed::Join, m_clubs.catalogue->WakesUp(somebody.pilot, at)});

    if (m_club.status == ClubStatus::INVITE_ONLY) {
        constexpr int patience = 4 * day;
        constexpr size_t most = 6;
        // Old requests go first to make room. Those of real players never expire here, yet they
        // count towards the limit below.
        std::erase_if(m_club.requests, [=](auto& request) { return !request.IsReal() && request.createdAt < at - patience; });
        if (m_club.requests.size() >= most) return;
        KeptRequest request{somebody};
        request.id = ++m_club.lastId;
        request.createdAt = at;
        m_club.requests.push_back(request);
        for (auto& member : m_club.members)
            if (member.IsReal() && ClubsHost::RightsOf(member.role).canResolveRequests)
                m_clubs.Tell(member.account, ENotificationType::Request, ClubApplication{request.id, m_clubs.Show(request), at});
        return Consider(request.id);
    }
    KeptMember& member = m_clubs.Admit(m_club, somebody);
    // Set to the time of the deed, which may lie in the past when an absence is caught up.
    member.joinedAt = at;
    const int64_t id = member.id;
    m_clubs.Post(m_club, EMessageType::MemberJoined, MemberJoinedMessage{m_clubs.Show(member).nickname}, {}, at);
    m_clubs.TellClub(m_club);
    // The newcomer is passed both as the one spoken to and as the speaker, so he says this line
    // himself. The welcome below starts where his span ends, at three minutes, which normally puts
    // it after his words.
    if (auto* topic = FindTopic("joined")) Answer(*topic, id, id, at, 15, 3 * minute);
    const auto others = Awake(at, id);
    if (auto* topic = FindTopic("welcome"); topic && !others.empty() && Happens(0.6f))
        Answer(*topic, id, Any(others), at, 3 * minute, 15 * minute);
}
void ClubLife::LetSomebodyLeave(int64_t at) {
    // Small clubs lose nobody this way. The plan is used up all the same, and GoOn makes a new
    // one.
    if (m_club.members.size() < 6) return;
    // Whoever flies least, but nobody who leads.
    const KeptMember* least = nullptr;
    for (auto& member : m_club.members)
        if (!member.IsReal() && member.role == ClubRole::MEMBER && (!least || m_clubs.Show(member).points < m_clubs.Show(*least).points))
            least = &member;
    if (!least) return;
    // Taken before Dismiss, because least points into the list of members that is about to change.
    const std::string name = m_clubs.Show(*least).nickname;
    m_clubs.Dismiss(m_club, least->id);
    m_clubs.Post(m_club, EMessageType::MemberLeft, MemberLeftMessage{name}, {}, at);
    m_clubs.TellClub(m_club);
}

// Made-up officers look through the requests some time after they came. Whoever leads a club himself decides himself.
void ClubLife::Consider(int64_t request) {
    auto decides = [](const KeptMember& member) { return ClubsHost::RightsOf(member.role).canResolveRequests; };
    if (std::ranges::any_of(m_club.members, [&](auto& member) { return member.IsReal() && decides(member); })) return;
    // Stays at this value when no made-up member may decide. Then nothing is planned, and the
    // request stays where it is.
    int64_t first = INT64_MAX;
    for (auto& member : m_club.members)
        if (!member.IsReal() && decides(member)) first = std::min(first, m_clubs.catalogue->WakesUp(member.pilot, m_clubs.now));
    // The delay counts from the first officer to wake up: at most 25 minutes in six of ten cases,
    // up to 3 hours in the others.
    if (first < INT64_MAX) Plan({ClubDeed::Decide, first + Chance().Range(4 * minute, Happens(0.6f) ? 25 * minute : 3 * hour), 0, request});
}
void ClubLife::Decide(int64_t id, int64_t at) {
    auto request = std::ranges::find(m_club.requests, id, &KeptRequest::id);
    // The request may have gone since the decision was planned.
    if (request == m_club.requests.end()) return;
    const KeptMember* officer = nullptr;
    // Takes the first who may decide and replaces him by whoever is awake at that time; a sleeper
    // remains only if none of them is awake.
    for (auto& member : m_club.members)
        if (!member.IsReal() && ClubsHost::RightsOf(member.role).canResolveRequests &&
            (!officer || m_clubs.catalogue->IsAwake(member.pilot, at)))
            officer = &member;
    const bool welcome = officer && !ClubsHost::IsFull(m_club) && Happens(0.85f);
    m_clubs.AnswerRequest(m_club, id, welcome ? m_clubs.Show(*officer).nickname : std::string());
}

// ---- Seasons ----------------------------------------------------------------------------------------------------------------
void ClubLife::EndSeason(int64_t at) {
    auto& catalogue = *m_clubs.catalogue;
    const Season over = catalogue.SeasonOf(m_club.season);
    auto kept = ClubsHost::AllKept(m_clubs.player);
    // The places are worked out with this club as it stands here, so its points must not be
    // cleared before.
    kept[m_club.id] = m_club;
    m_club.lastSeason = catalogue.PlaceOf(m_club.id, catalogue.Places(kept, over, over.activeUntil));

    const ClubsCatalogue::Prize* prize = nullptr;     // the first that reaches this far
    // A place of 0 reaches everybody. With prizes for places 1, 10 and 0 in this order, rank 7
    // takes the second, so the table must run from the best prize to the widest.
    for (auto& one : catalogue.table.prizes) if (!prize && (!one.place || m_club.lastSeason.rank <= one.place)) prize = &one;
    KeptMember* best = nullptr;
    for (auto& member : m_club.members) {
        if (!member.IsReal() || member.points <= 0) continue;            // who has not flown has earned nothing
        if (prize)
            SendLetter(m_clubs.player, member.account,
                {.Id = "club_season_" + std::to_string(m_club.season),
                    .Title = "club_prize_title",
                    .Text = "club_prize_text",
                    .Values = {AppUtils::AsWritten(m_club.name), std::to_string(m_club.lastSeason.rank)},
                    .Rewards = prize->rewards});
        // Only real players with points get this far, and whoever holds a higher role already is
        // passed over.
        if (member.role == ClubRole::MEMBER && (!best || member.points > best->points)) best = &member;
    }
    // A leader who is made up knows whom he can rely on.
    auto leader = std::ranges::find(m_club.members, ClubRole::LEADER, &KeptMember::role);
    constexpr float reliable = 3;                     // hours in a season
    if (best && best->points >= reliable && leader != m_club.members.end() && !leader->IsReal()) {
        m_clubs.Appoint(m_club, *best, ClubRole::OFFICER);
        m_clubs.Post(m_club, EMessageType::MemberPromoted,
            MemberPromotedMessage{m_clubs.Show(*leader).nickname, best->nickname, best->role}, {}, at);
    }

    // Cleared only now, since the places, the prizes and the promotion above all need the old
    // points.
    for (auto& member : m_club.members) member.points = 0;
    m_club.pointsOfLeavers = 0;
    ++m_club.season;
    // After a long absence several seasons end in a row. A club in season 4 while it is 6 now goes
    // to 5 and stops here; GoOn then plans the next end, which leads to 6, and only that one is
    // announced.
    if (m_club.season < catalogue.SeasonAt(m_clubs.now)) return;
    // Whoever plays just now sees that all of them begin at zero.
    for (auto& member : m_club.members) {
        if (!member.IsReal()) continue;
        m_clubs.Tell(member.account, ENotificationType::Update, m_clubs.Show(m_club));
        m_clubs.TellPlace(m_club, member);
    }
    const auto awake = Awake(at);
    if (awake.empty()) return;
    // The two spans don't overlap: words on the old season start within half an hour, those on the
    // new one after 40 minutes at the earliest. The 0 means that nobody is addressed.
    if (auto* topic = FindTopic("season_end")) Answer(*topic, 0, Any(awake), at, minute, 30 * minute);
    if (auto* topic = FindTopic("season_start")) Answer(*topic, 0, Any(awake), at, 40 * minute, 2 * hour);
}

}  // namespace game
