#include "flight/traffic/taxi_drive.h"

#include "flight/guidance/taxiway_path_ribbon.h"
#include "flight/levels/level_live_base.h"
#include "flight/traffic/rw_other_airplane.h"
#include "world/navigation/rw_ils.h"

namespace game {

static constexpr float kCorner = 40, kGap = 12, kFree = 1e6f;            // metres: radius of its turns, as the pavement has them; between two that wait
static constexpr float kRunway = 60;                                     // from a runway's middle: who is farther doesn't disturb it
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
    Vec3 way;
    for (int i = 1; i < (at.segment < 0 ? 6 : 10); ++i) places.push_back(at.segment < 0 ? here + player->node->Forward() * (float(i) * apart) : band->Way().At(at.run + float(i) * apart, way));
    return places;
}
static bool NearPlayersWay(Vec2 place, float metres) { return std::ranges::any_of(PlayersPlaces(), [&](Vec3 his) { return Far2(Flat(his), place) < metres * metres; }); }

void TaxiDrive::Take(Node& airplane) {
    End();
    m_airplane = &airplane, m_size = SizeOf(airplane);
    m_run = m_speed = m_waits = m_untilLook = 0, m_refused = m_held = false;
    m_here = m_leave = 0;
    all_.push_back(this);
}
void TaxiDrive::SetPlaces(std::initializer_list<const RoundedWay*> ways) {
    m_places.clear();
    Vec3 along;
    for (auto* way : ways) {
        for (float run = 0; run < way->Length(); run += Apart) m_places.push_back(Flat(way->At(run, along)));
        m_places.push_back(Flat(way->At(way->Length(), along)));
    }
}
void TaxiDrive::Begin(Node& airplane, std::vector<Vec3> path, float speed) {
    Take(airplane);
    m_speed = speed, m_backwards = false;
    m_way.Set(std::move(path), kCorner);
    SetPlaces({&m_way});
    Settle();
    Place();
}
bool TaxiDrive::JumpTo(float run) {
    m_here = m_leave = std::min(size_t(run / Apart), m_places.size() - 1);
    m_run = std::min(float(m_here) * Apart, m_way.Length());             // that very place: between two it would stand too near to others
    Settle();
    if (NearPlayersWay(m_places[m_here], m_size / 2 + 120) || !IsFree(m_here, {}) || Stuck() > Stuck(this)) return false;
    Place();
    return true;
}
bool TaxiDrive::Push(Node& airplane, const RoundedWay& back, std::vector<Vec3> path) {
    Take(airplane);
    m_way = back, m_backwards = true;
    Vec3 way;
    path.front() = back.At(back.Length(), way);
    RoundedWay next;
    next.Set(std::move(path), kCorner);
    SetPlaces({&back, &next});
    m_leave = size_t(std::ceil(back.Length() / Apart));
    Settle();
    const TaxiDrive* first = First();
    bool free = Stuck() <= Stuck(this) && !(first && (Through(this), first->m_through) && IsInWayOf(*first));
    for (size_t i = 1; i <= m_leave && free; ++i) free = IsFree(i, m_places[0]) && !NearPlayersWay(m_places[i], m_size / 2 + 100);
    if (!free) End();
    return free;
}
void TaxiDrive::End() {
    m_airplane = nullptr;
    std::erase(all_, this);
    m_before.clear();
    for (auto* other : all_) std::erase(other->m_before, this);
}

// ---- Driving ---------------------------------------------------------------------------------------------------------------------------------------
static constexpr float kBrakes = 2.5f, kPulls = 1.2f;                    // m/s2
void TaxiDrive::Drive(float fastest, float dt, float farthest) {
    if (!m_airplane) return;
    if ((m_untilLook -= dt) <= 0) Look(farthest);
    auto before = [&](float metres) { return std::sqrt(2 * kBrakes * std::max(metres, 0.f)); };
    const float wanted = std::min({fastest, m_corner, before(m_room), before(farthest), before(Left()) + 0.3f});
    m_speed = MoveTowards(m_speed, wanted, (wanted < m_speed ? 2 * kBrakes : kPulls) * dt);
    m_waits = m_speed < 0.1f && (m_refused || m_held) ? m_waits + dt : 0;
    const float way = std::min(m_speed * dt, Left());
    m_run += way, m_room -= way;
    Place();
}
void TaxiDrive::Place() {
    Vec3 way;
    m_airplane->SetPosition(m_way.At(m_run, way));
    if (m_backwards) way = -way;
    m_airplane->SetRotation(FromEuler({0, Degrees(std::atan2(way.x, way.z)), 0}));
}

void TaxiDrive::Look(float farthest) {
    m_untilLook = 0.2f;
    Vec3 way;
    for (size_t i = 0; i < m_ahead.size(); ++i) m_ahead[i] = m_way.At(m_run + float(i) * Apart, way);
    m_corner = kFree;
    for (size_t i = 1; i < 4; ++i) {
        const float turn = std::abs(CurvedRoll::signedAngle(m_ahead[i] - m_ahead[i - 1], m_ahead[i + 1] - m_ahead[i]));
        if (turn > 3) m_corner = std::min(m_corner, std::sqrt(1.6f * Apart / Radians(turn)));
    }
    TakePlayer();
    m_room = std::min({RoomBeforePlayer(), RoomBeforePlayersWay(), RoomBeforeRunways()});
    m_held = m_room < 1;
    m_here = std::min(size_t((m_run + 1) / Apart), m_leave);             // who stands at its end has left those before
    if (m_backwards) return;
    const float wanted = m_run + std::min({m_room, farthest, Square(m_speed) / (2 * kBrakes) + 3 * Apart});
    bool more = true;
    while (more && m_leave + 1 < m_places.size() && float(m_leave) * Apart < wanted) more = GoesOn();
    m_refused = !more;
    if (m_leave + 1 < m_places.size()) m_room = std::min(m_room, float(m_leave) * Apart - m_run);
}

// ---- The others ---------------------------------------------------------------------------------------------------------------------------------------
float TaxiDrive::Between(const TaxiDrive& other) const { return (m_size + other.m_size) / 2 + kGap; }

// Nobody is there, or has leave to go there. Who comes from so near that he can't help it may still drive away.
bool TaxiDrive::IsFree(size_t place, std::optional<Vec2> from) const {
    const Vec2 there = m_places[place];
    for (auto* other : all_) {
        if (other == this) continue;
        const float near = Square(Between(*other));
        for (size_t i = other->m_here; i <= other->m_leave; ++i)
            if (const float far = Far2(there, other->m_places[i]); far < near && (!from || far < Far2(*from, other->m_places[i]))) return false;
    }
    return true;
}
bool TaxiDrive::GoesOn() {
    if (!IsFree(m_leave + 1, m_places[m_leave])) return false;
    const TaxiDrive* first = First();
    const bool apart = first && (Through(nullptr, this), first->m_through);
    const int before = Stuck();
    ++m_leave;
    Settle();
    if (Stuck() <= before && !(apart && IsInWayOf(*first))) return true;
    --m_leave;
    Settle();
    return false;
}
// Who has waited for longest: nobody new comes onto his way, or onto that of those whom he waits for.
const TaxiDrive* TaxiDrive::First() const {
    constexpr float patience = 20;                     // seconds
    const TaxiDrive* first = nullptr;
    for (auto* one : all_) if (one->m_refused && one->m_waits > (first ? first->m_waits : patience)) first = one;
    return first == this ? nullptr : first;
}

bool TaxiDrive::StandsBefore(const TaxiDrive& other) const {
    const Vec2 here = m_places[m_leave];
    const float near = std::min(Square(Between(other)), Far2(here, other.m_places[other.m_leave]) - 1);
    return std::any_of(other.m_places.begin() + std::ptrdiff_t(other.m_leave) + 1, other.m_places.end(), [&](Vec2 his) { return Far2(his, here) < near; });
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
int TaxiDrive::Through(const TaxiDrive* without, const TaxiDrive* stays) {
    int through = 0;
    for (auto* one : all_) one->m_through = one == without;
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

// ---- The player ---------------------------------------------------------------------------------------------------------------------------------------
// He is one of them, so that nobody stops for ever where he has to pass.
void TaxiDrive::TakePlayer() {
    static TaxiDrive player;
    static uint64_t looked = 0;
    if (Time::frame - looked < 15 && player.m_airplane) return;
    looked = Time::frame;
    player.End();
    auto* live = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
    if (!live || !live->ActiveAircraft || live->ActiveAircraft->Stato == eAereoState::INVOLO) return;
    std::vector<Vec3> path{live->ActiveAircraft->node->Position()};
    using Phase = Level_LiveBase::Status;
    if (const auto phase = live->AircraftStatus(); phase == Phase::TAXI_START_GATE || phase == Phase::TAXI_START || phase == Phase::TAXI_END)
        for (int i = std::max(Level_LiveBase::NextTaxiwayPointIndex, 1); i < live->TaxiwayPointCount(); ++i) path.push_back(live->GetTaxyWayPoint(i));
    player.Take(*live->ActiveAircraft->node);
    player.m_way.Set(std::move(path), kCorner);
    player.SetPlaces({&player.m_way});
    player.Settle();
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

// None drives onto a runway that the player needs, or on which others roll or come down.
float TaxiDrive::RoomBeforeRunways() const {
    for (auto& ils : RW_ILS::AllILSs) {
        if (!ils) continue;
        const Vec3 start = ils->node->Position(), axis = ils->node->Forward();
        auto aside = [&](Vec3 at) { return std::abs((at.x - start.x) * axis.z - (at.z - start.z) * axis.x); };
        const float wide = kRunway + m_size / 2;
        if (aside(m_ahead[0]) < wide || aside(m_ahead[0]) > wide + float(m_ahead.size()) * Apart) continue;
        const auto on = std::ranges::find_if(m_ahead, [&](Vec3 at) { return aside(at) < wide; });
        if (on == m_ahead.end()) continue;
        const float along = glm::dot(*on - start, axis);
        if (along < -kRunway || along > ils->Length() + kRunway) continue;
        if (ils->IsRunwayBusy || RW_OtherAirplane::RollsOn(*ils, 3500)) return float(on - m_ahead.begin() - 1) * Apart;
    }
    return kFree;
}

// Both ways go over the same points, but one of them backwards.
static bool Opposed(const std::vector<Vec3>& a, const std::vector<Vec3>& b, size_t (&from)[2], size_t (&to)[2]) {
    for (size_t i = 1; i < a.size(); ++i)
        for (size_t j = 1; j < b.size(); ++j) {
            if (!Near(a[i - 1], b[j], 1) || !Near(a[i], b[j - 1], 1)) continue;
            from[0] = i - 1, to[1] = j;
            while (i + 1 < a.size() && j > 1 && Near(a[i + 1], b[j - 2], 1)) ++i, --j;
            to[0] = i, from[1] = j - 1;
            return true;
        }
    return false;
}
// Before a stretch on which the player will come towards it, unless it is through long before him.
float TaxiDrive::RoomBeforePlayersWay() const {
    auto* live = dynamic_cast<Level_LiveBase*>(Level::ActiveLevel.Get());
    using Phase = Level_LiveBase::Status;
    if (m_backwards || !live || !live->ActiveAircraft || (live->AircraftStatus() != Phase::TAXI_START && live->AircraftStatus() != Phase::TAXI_END)) return kFree;
    std::vector<Vec3> player;
    for (int i = std::max(Level_LiveBase::NextTaxiwayPointIndex - 1, 0); i < live->TaxiwayPointCount(); ++i) player.push_back(live->GetTaxyWayPoint(i));
    size_t from[2], to[2];
    if (!Opposed(m_way.points, player, from, to)) return kFree;
    const float left = m_way.lenghts[from[0]] - m_size - kGap - m_run, through = m_way.lenghts[to[0]] - m_run;
    if (left < 0) return kFree;
    constexpr float fast = 15, spare = 15;             // m/s, seconds
    const float speed = live->ActiveAircraft->Velocita, way = glm::distance(live->ActiveAircraft->node->Position(), player[from[1]]);
    return speed < 0.5f || through / fast + spare < way / std::max(speed, 8.f) ? kFree : left;
}
bool TaxiDrive::FacesPlayer() const {
    auto level = Level::ActiveLevel;
    if (!m_airplane || !level || !level->ActiveAircraft) return false;
    const Node& player = *level->ActiveAircraft->node;
    const Vec3 way = player.Position() - m_airplane->Position();
    return glm::length(way) < 150 && glm::dot(way, m_airplane->Forward()) > 0 && glm::dot(player.Forward(), m_airplane->Forward()) < -0.5f;
}

}  // namespace game
