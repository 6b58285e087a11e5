#include "flight/traffic/taxi_drive.h"

#include "flight/guidance/taxiway_path_ribbon.h"
#include "flight/levels/level_live_base.h"
#include "world/navigation/rw_ils.h"

namespace game {

static constexpr float kCorner = 30, kGap = 12, kFree = 1e6f;            // metres: radius of its turns; between two that wait
static constexpr float kRunway = 60;                                     // from a runway's middle: who is farther doesn't disturb it
static bool Near(Vec3 a, Vec3 b, float metres) { return Square(a.x - b.x) + Square(a.z - b.z) < metres * metres; }

float TaxiDrive::SizeOf(const Node& airplane) {
    auto body = airplane.Get<Body>();
    return body ? std::max({body->size.x, body->size.z, 15.f}) : 36;
}
float TaxiDrive::SpanOf(const Ref<Node>& airplane) {
    auto body = airplane ? airplane->Get<Body>() : Ref<Body>();
    return body ? body->size.x : 36;
}

void TaxiDrive::Take(Node& airplane) {
    End();
    m_airplane = &airplane, m_size = SizeOf(airplane);
    m_run = m_speed = m_waits = 0;
}
void TaxiDrive::Begin(Node& airplane, std::vector<Vec3> path, float run, float speed) {
    Take(airplane);
    m_run = run, m_speed = speed, m_backwards = false;
    m_way.Set(std::move(path), kCorner);
    FindTracks();
    Look();
    Place();
}
bool TaxiDrive::Push(Node& airplane, const RoundedWay& back, std::vector<Vec3> path) {
    Take(airplane);
    m_way = back, m_backwards = true;
    Vec3 way;
    path.front() = back.At(back.Length(), way);
    m_next.Set(std::move(path), kCorner);
    FindTracks();
    constexpr float brakes = 80;                       // metres
    for (Single& track : tracks_) {
        if (track.a != this) continue;
        const float near = (m_size + track.b->m_size) / 2 + kGap, his = track.b->RunOfTrack();
        if (his < track.bTo + near && his > track.bFrom - near - brakes) return End(), false;
        track.first = this;                            // the others wait until it has come out again
    }
    Look();
    return true;
}
void TaxiDrive::End() {
    m_airplane = nullptr;
    std::erase_if(tracks_, [this](auto& track) { return track.a == this || track.b == this; });
}

// ---- Driving ---------------------------------------------------------------------------------------------------------------------------------------
void TaxiDrive::Drive(float fastest, float dt) {
    if (!m_airplane) return;
    if ((m_untilLook -= dt) <= 0) Look();
    constexpr float brakes = 2.5f, pulls = 1.2f;       // m/s2
    auto before = [&](float metres) { return std::sqrt(2 * brakes * std::max(metres, 0.f)); };
    const float wanted = std::min({fastest, m_corner, before(m_room), before(Left()) + 0.3f});
    m_speed = MoveTowards(m_speed, wanted, (wanted < m_speed ? 2 * brakes : pulls) * dt);
    m_waits = m_speed < 0.1f && m_room < 1 ? m_waits + dt : 0;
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

void TaxiDrive::Look() {
    m_untilLook = 0.2f;
    Vec3 way;
    for (int i = 0; i < Samples; ++i) m_ahead[size_t(i)] = m_way.At(m_run + float(i) * Apart, way);
    m_corner = kFree;
    for (size_t i = 1; i < 4; ++i) {
        const float turn = std::abs(CurvedRoll::signedAngle(m_ahead[i] - m_ahead[i - 1], m_ahead[i + 1] - m_ahead[i]));
        if (turn > 3) m_corner = std::min(m_corner, std::sqrt(1.6f * Apart / Radians(turn)));
    }
    m_room = std::min({RoomBeforeTracks(), RoomBeforePlayer(), RoomBeforePlayersWay(), RoomBeforeRunways()});
    for (TaxiDrive* other : all_)
        if (other != this && other->m_airplane && Near(other->m_ahead[0], m_ahead[0], 2 * Samples * Apart))
            m_room = std::min(m_room, RoomBefore(*other));
}

// ---- The others ---------------------------------------------------------------------------------------------------------------------------------------
// As far as it may drive without coming near to any place where the other one will be, unless it comes first there. Never into him.
float TaxiDrive::RoomBefore(const TaxiDrive& other) const {
    const float touch = (m_size + other.m_size) / 2 + 3, near = touch + kGap - 3;
    const bool older = m_number < other.m_number;
    const auto& others = other.m_ahead;
    int mine = Samples, his = Samples, him = Samples;
    for (int i = 0; i < Samples; ++i) {
        for (int j = 0; j < Samples; ++j) if (Near(others[size_t(j)], m_ahead[size_t(i)], near)) mine = std::min(mine, i), his = std::min(his, j);
        if (i && him == Samples && Near(others[0], m_ahead[size_t(i)], touch) && glm::distance(others[0], m_ahead[size_t(i)]) < glm::distance(others[0], m_ahead[0])) him = i;
    }
    const float before = him == Samples ? kFree : float(him - 1) * Apart;
    if (mine == Samples) return kFree;
    if (mine == 0 && his == 0) {                       // side by side: whoever has the other before him waits
        const Vec3 to = others[0] - m_ahead[0];
        const bool ahead = glm::dot(to, m_ahead[1] - m_ahead[0]) > 0, seesMe = glm::dot(to, others[1] - others[0]) < 0;
        return ahead && (!seesMe || !older) ? 0 : before;
    }
    return mine < his || (mine == his && older) ? before : float(std::max(mine - 1, 0)) * Apart;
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
float TaxiDrive::RoomBeforePlayer() const {
    const auto& places = PlayersPlaces();
    if (places.empty()) return kFree;
    const float near = (m_size + SizeOf(*Level::ActiveLevel->ActiveAircraft->node)) / 2 + kGap, now = glm::distance(places[0], m_ahead[0]);
    auto inHisWay = [&](Vec3 place) { return std::any_of(places.begin() + 1, places.end(), [&](Vec3 his) { return Near(his, place, near); }); };
    bool leaves = inHisWay(m_ahead[0]);                // it can't stay there: out of his way
    for (int i = 1; i < Samples; ++i) {
        const Vec3 there = m_ahead[size_t(i)];
        const bool disturbs = inHisWay(there);
        leaves = leaves && disturbs;
        if ((disturbs && !leaves) || (Near(places[0], there, near) && glm::distance(places[0], there) < now)) return float(i - 1) * Apart;
    }
    return kFree;
}

// None drives onto a runway that the player needs.
float TaxiDrive::RoomBeforeRunways() const {
    for (auto& ils : RW_ILS::AllILSs) {
        if (!ils || !ils->IsRunwayBusy) continue;
        auto runway = ils->node->Parent() ? ils->node->Parent()->Get<BoxCollider>() : Ref<BoxCollider>();
        if (!runway) continue;
        const Vec3 middle = runway->node->Position(), axis = runway->node->Forward();
        auto on = [&](Vec3 at) {
            const float along = glm::dot(at - middle, axis);
            return std::abs(along) < runway->Size().z / 2 + kRunway && glm::length(Vec3(at.x - middle.x, 0, at.z - middle.z) - axis * along) < kRunway + m_size / 2;
        };
        for (int i = 1; i < Samples && !on(m_ahead[0]); ++i) if (on(m_ahead[size_t(i)])) return float(i - 1) * Apart;
    }
    return kFree;
}

// ---- Towards each other ---------------------------------------------------------------------------------------------------------------------------------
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
void TaxiDrive::FindTracks() {
    size_t from[2], to[2];
    const RoundedWay& mine = Track();
    for (TaxiDrive* other : all_) {
        const RoundedWay& his = other->Track();
        if (other == this || !other->m_airplane || !Opposed(mine.points, his.points, from, to)) continue;
        Single track{this, other, mine.lenghts[from[0]], mine.lenghts[to[0]], his.lenghts[from[1]], his.lenghts[to[1]]};
        // Who begins in the other one's way, as after a push, can't wait before it.
        const float near = (m_size + other->m_size) / 2 + kGap;
        auto begins = [&](const RoundedWay& a, const RoundedWay& b, float after) { return b.Nearest(a.points[0], near).run > after && b.Nearest(a.points[0]).distance < near; };
        if (begins(mine, his, track.bFrom)) track.aFrom = -1000;
        if (begins(his, mine, track.aFrom)) track.bFrom = -1000;
        tracks_.push_back(track);
    }
}
float TaxiDrive::RoomBeforeTracks() {
    float room = kFree;
    if (m_backwards) return room;
    for (Single& track : tracks_) {
        if (track.a != this && track.b != this) continue;
        const bool isA = track.a == this;
        TaxiDrive& other = isA ? *track.b : *track.a;
        const float near = (m_size + other.m_size) / 2 + kGap, from = isA ? track.aFrom : track.bFrom, hisFrom = isA ? track.bFrom : track.aFrom;
        if (other.RunOfTrack() > (isA ? track.bTo : track.aTo) + near || m_run > (isA ? track.aTo : track.bTo)) continue;               // one is through
        const float left = from - near - m_run, his = hisFrom - near - other.RunOfTrack();
        constexpr float decide = 300;                  // metres before it
        if (!track.first && std::min(left, his) < decide) track.first = left < his || (left == his && m_number < other.m_number) ? this : &other;
        if (track.first && track.first != this) room = std::min(room, left);
    }
    return room;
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

bool TaxiDrive::MayStandAt(float run) const {
    for (const Single& track : tracks_) {
        const bool isA = track.a == this;
        if (!isA && track.b != this) continue;
        const TaxiDrive& other = isA ? *track.b : *track.a;
        const float near = (m_size + other.m_size) / 2 + kGap;
        if (other.RunOfTrack() < (isA ? track.bTo : track.aTo) + near && run > (isA ? track.aFrom : track.bFrom) - near && run < (isA ? track.aTo : track.bTo)) return false;
    }
    return true;
}
bool TaxiDrive::IsFree(Vec3 place, float room) {
    for (TaxiDrive* other : all_) if (other->m_airplane) for (int i = 0; i < 5; ++i) if (Near(other->m_ahead[size_t(i)], place, room + other->m_size / 2)) return false;
    return std::ranges::none_of(PlayersPlaces(), [&](Vec3 his) { return Near(his, place, room + 60); });
}

}  // namespace game
