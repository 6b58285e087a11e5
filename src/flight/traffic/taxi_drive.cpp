#include "flight/traffic/taxi_drive.h"

#include "flight/ground/pushback.h"
#include "flight/guidance/taxiway_path_ribbon.h"
#include "flight/levels/level_live_base.h"
#include "flight/traffic/runway_strip.h"
#include "flight/traffic/rw_other_airplane.h"
#include "world/navigation/rw_ils.h"
#include "world/rw_main.h"

namespace game {

static constexpr float kCorner = 40, kGap = 12, kFree = 1e6f;            // metres: radius of its turns, as the pavement has them; between two that wait
static constexpr float kRunway = 60;                                     // from a runway's middle: who is farther doesn't disturb it
static constexpr float kBrakes = 1.4f, kHard = 3, kPulls = 0.9f, kEases = 1.5f;        // m/s2; the last m/s3: nobody is thrown about
static constexpr float kPushed = 2.5f, kTowed = 4, kPatience = 8;        // m/s; seconds
static float s_soonest = 0;                            // seconds until the player comes to the beginning of his way; below 0: not soon
static Vec2 Flat(Vec3 at) { return {at.x, at.z}; }
static float Far2(Vec2 a, Vec2 b) { return Square(a.x - b.x) + Square(a.y - b.y); }
static bool Near(Vec3 a, Vec3 b, float metres) { return Square(a.x - b.x) + Square(a.z - b.z) < metres * metres; }

float TaxiDrive::SizeOf(const Node& airplane) {
    auto body = airplane.Get<Body>();
    return body ? std::max({body->size.x, body->size.z, 15.f}) : 36;
}
float TaxiDrive::SpanOf(const Ref<Node>& airplane) {
    auto body = airplane ? airplane->Get<Body>() : Ref<Body>();
    return body ? body->size.x : 36;
}

// Where he has been told to stop, and how many metres that is.
static std::optional<Vec3> playerStops;
static float RoomOfPlayer() {
    auto* live = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
    auto band = live ? live->taxiwayPathRibbon : nullptr;
    if (!playerStops || !band || !band->IsActive || !live->ActiveAircraft) return kFree;
    const float room = band->Way().Nearest(*playerStops).run - band->Way().Nearest(live->ActiveAircraft->node->Position()).run;
    return room < -8 ? kFree : room;                   // he did not
}
void TaxiDrive::StopPlayer(std::optional<Vec3> there) {
    playerStops = there;
    Player().End();                                    // his leave is another one
}

// Where the player will be in the next seconds, and is now. None: he flies.
static const std::vector<Vec3>& PlayersPlaces() {
    static std::vector<Vec3> places;
    static uint64_t frame = 0;
    if (std::exchange(frame, Time::frame) == Time::frame) return places;
    places.clear();
    auto level = Level::ActiveLevel;
    auto player = level ? level->ActiveAircraft : Ref<Aircraft>();
    if (!player || player->Stato == eAereoState::INVOLO) return places;
    const Vec3 here = player->node->Position();
    places.push_back(here);
    auto* live = dynamic_cast<Level_LiveBase*>(level.Get());
    if (live && live->AircraftStatus() == Level_LiveBase::Status::TAXI_START_GATE && live->TaxiwayPointCount() > 2) {        // pushed back, and around the corner there
        const Vec3 corner = live->GetTaxyWayPoint(1), on = glm::normalize(live->GetTaxyWayPoint(2) - corner);
        places.insert(places.end(), {(here + corner) / 2.f, corner, corner - on * 60.f});
        return places;
    }
    if (player->Velocita < 1) return places;           // while he stands he lets others pass
    auto band = live ? live->taxiwayPathRibbon : nullptr;
    const auto at = band && band->IsActive ? band->Way().Nearest(here, 20) : RoundedWay::Place();
    const float apart = std::max(12.f, player->Velocita * 1.3f);         // he may still roll fast
    const float room = RoomOfPlayer();
    Vec3 way;
    for (int i = 1; i < (at.segment < 0 ? 6 : 10) && float(i) * apart < room; ++i) places.push_back(at.segment < 0 ? here + player->node->Forward() * (float(i) * apart) : band->Way().At(at.run + float(i) * apart, way));
    return places;
}
static bool NearPlayersWay(Vec2 place, float metres) { return std::ranges::any_of(PlayersPlaces(), [&](Vec3 his) { return Far2(Flat(his), place) < metres * metres; }); }

int TaxiDrive::To(uint32_t runway) { return int(std::ranges::count_if(all_, [&](auto* one) { return one != &Player() && one->m_run > 0 && one->m_places.back().runway == runway; })); }
int TaxiDrive::From(uint32_t runway) { return int(std::ranges::count_if(all_, [&](auto* one) { return one != &Player() && one->m_places.front().runway == runway; })); }

bool TaxiDrive::IsCrossed(uint32_t runway) {
    return std::ranges::any_of(all_, [&](auto* one) {
        if (one == &Player() || one->m_places.front().runway == runway || one->m_places.back().runway == runway) return false;
        const auto [least, most] = std::minmax(one->m_here, one->m_leave);
        return std::any_of(one->m_places.begin() + std::ptrdiff_t(least), one->m_places.begin() + std::ptrdiff_t(most) + 1, [&](const Spot& place) { return place.runway == runway; });
    });
}

void TaxiDrive::Take(Node& airplane) {
    End();
    m_airplane = &airplane, m_size = SizeOf(airplane);
    m_run = m_speed = m_pull = m_waits = m_untilLook = 0, m_refused = m_held = false;
    m_here = m_leave = m_first = 0;
    m_push.Clear();
    all_.push_back(this);
}
void TaxiDrive::SetPlaces() {
    m_places.clear();
    const auto runways = RunwayStrip::All();
    Vec3 along;
    auto add = [&](const RoundedWay& way, float run, float from) {
        const Vec2 at = Flat(way.At(run, along));
        const auto on = std::ranges::find_if(runways, [&](auto& runway) { return runway.Has(at, kRunway + m_size / 2, kRunway); });
        m_places.push_back({at, from + run, on == runways.end(), on == runways.end() ? 0 : on->id});
    };
    for (float run = 0; run < m_push.Length() - Apart / 2; run += Apart) {
        add(m_push, run, -m_push.Length());
        m_places.back().stops = run == 0;              // at the gate
    }
    for (float run = 0; run < m_way.Length(); run += Apart) add(m_way, run, 0);
    add(m_way, m_way.Length(), 0);
    m_places.back().stops = true;
}
size_t TaxiDrive::PlaceAt(float run) const {
    const auto next = std::ranges::upper_bound(m_places, run, {}, &Spot::run);
    return next == m_places.begin() ? 0 : size_t(next - m_places.begin()) - 1;
}

void TaxiDrive::SetWay(std::vector<Vec3> path) {
    m_way.Set(std::move(path), kCorner);
    SetPlaces();
    while (!m_places[m_leave].stops) ++m_leave;
    Settle();
}
void TaxiDrive::Begin(Node& airplane, std::vector<Vec3> path, float speed) {
    Take(airplane);
    m_speed = speed;
    SetWay(std::move(path));
    Place();
}
bool TaxiDrive::Expect(Node& airplane, std::vector<Vec3> path) {
    Take(airplane);
    SetWay(std::move(path));
    TakePlayer();
    auto stays = [&](const TaxiDrive* other) {         // who drives through is gone by then, but for the player, who may stop
        if (other == this) return false;
        for (size_t i = other == &Player() ? 0 : other->m_leave; i <= other->m_leave; ++i) if (NextNear(other->m_places[i].at, Between(*other), 0) <= m_leave) return true;
        return false;
    };
    const bool free = Trouble() <= Trouble(this) && !MeetsPlayer(0, m_leave) && std::ranges::none_of(all_, stays);
    if (!free) End();
    return free;
}
bool TaxiDrive::JumpTo(float run) {
    TakePlayer();
    m_here = m_leave = PlaceAt(run);
    m_run = m_places[m_here].run;                      // that very place: between two it would stand too near to others
    Settle();
    if (!m_places[m_here].stops || NearPlayersWay(m_places[m_here].at, m_size / 2 + 120) || !IsFree(m_here, m_here) || Trouble() > Trouble(this) || MeetsPlayer(m_here, m_here)) return false;
    Place();
    return true;
}
void TaxiDrive::IsPushed(const RoundedWay& back, std::vector<Vec3> path) {
    m_push = back;
    Vec3 way;
    path.front() = back.At(back.Length(), way);
    m_way.Set(std::move(path), kCorner);
    m_run = -back.Length();
    SetPlaces();
    m_leave = PlaceAt(0);
    Settle();
}
bool TaxiDrive::Push(Node& airplane, const RoundedWay& back, std::vector<Vec3> path) {
    TakePlayer();
    Take(airplane);
    IsPushed(back, std::move(path));
    const TaxiDrive* first = First();
    bool free = !MeetsPlayer(0, m_leave) && Trouble() <= Trouble(this) && !(first && (Through(this), first->m_through) && IsInWayOf(*first));
    for (size_t i = 1; i <= m_leave && free; ++i) free = IsFree(i, 0) && !NearPlayersWay(m_places[i].at, m_size / 2 + 100);
    if (!free) End();
    return free;
}
// Others may stand at that gate: its tail is to be around the corner.
void TaxiDrive::Leaves() { m_first = m_push.Length() > 0 ? PlaceAt(0) : PlaceAt(m_way.lenghts[1] + kCorner + m_size / 2) + 1; }
void TaxiDrive::End() {
    m_airplane = nullptr;
    std::erase(all_, this);
    m_before.clear();
    for (auto* other : all_) std::erase(other->m_before, this);
}

// ---- Driving ---------------------------------------------------------------------------------------------------------------------------------------
void TaxiDrive::Drive(float fastest, float dt, float farthest) {
    if (!m_airplane) return;
    if ((m_untilLook -= dt) <= 0) Look(farthest);
    auto before = [](float metres) { return std::sqrt(2 * kBrakes * std::max(metres, 0.f)); };
    const bool back = m_leave < m_here;
    const float stop = m_places[m_leave].run;
    const float wanted = back ? -std::min(kTowed, before(m_run - stop) + 0.2f)
                       : m_run < 0 ? std::min({kPushed, before(m_room), before(-m_run) + 0.3f})
                                   : std::min({fastest, m_corner, before(m_room), before(farthest), before(Left()) + 0.3f});
    m_pull = MoveTowards(m_pull, glm::clamp((wanted - m_speed) / 0.5f, -kHard, back ? kHard : kPulls), kEases * (wanted < m_speed ? 3 : 1) * dt);
    m_speed += m_pull * dt;
    m_speed = back ? std::min(m_speed, 0.f) : std::max(m_speed, 0.f);
    if (std::abs(wanted) < 0.01f && std::abs(m_speed) < 0.1f) m_speed = m_pull = 0;
    m_waits = Speed() < 0.1f && (m_refused || m_held) ? m_waits + dt : 0;
    const float before0 = m_run, way = back ? std::max(m_speed * dt, stop - m_run) : std::min(m_speed * dt, Left());
    m_run += way, m_room -= way;
    if (before0 < 0 && m_run >= -0.05f) m_run = m_speed = m_pull = 0;    // the tug leaves
    if (back && m_run <= stop + 0.1f) m_here = m_leave, m_speed = m_pull = 0;
    Place();
}

// On one of its ways, and straight on before and behind it.
static Vec3 On(const RoundedWay& along, float run) {
    Vec3 way{0};
    const Vec3 at = along.At(run, way);
    return at + way * std::max(run - along.Length(), 0.f);
}
Vec3 TaxiDrive::At(float run, Vec3& way) const {
    if (run >= 0 || m_push.Length() <= 0) return m_way.At(run, way);
    return m_push.At(m_push.Length() + run, way);
}
// Its nose wheel and its main wheels are on the way: so it turns evenly.
void TaxiDrive::Place() {
    const float half = m_size * 0.17f;
    const bool pushed = m_run < 0 && m_push.Length() > 0;
    const RoundedWay& along = pushed ? m_push : m_way;
    const float run = pushed ? m_push.Length() + m_run : m_run;
    const Vec3 ahead = On(along, run + half), behind = On(along, run - half), way = pushed ? behind - ahead : ahead - behind;
    m_airplane->SetPosition((ahead + behind) / 2.f);
    if (std::abs(way.x) + std::abs(way.z) > 0.01f) m_airplane->SetRotation(FromEuler({0, Degrees(std::atan2(way.x, way.z)), 0}));
}

void TaxiDrive::Look(float farthest) {
    m_untilLook = 0.2f;
    Vec3 way;
    for (size_t i = 0; i < m_ahead.size(); ++i) m_ahead[i] = At(m_run + float(i) * Apart, way);
    m_corner = kFree;
    for (size_t i = 0; i + 2 < m_ahead.size(); ++i) {  // slow enough for each corner once it is there
        const float turn = std::abs(CurvedRoll::signedAngle(m_ahead[i + 1] - m_ahead[i], m_ahead[i + 2] - m_ahead[i + 1]));
        if (turn > 3) m_corner = std::min(m_corner, std::sqrt(1.1f * Apart / Radians(turn) + 2 * kBrakes * float(i) * Apart));
    }
    TakePlayer();
    const TaxiDrive* first = First();
    if (m_leave < m_here) {                            // it is towed back, if nobody has come there
        m_here = std::clamp(PlaceAt(m_run) + 2, m_leave + 1, m_here);       // who follows it can, too
        for (size_t i = std::min(PlaceAt(m_run), m_here - 1); i >= m_leave && i < m_here; --i) {
            if (IsFree(i, i + 1)) continue;
            m_leave = std::min(i + 1, m_here);
            Settle();
            break;
        }
        return;
    }
    m_room = std::min(RoomBeforePlayer(), RoomBeforeRunways());
    m_held = m_room < 1;
    m_here = std::min(PlaceAt(m_run + 1), m_leave);    // who stands at its end has left those before
    const float wanted = m_run + std::min({m_room, farthest, Square(m_speed) / (2 * kBrakes) + 3 * Apart});
    bool more = true;
    while (more && m_leave + 1 < m_places.size() && m_places[m_leave].run < wanted) more = GoesOn(first);
    m_refused = !more;
    if (m_leave + 1 < m_places.size()) m_room = std::min(m_room, m_places[m_leave].run - m_run);
    if (first == &Player() && m_held && m_waits > 5 && m_leave > m_here) m_leave = m_here, Settle();     // it won't get there: he stands in its way
    if (first && m_waits > 5 && m_here == m_leave) MakeRoom(*first);
}

// ---- The others ---------------------------------------------------------------------------------------------------------------------------------------
float TaxiDrive::Between(const TaxiDrive& other) const { return (m_size + other.m_size) / 2 + kGap; }

// The first of its places, from that one on, so near to there; their number: none. It leaves out those that can't be.
size_t TaxiDrive::NextNear(Vec2 there, float metres, size_t i) const {
    constexpr float apart = 1.5f * Apart;              // the most between two, where it turns from its push onto its way
    while (i < m_places.size()) {
        const float far = glm::distance(m_places[i].at, there) - metres;
        if (far < 0) return i;
        i += 1 + size_t(far / apart);
    }
    return m_places.size();
}
// Nobody is there, or has leave to go there. Who comes from so near that he can't help it may still drive away.
bool TaxiDrive::IsFree(size_t place, size_t from) const {
    const Vec2 there = m_places[place].at, here = m_places[from].at;
    for (auto* other : all_) {
        if (other == this) continue;
        const auto [least, most] = std::minmax(other->m_here, other->m_leave);
        for (size_t i = least; (i = other->NextNear(there, Between(*other), i)) <= most; ++i)
            if (place == from || Far2(there, other->m_places[i].at) < Far2(here, other->m_places[i].at)) return false;
    }
    return true;
}
bool TaxiDrive::GoesOn(const TaxiDrive* first) {
    size_t to = m_leave + 1;
    while (!m_places[to].stops) ++to;
    for (size_t i = m_leave + 1; i <= to; ++i) if (!IsFree(i, i - 1)) return false;
    if (MeetsPlayer(m_leave, to)) return false;
    const bool apart = first && (Through(nullptr, this), first->m_through);
    const bool jam = first == &Player() && (Through(), !first->m_through && !m_through);
    const int before = Trouble();
    std::swap(m_leave, to);
    Settle();
    auto fromHim = [&](size_t place) { return Far2(m_places[place].at, first->m_places[first->m_leave].at); };
    const bool back = jam && StandsBefore(*first) && fromHim(m_leave) < fromHim(to);            // towards the player, who can't go on: it was towed back for him
    if (Trouble() <= before && !back && !(apart && IsInWayOf(*first))) return true;
    m_leave = to;
    Settle();
    return false;
}
// Who has waited for longest: nobody new comes onto his way, or onto that of those whom he waits for. The player need not wait for long.
const TaxiDrive* TaxiDrive::First() const {
    const TaxiDrive& player = Player();
    if (this == &player) return nullptr;
    if (player.m_airplane && player.m_refused && player.m_waits > 3) return &player;
    const TaxiDrive* first = nullptr;
    for (auto* one : all_) if (one != &player && one->m_refused && !one->m_held && one->m_waits > (first ? first->m_waits : kPatience)) first = one;
    return first == this ? nullptr : first;
}
bool TaxiDrive::TakesAll() {
    TakePlayer();
    const size_t before = m_leave;
    const TaxiDrive* first = First();
    while (m_leave + 1 < m_places.size()) {
        if (GoesOn(first)) continue;
        m_leave = before;
        Settle();
        return false;
    }
    return true;
}
// Somebody came towards it who had no leave for it, and neither can go on: it is towed back until he can, or as far as it can.
void TaxiDrive::MakeRoom(const TaxiDrive& first) {
    const Vec2 his = first.m_places[first.m_leave].at;
    const bool faces = m_here > 0 && Far2(his, m_places[m_here - 1].at) > Far2(his, m_places[m_here].at);        // who comes from behind has to wait
    if (!faces || !StandsBefore(first) || !IsStuck()) return;
    size_t farthest = m_here;
    for (size_t i = m_here; i-- > m_first && IsFree(i, i + 1);) {
        if (!m_places[i].stops) continue;
        m_leave = farthest = i;
        Settle();
        if (!StandsBefore(first)) return;
    }
    m_leave = farthest;
    Settle();
}

bool TaxiDrive::StandsBefore(const TaxiDrive& other) const {
    const Spot &here = m_places[m_leave], &his = other.m_places[other.m_leave];
    if (here.runway && here.runway != his.runway && here.runway == other.m_places.back().runway) return true;            // he needs all of it
    const float near = std::min(Between(other), std::sqrt(std::max(Far2(here.at, his.at) - 1, 0.f)));
    return other.NextNear(here.at, near, other.m_leave + 1) < other.m_places.size();
}
void TaxiDrive::Settle() {
    m_before.clear();
    for (auto* other : all_) {
        if (other == this) continue;
        std::erase(other->m_before, this);
        if (other->StandsBefore(*this)) m_before.push_back(other);
        if (StandsBefore(*other)) other->m_before.push_back(this);
    }
}
// One after the other drives to its end, past those who stand where their leave ends.
int TaxiDrive::Through(const TaxiDrive* without, const TaxiDrive* stays, const TaxiDrive* orThis) {
    int through = 0;
    for (auto* one : all_) one->m_through = one == without || one == orThis;
    for (bool more = true; more;) {
        more = false;
        for (auto* one : all_) {
            if (one->m_through || one == stays || !std::ranges::all_of(one->m_before, [](auto* other) { return other->m_through; })) continue;
            one->m_through = more = true;
            ++through;
        }
    }
    return through;
}
int TaxiDrive::Trouble(const TaxiDrive* without) {
    const TaxiDrive* player = &Player();
    auto count = [&](const TaxiDrive* a, const TaxiDrive* b) { return int(std::ranges::count_if(all_, [&](auto* one) { return one != a && one != b; })) - Through(a, nullptr, b); };
    const int others = count(without, player);
    return player->m_airplane ? 1000 * others + count(without, nullptr) : others;
}

// ---- The player ---------------------------------------------------------------------------------------------------------------------------------------
TaxiDrive& TaxiDrive::Player() {
    static TaxiDrive player;
    return player;
}
// He has a way, too: over the airport, and already while he comes down the one that he will have.
void TaxiDrive::TakePlayer() {
    static uint64_t looked = 0;
    static float stands = 0, waits = 0;                // seconds; because of others
    static double then = 0;
    TaxiDrive& player = Player();
    if (Time::frame - looked < 15 && player.m_airplane) return;
    looked = Time::frame;
    const float since = float(std::clamp(Time::now - std::exchange(then, Time::now), 0.0, 5.0));
    player.End();
    auto* live = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
    if (!live || !live->ActiveAircraft) return;
    Aircraft& plane = *live->ActiveAircraft;
    using Phase = Level_LiveBase::Status;
    const Phase phase = live->AircraftStatus();
    const bool lines = phase == Phase::INFLIGHT && plane.Stato != eAereoState::INVOLO && plane.AtterratoIn.empty() && RW_FlightActivityEnum::IsTakeoff(RW_Main::Activity->Type);
    const bool taxis = phase == Phase::TAXI_START || phase == Phase::TAXI_END || lines;
    std::vector<Vec3> path;
    for (int i = 0; i < live->TaxiwayPointCount(); ++i) if (phase == Phase::TAXI_START_GATE || (taxis && !lines && i >= std::max(Level_LiveBase::NextTaxiwayPointIndex, 1))) path.push_back(live->GetTaxyWayPoint(i));
    const Vec3 here = plane.node->Position(), ahead = plane.node->Forward();
    if (taxis && path.size() > 0 && glm::dot(path[0] - here, ahead) < 0) path = {here + ahead * 250.f};              // he goes elsewhere
    if (taxis) path.insert(path.begin(), here);
    if (const auto end = phase == Phase::TAXI_END || path.empty() ? Ref<RW_ILS>() : RW_OtherAirplane::Runway(RW_Main::Flight->departureAirport(), RW_Main::Flight->AssignedTakeoffRunway())) {            // and onto the runway
        const Vec3 start = end->node->Position(), along = end->node->Forward(), on = start + along * glm::dot(path.back() - start, along);
        if (glm::distance(path.back(), on) > 30 && glm::distance(path.back(), on) < 250) path.insert(path.end(), {on, on + along * 60.f});
    }
    else if (path.empty()) if (path = live->ComingTaxiway(); path.empty() && plane.Stato != eAereoState::INVOLO) path.push_back(plane.node->Position());
    if (path.empty()) return;
    player.Take(*plane.node);
    if (phase == Phase::TAXI_START_GATE) player.IsPushed(PushBackWay(path, path[0]), path);
    else player.SetWay(std::move(path));
    stands = plane.Velocita < 0.5f ? stands + since : 0;
    const float reach = std::min(250.f, RoomOfPlayer() - Apart);         // metres that he will soon need
    bool more = taxis;
    while (more && player.m_leave + 1 < player.m_places.size() && player.m_places[player.m_leave].run < reach) more = player.GoesOn(nullptr);
    player.m_refused = taxis && !more;
    waits = player.m_refused && stands > 0 ? waits + since : 0;
    player.m_waits = waits;
    if (plane.Stato == eAereoState::INVOLO) s_soonest = glm::distance(Flat(plane.node->Position()), player.m_places[0].at) / 90;
    else s_soonest = phase == Phase::TAXI_START_GATE ? 20.f : RoomOfPlayer() < kFree || stands > (player.m_refused ? 90 : 60) ? -1.f : 0.f;
    if (stands > 6) player.m_leave = 0, player.Settle();                 // he waits: who is in his way may need that room to leave it
}
// Two who come towards each other on one way get stuck, and he does not ask before he drives: so who would be against him waits beside his way
// until he is past. It may still go before him if it is gone in time, or if he stands for long.
bool TaxiDrive::MeetsPlayer(size_t from, size_t to) const {
    constexpr float drives = 8, his = 12, pushed = 2, comesDown = 60, spare = 15;         // m/s; seconds
    const TaxiDrive& player = Player();
    const auto& way = player.m_places;
    if (this == &player || !player.m_airplane || way.size() < 3 || s_soonest < 0) return false;
    const float near = Between(player);
    auto along = [](const std::vector<Spot>& places, size_t i) { i = std::min(i, places.size() - 2); return places[i + 1].at - places[i].at; };
    bool against = false;
    auto meets = [&](size_t i) {                       // the first place where he is near this one
        const size_t first = player.NextNear(m_places[i].at, near, 0);
        for (size_t j = first; j < way.size(); j = player.NextNear(m_places[i].at, near, j + 1)) {
            const Vec2 a = along(way, j), b = along(m_places, i);
            against |= m_places[i].run >= 0 && glm::dot(a, b) < -0.5f * glm::length(a) * glm::length(b);
        }
        return first;
    };
    const bool push = m_places[from].run < 0, jumps = from == to;
    if (!push && !jumps && meets(from) < way.size()) return false;       // it is there already: the sooner it goes on, the better
    size_t i = jumps ? from : from + 1, first = way.size(), soon = way.size();
    while (i <= to && meets(i) == way.size()) ++i;
    if (i > to) return false;
    against = false;
    size_t gone = i;
    for (size_t at = way.size(); gone < m_places.size() && (at = meets(gone)) < way.size(); ++gone) {
        first = std::min(first, at);
        if (m_places[gone].run < 60) soon = first;
    }
    const float lands = jumps ? 0 : glm::distance(Flat(m_airplane->Position()), m_places[m_here].at) / comesDown;         // seconds until it is there at all
    auto until = [&](float run) { return lands + std::max(-m_run, 0.f) / pushed + std::max(run - std::max(m_run, 0.f), 0.f) / drives + spare; };
    auto comes = [&](size_t place) { return s_soonest + std::max(way[place].run, 0.f) / his; };
    if (against) return comes(first) < until(m_places[std::min(gone, m_places.size() - 1)].run);
    return m_places[i].run < 0 && comes(soon) < until(60);
}
bool TaxiDrive::PlayerIsStuck() {
    constexpr float patience = 60, queue = 200;        // seconds; the other one also where all could still come to their ends
    const TaxiDrive& player = Player();
    static double towed = -1e6;                        // when somebody was last towed back
    if (std::ranges::any_of(all_, [](auto* one) { return one->m_leave < one->m_here; })) towed = Time::now;
    const bool helped = std::abs(Time::now - towed) < 20;
    return player.m_airplane && (player.m_waits > queue || (player.m_waits > patience && !helped && player.IsStuck()));
}
std::vector<Ref<Node>> TaxiDrive::AgainstPlayer() {
    constexpr float soon = 300;                        // metres
    TakePlayer();
    const TaxiDrive& player = Player();
    std::vector<Ref<Node>> all;
    if (!player.m_airplane) return all;
    const bool stuck = PlayerIsStuck();
    const float before = std::exchange(s_soonest, std::max(s_soonest, 0.f));
    for (auto* one : all_) {
        if (one == &player) continue;
        const Vec2 at = Flat(one->m_airplane->Position());
        auto keeps = [&](const Spot& place) { return place.run < soon && Far2(place.at, at) < Square(one->Between(player)); };
        if (one->MeetsPlayer(one->m_here, one->m_here) || (stuck && std::ranges::any_of(player.m_places, keeps))) all.push_back(one->m_airplane);
    }
    s_soonest = before;
    return all;
}
float TaxiDrive::RoomBeforePlayer() const {
    const auto& places = PlayersPlaces();
    if (places.empty()) return kFree;
    const float near = (m_size + SizeOf(*Level::ActiveLevel->ActiveAircraft->node)) / 2 + kGap, now = glm::distance(places[0], m_ahead[0]);
    auto inHisWay = [&](Vec3 place) { return std::any_of(places.begin() + 1, places.end(), [&](Vec3 his) { return Near(his, place, near); }); };
    bool leaves = inHisWay(m_ahead[0]);                // it can't stay there: out of his way
    for (size_t i = 1; i < m_ahead.size(); ++i) {
        const Vec3 there = m_ahead[i];
        const bool disturbs = inHisWay(there);
        leaves = leaves && disturbs;
        if ((disturbs && !leaves) || (Near(places[0], there, near) && glm::distance(places[0], there) < now)) return float(i - 1) * Apart;
    }
    return kFree;
}

// None drives across a runway that the player needs, or on which others roll or come down. When it may line up on its own its pilot knows.
float TaxiDrive::RoomBeforeRunways() const {
    for (size_t i = m_here + 1; i < m_places.size() && m_places[i].run < m_run + 180; ++i) {
        const uint32_t runway = m_places[i].runway;
        if (runway && runway != m_places[i - 1].runway && runway != m_places.back().runway && RW_OtherAirplane::IsRunwayInUse(runway, m_places[i].at)) return m_places[i - 1].run - m_run;
    }
    return kFree;
}

}  // namespace game
